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
  BlockPresses(false);
  Look(visibility);
}

// Switched on or off by hand.
void View::OnEnable() {
  if (goal == 0 && visibility == 0) GoTo(1, false);
}
void View::OnDisable() {
  if (!object->ActiveSelf() && visibility > 0) GoTo(0, false);
}

void View::GoTo(float newGoal, bool animated) {
  if (newGoal == 1 && !object->ActiveSelf()) goal = visibility = 0;  // switched off by hand, unseen
  bool isNew = goal != newGoal;
  goal = newGoal;
  if (isNew) {
    BlockPresses(goal == 0);
    if (goal == 1) object->SetActive(true);
    GoalChanged();
  }
  if (isNew && newGoal == 1) {
    isThere = true;
    if (animated) Input::IgnoreSecondTap();  // it would press what has hardly begun to show
    onShow.Call();
  }
  if (!animated || seconds <= 0) SetVisibility(goal);
  else if (visibility != goal && !*moving) Move();
  // Shown and hidden before anything was seen.
  if (goal == 0 && visibility == 0) FinishHiding();
}

void View::FinishHiding() {
  bool wasThere = std::exchange(isThere, false);
  object->SetActive(false);
  if (wasThere) onHidden.Call();
}

Task<void> View::Move() {
  moving = true;
  while (visibility != goal) {
    co_await NextFrame();
    float step = float(Clock::FrameLength()) / seconds;
    SetVisibility(std::clamp(goal, visibility - step, visibility + step));
  }
  moving = false;
}

void View::SetVisibility(float value) {
  if (visibility == value) return;
  visibility = value;
  Look(value);
  onVisibility.Call(value);
  if (visibility == 0 && goal == 0) FinishHiding();  // unless a listener has shown it again
}

void View::BlockPresses(bool block) {
  if (blocksPresses == block) return;
  blocksPresses = block;
  object->GetOrAdd<Group>()->takesPresses = !block;
}

void View::Look(float visibility) { object->GetOrAdd<Group>()->SetOpacity(Eased(Ease::OutQuad, visibility)); }
