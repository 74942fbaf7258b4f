#include "ui/forms/IdleTimer.h"

#include <cstdlib>

#include "engine/input/Keys.h"
#include "engine/input/Pointer.h"

static bool HasUserInput() {
  return Input::IsFingerDown() || !Input::Typed().empty() || Input::WasKeyPressed(Key::Backspace);
}

bool IdleTimer::HasExpired(bool shouldCount, int64_t timeoutSeconds) {
  const int64_t now = Clock::UnixSeconds();
  if (!shouldCount || HasUserInput()) lastActivity = now;
  return std::abs(now - lastActivity) > timeoutSeconds;
}
