#include "questionstyles/parts/keys/KeypadDone.h"

#include "core/colours/Palette.h"

COMPONENT(KeypadDone)

static Color SlightlyDarker(const Color& colour) { return colour * Color(0.941f, 0.941f, 0.941f, 0.941f); }

void KeypadDone::SetMainColour(const Color& colour) {
  mainColour = colour;
  button->SetNormalColor(colour);
  button->SetHoverColor(colour);
  button->SetPressedColor(SlightlyDarker(colour));
}

void KeypadDone::SetReady(bool ready) {
  button->SetPressable(ready);
  plate->SetActive(ready);
  border->SetColor(ready ? SlightlyDarker(mainColour) : Palette::offRing);
  tick->SetColor(ready ? Palette::surface : Palette::offCaption);
  label->SetColor(tick->GetColor());
}
