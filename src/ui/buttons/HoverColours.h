// Colours that change while the pointer is over something.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/text/Text.h"

// Changes the colour of the first label on its object or below it.
class HoverTextButton : public Component, public HandlesPointerEnter, public HandlesPointerExit {
 public:
  Color hoverColor = Color(1, 0.92156863f, 0.015686275f, 1);
  Color defaultColor = Color(0, 0, 0, 1);

  void SetHoverColor(const Color& colour) { hoverColor = colour; }
  void SetDefaultColor(const Color& colour) { defaultColor = colour; }

  void OnPointerEnter(const PointerEvent& event) override { Show(hoverColor); }
  void OnPointerExit(const PointerEvent& event) override { Show(defaultColor); }

  FIELDS(hoverColor, defaultColor)

 private:
  void Show(const Color& colour);
};

// Changes a label, an icon and a button at once. Start reads their normal colours.
class MultiObjectButtonHighlighter : public Component, public HandlesPointerEnter, public HandlesPointerExit {
 public:
  OptionalRef<Text> textObject;
  Color hoveredTextColor, unhoveredTextColor;
  OptionalRef<Image> iconObject;
  Color hoveredImageColor, unhoveredImageColor;
  OptionalRef<SceneObject> buttonObject;
  Color hoveredButtonColor, unhoveredButtonCover;  // the latter is the button's normal colour

  void Start() override;
  void OnDisable() override { ShowUnhovered(); }
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override { ShowUnhovered(); }

  FIELDS(textObject, hoveredTextColor, iconObject, hoveredImageColor, buttonObject, hoveredButtonColor)

 private:
  bool hasColours = false;  // set by Start

  void ShowUnhovered();
  void Show(const Color& text, const Color& icon, const Color& button);
};
