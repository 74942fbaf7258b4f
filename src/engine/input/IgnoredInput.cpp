#include "engine/input/IgnoredInput.h"

#include <algorithm>
#include <vector>

#include "engine/input/InputParts.h"
#include "engine/input/PointerHandlers.h"

namespace {
struct IgnoredPresses {
  InputParts::Pause pause;
  Ref<SceneObject> exempt;
};
std::vector<IgnoredPresses> ignoredPresses;
InputParts::Pause ignoredKeys;

struct SecondTap {
  static constexpr double maxSeconds = 0.45;
  static constexpr float maxDistance = 48;  // canvas units
  InputParts::Pause pause;
  Vec2 firstPosition;
  Ref<SceneObject> only;  // null: any object

  void ExpectAt(Vec2 position, const Ref<SceneObject>& on = {}) {
    firstPosition = position;
    only = on;
    pause = {};
    pause.Begin(maxSeconds);
  }
  bool IsExpectedAt(Vec2 position) const {
    if (!pause.IsOn() || Distance(position, firstPosition) >= maxDistance) return false;
    if (!only) return true;
    const Ref<SceneObject> hit = Input::TopmostObjectAt(position);
    return hit && hit->IsInSubtreeOf(*only);
  }
} secondTap;

// Ignores a second tap if it would hit an object that has just replaced the object of the first tap.
struct LastTap : SecondTap {
  Ref<SceneObject> tapped;

  static Ref<SceneObject> FindHandlerAt(Vec2 position) {
    return PointerHandlers::FindUpwards(Input::TopmostObjectAt(position), {PointerKind::Click, PointerKind::Down});
  }
  // If the tapped object is still in its place, the finger has only moved on to a neighbour, and the tap counts.
  bool WouldHitAnother(Vec2 position) const {
    return IsExpectedAt(position) && FindHandlerAt(position) != tapped && FindHandlerAt(firstPosition) != tapped;
  }
} lastTap;
}  // namespace

void InputParts::RememberTap(const Ref<SceneObject>& tapped, Vec2 position) {
  lastTap.tapped = tapped;
  lastTap.ExpectAt(position);
}

void Input::AdvanceIgnoreInputTimers(double seconds) {
  ignoredKeys.Pass(seconds);
  secondTap.pause.Pass(seconds);
  lastTap.pause.Pass(seconds);
  for (IgnoredPresses& ignored : ignoredPresses) ignored.pause.Pass(seconds);
  std::erase_if(ignoredPresses, [](const IgnoredPresses& ignored) { return !ignored.pause.IsOn(); });
}

void InputParts::ResetIgnoredInput() {
  ignoredKeys = {};
  ignoredPresses.clear();
  secondTap = {};
  lastTap = {};
}

void Input::IgnoreInputFor(double seconds) {
  IgnorePressesFor(seconds);
  ignoredKeys.Begin(seconds);
}

void Input::IgnorePressesFor(double seconds, const Ref<SceneObject>& exempt) {
  ignoredPresses.push_back({{}, exempt});
  ignoredPresses.back().pause.Begin(seconds);
}

void Input::IgnoreSecondTap() { secondTap.ExpectAt(PointerPosition()); }
void Input::IgnoreSecondTapOn(const Ref<SceneObject>& object) { secondTap.ExpectAt(PointerPosition(), object); }

bool Input::IgnoresKeys() { return ignoredKeys.IsOn(); }

bool Input::IgnoresPressAt(Vec2 position) {
  const bool isSecondTap = secondTap.IsExpectedAt(position) || lastTap.WouldHitAnother(position);
  if (isSecondTap) return true;
  if (ignoredPresses.empty()) return false;

  const Ref<SceneObject> hit = TopmostObjectAt(position);
  return std::ranges::any_of(ignoredPresses, [&](const IgnoredPresses& ignored) {
    const bool isExempt = hit && ignored.exempt && hit->IsInSubtreeOf(*ignored.exempt);
    return ignored.pause.IsOn() && !isExempt;
  });
}
