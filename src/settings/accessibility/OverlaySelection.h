// Chooses the tint over the whole screen, which makes reading easier for some children.
#pragma once

#include <string>

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"

// Shows a tint's colour and name on its button.
class OverlayInfo : public Component {
 public:
  float codeRed = 1, codeGreen = 1, codeBlue = 1, alpha = 0.25f;
  std::string colorName;  // "colorNone", or a name such as "Aqua", whose term is "colorAqua"
  Ref<UIRoundedRect> swatch;
  Ref<Text> label;

  void OnEnable() override;

  FIELDS(codeRed, codeGreen, codeBlue, alpha, colorName, swatch, label)
};

class OverlaySelection : public Component {
 public:
  Ref<SceneObject> popup;
  Ref<UIRoundedRect> selectionButton;
  Ref<Text> selectionButtonLabel;

  void InitSelectionButton();  // shows the stored tint
  void UpdateSelectionButton();
  void ColorButtonOnClick(Ref<SceneObject> overlayInfo);
  void SaveOverlayColor();

  FIELDS(popup, selectionButton, selectionButtonLabel)
  ACTIONS(ColorButtonOnClick)

 private:
  Color colour;
  std::string colourName;
};
