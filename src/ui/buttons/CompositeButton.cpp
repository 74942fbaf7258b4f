#include "ui/buttons/CompositeButton.h"

COMPONENT(CompositeButton)

void CompositeButton::SetEnabled(bool enabled) {
  toggledOn = enabled;
  if (back) back->SetColor(enabled ? enabledBackColor : disabledBackColor);
  if (outline) outline->SetColor(enabled ? enabledOutlineColor : disabledOutlineColor);
  if (icon) icon->SetColor(enabled ? enabledIconColor : disabledIconColor);
  if (icon && enabledSprite && disabledSprite) icon->SetPicture(enabled ? enabledSprite : disabledSprite);
  if (iconCanvas) iconCanvas->SetOpacity(enabled ? enabledIconAlpha : disabledIconAlpha);
  for (const Ref<Text>& label : {text, tmpText, tmpTextSecondary}) {
    if (label) label->SetColor(enabled ? enabledTextColor : disabledTextColor);
  }
  if (button) button->SetEnabled(enabled);
}
