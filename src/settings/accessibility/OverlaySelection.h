// The choice of the tint that lies over the whole screen to make reading easier.
#pragma once

#include <string>

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/text/Text.h"

// On each button of the choice, which shows its colour and name by itself.
class OverlayInfo : public Component {
 public:
  float codeRed = 1, codeGreen = 1, codeBlue = 1, alpha = 0.25f;
  std::string colorName;  // "Aqua" has the term "colorAqua"; "colorNone"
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

  void InitSelectionButton();  // as it is stored
  void UpdateSelectionButton();
  void ColorButtonOnClick(Ref<SceneObject> overlayInfo);
  void SaveOverlayColor();

  FIELDS(popup, selectionButton, selectionButtonLabel)
  ACTIONS(ColorButtonOnClick)

 private:
  Color colour;
  std::string colourName;
};
