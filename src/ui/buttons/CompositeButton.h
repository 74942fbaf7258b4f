// A button made of several optional parts, with different colours and pictures for enabled and disabled. If there's no
// `button` part, SetEnabled only changes the look, and the button can always be pressed.
#pragma once

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

class CompositeButton : public Component {
 public:
  OptionalRef<Button> button;
  OptionalRef<Group> iconCanvas;  // fades the icon
  OptionalRef<Image> back, icon, outline;
  OptionalRef<Text> text, tmpText, tmpTextSecondary;

  Color disabledBackColor = BrandColor::SetSaturation(BrandColor::Grey, 0.1f);
  Color disabledIconColor = Color(1, 1, 1, 1);
  Color disabledOutlineColor = BrandColor::SetSaturation(BrandColor::Grey, 0.1f);
  Color disabledTextColor = BrandColor::SetSaturation(BrandColor::Grey, 0.4f);
  Picture disabledSprite;
  float disabledIconAlpha = 0.4f;
  Color enabledBackColor = Color(1, 1, 1, 1);
  Color enabledIconColor = Color(1, 1, 1, 1);
  Color enabledOutlineColor = BrandColor::Purple;
  Color enabledTextColor = BrandColor::Black;
  Picture enabledSprite;
  float enabledIconAlpha = 1;
  bool toggledOn = false;  // the last value passed to SetEnabled

  // Sets the look, and whether the button can be pressed. Doesn't enable or disable this component.
  void SetEnabled(bool enabled);

  FIELDS(button, iconCanvas, back, icon, outline, text, tmpText, tmpTextSecondary, disabledBackColor, disabledIconColor,
         disabledOutlineColor, disabledTextColor, disabledSprite, disabledIconAlpha, enabledBackColor, enabledIconColor,
         enabledOutlineColor, enabledTextColor, enabledSprite, enabledIconAlpha)
  ACTIONS(SetEnabled)
};
