#include "questionstyles/parts/keys/KeypadDoneButton.h"

#include "core/colours/Palette.h"

COMPONENT(KeypadDoneButton)

static Color SlightlyDarker(const Color& colour) { return colour * Color(0.941f, 0.941f, 0.941f, 0.941f); }

void KeypadDoneButton::SetMainColour(const Color& colour) {
  mainColour = colour;
  button->SetNormalColor(colour);
  button->SetHoverColor(colour);
  button->SetPressedColor(SlightlyDarker(colour));
}

void KeypadDoneButton::SetReady(bool ready) {
  button->SetPressable(ready);
  plate->SetActive(ready);
  border->SetColor(ready ? SlightlyDarker(mainColour) : Palette::offRing);
  tick->SetColor(ready ? Palette::surface : Palette::offCaption);
  label->SetColor(tick->GetColor());
}
