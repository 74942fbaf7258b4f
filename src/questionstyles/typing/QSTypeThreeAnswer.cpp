#include "questionstyles/typing/QSTypeThreeAnswer.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"

COMPONENT(QSTypeThreeAnswer)

void QSTypeThreeAnswer::UpdateColours(const Color& colorTheme, bool active, bool completed) {
  using BrandColor::SetSaturation;
  const Color paleTheme = SetSaturation(colorTheme, 0.1f);
  const Color paleGreen = SetSaturation(BrandColor::Green, 0.4f);
  const Color paleGrey = SetSaturation(BrandColor::Grey, 0.1f);

  if (active) Show({.box = colorTheme, .back = paleTheme, .number = Palette::surface, .label = colorTheme});
  else if (completed) Show({.box = paleGreen, .back = paleGreen, .number = Palette::text, .label = Palette::text});
  else Show({.box = paleGrey, .back = paleGrey, .number = BrandColor::Grey, .label = BrandColor::Grey});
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
