// A button of several parts, all of them optional, with one look while it is on and another while it is off.
// Without the part `button`, only the look changes and it can always be pressed.
#pragma once

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

class CompositeButton : public Component {
 public:
  Optional<Button> button;
  Optional<Group> iconCanvas;  // fades the icon
  Optional<Image> back, icon, outline;
  Optional<Text> text, tmpText, tmpTextSecondary;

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
  bool toggledOn = false;  // the state set last

  void SetEnabled(bool enabled);  // look and presses; not the switch of this component

  FIELDS(button, iconCanvas, back, icon, outline, text, tmpText, tmpTextSecondary, disabledBackColor, disabledIconColor,
         disabledOutlineColor, disabledTextColor, disabledSprite, disabledIconAlpha, enabledBackColor, enabledIconColor,
         enabledOutlineColor, enabledTextColor, enabledSprite, enabledIconAlpha)
  ACTIONS(SetEnabled)
};
