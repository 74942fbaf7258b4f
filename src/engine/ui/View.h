// A panel that shows and hides, by fading or at once.
//
//   <view name="settingsView" stretch="0" active="no" visibility="Follow"> … </view>
//   <button click="settingsView.Show"/>
//
// seconds="0.3"        how long showing and hiding take
// visibility="…"       an action that hears of every change, with the visibility from 0 to 1
// show="…"             it begins to show, also when it was on its way to hiding
// hidden="…"           it has hidden altogether
//
// `visibility` comes on changes only, and both ends exactly. After the event 0 the object is hidden. Hidden
// and shown in one call, a view ends shown. Switching its object on or off counts as showing or hiding it
// at once. While it hides, nothing on it can be pressed. "Stop all tweens" doesn't stop it.
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/tasks/Task.h"

class View : public Component, public Showable {
 public:
  Event<float> onVisibility;
  Event<> onShow, onHidden;

  void Show(bool animated = true) { GoTo(1, animated); }
  void Hide(bool animated = true) { GoTo(0, animated); }
  void Toggle() { SetShown(!IsShown()); }

  float Visibility() const { return visibility; }
  bool IsVisible() const { return visibility == 1 && object->ActiveSelf(); }
  bool IsHidden() const { return visibility == 0 || !object->ActiveSelf(); }
  bool IsHiding() const { return goal == 0 && !IsHidden(); }

  void SetShown(bool shown) override { GoTo(shown ? 1 : 0, true); }
  bool IsShown() const override { return goal == 1; }  // or on the way there

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

  FIELDS(onVisibility, onShow, onHidden, seconds)
  ACTIONS(Show, Hide, Toggle)

 protected:
  virtual void Look(float visibility);  // from 0 to 1
  virtual void GoalChanged() {}

 private:
  float seconds = 0.3f;
  float visibility = 1, goal = 1;
  LeftBehind<bool> moving = false;
  bool blocksPresses = false;
  bool isThere = true;  // from `show` until `hidden`

  void GoTo(float newGoal, bool animated);
  void SetVisibility(float value);
  void FinishHiding();
  void BlockPresses(bool block);
  Task<void> Move();
};
