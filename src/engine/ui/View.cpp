#include "engine/ui/View.h"

#include <algorithm>

#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Ease.h"
#include "engine/values/Clock.h"

COMPONENT(View)
ELEMENT(view, "View", "Group")

void View::Awake() {
  isThere = object->ActiveSelf();
  visibility = goal = isThere ? 1 : 0;
  SetPressesBlocked(false);
  ApplyVisibility(visibility);
}

// Show or hide the view if other code activates or deactivates its object directly.
void View::OnEnable() {
  if (goal == 0 && visibility == 0) ShowOrHide(/*show=*/true, /*animated=*/false);
}
void View::OnDisable() {
  if (!object->ActiveSelf() && visibility > 0) ShowOrHide(/*show=*/false, /*animated=*/false);
}

void View::ShowOrHide(bool show, bool animated) {
  const bool wasDeactivated = show && !object->ActiveSelf();
  if (wasDeactivated) goal = visibility = 0;  // by other code, without OnDisable

  const bool isNew = show != IsShown();
  goal = show ? 1 : 0;
  if (isNew && show) BeginShowing(animated);
  if (isNew && !show) BeginHiding();

  // From here on, use `goal` instead of `show`, because a listener may have changed it. If the view is moving, it
  // follows by itself.
  if (!animated || seconds <= 0) SetVisibility(goal);
  else if (visibility != goal && !*moving) Move();
  // If the view was shown and hidden again before the first frame, there is nothing left to fade.
  if (goal == 0 && visibility == 0) FinishHiding();
}

void View::BeginShowing(bool animated) {
  SetPressesBlocked(false);
  object->SetActive(true);
  OnShownChanged();
  isThere = true;
  if (animated) Input::IgnoreSecondTap();  // otherwise a double tap would press something that has only just appeared
  onShow.Call();
}

void View::BeginHiding() {
  SetPressesBlocked(true);
  OnShownChanged();
}

void View::FinishHiding() {
  const bool wasThere = isThere;
  isThere = false;
  object->SetActive(false);
  if (wasThere) onHidden.Call();
}

Task<void> View::Move() {
  moving = true;
  while (visibility != goal) {
    co_await NextFrame();
    float step = float(Clock::DeltaTime()) / seconds;
    SetVisibility(std::clamp(goal, visibility - step, visibility + step));
  }
  moving = false;
}

void View::SetVisibility(float value) {
  if (visibility == value) return;
  visibility = value;
  ApplyVisibility(value);
  onVisibility.Call(value);
  if (visibility == 0 && goal == 0) FinishHiding();  // unless a listener has shown it again
}

void View::SetPressesBlocked(bool block) {
  if (blocksPresses == block) return;
  blocksPresses = block;
  object->GetOrAdd<Group>()->interactable = !block;
}

void View::ApplyVisibility(float visibility) {
  object->GetOrAdd<Group>()->SetOpacity(ApplyEase(Ease::OutQuad, visibility));
}
