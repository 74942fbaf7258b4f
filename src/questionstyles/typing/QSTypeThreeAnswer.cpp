#include "questionstyles/typing/QSTypeThreeAnswer.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"

COMPONENT(QSTypeThreeAnswer)

void QSTypeThreeAnswer::UpdateColours(const Color& colorTheme, bool active, bool completed) {
  using BrandColor::SetSaturation;
  const Color greenPoint4 = SetSaturation(BrandColor::Green, 0.4f), greyPoint1 = SetSaturation(BrandColor::Grey, 0.1f);
  if (active) Show({colorTheme, SetSaturation(colorTheme, 0.1f), Palette::surface, colorTheme});
  else if (completed) Show({greenPoint4, greenPoint4, Palette::text, Palette::text});
  else Show({greyPoint1, greyPoint1, BrandColor::Grey, BrandColor::Grey});
}

void QSTypeThreeAnswer::SetCrossVisible(bool isShown) {
  cross->object->SetActive(isShown);
  numberText->object->SetActive(!isShown);
}

void QSTypeThreeAnswer::Show(const Colours& colours) {
  image->SetColor(colours.box);
  backImage->SetColor(colours.back);
  outline->SetColor(colours.box);
  numberText->SetColor(colours.number);
  labelText->SetColor(colours.label);
}
