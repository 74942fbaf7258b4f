#include "ui/forms/LeftForm.h"

#include <cstdlib>

#include "engine/input/Keys.h"
#include "engine/input/Pointer.h"

static bool IsTouched() { return Input::IsFingerDown() || !Input::Typed().empty() || Input::IsKeyDown(Key::Backspace); }

bool LeftForm::IsLeft(bool holdsSomething, int64_t patience) {
  const int64_t now = Clock::UnixSeconds();
  if (!holdsSomething || IsTouched()) lastUse = now;
  return std::abs(now - lastUse) > patience;
}
