// A panel that can be shown and hidden, either by fading or immediately.
//
//   <view name="settingsView" stretch="0" active="no" visibility="Follow"> … </view>
//   <button click="settingsView.Show"/>
//
// seconds="0.3"        how long showing and hiding take
// visibility="…"       an action that is called on every change, with the visibility from 0 to 1
// show="…"             an action for when it starts to show, even if it was still hiding
// hidden="…"           an action for when it is completely hidden
//
// `visibility` is only called for changes, and always ends with exactly 0 or 1. After the 0, the object is deactivated.
// If a view is hidden and then shown in the same call, it ends up shown. Activating or deactivating its object shows or
// hides it without fading. While it hides, its buttons and fields can't be used. Stopping all tweens doesn't stop it.
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/tasks/Task.h"

class View : public Component, public Showable {
 public:
  Event<float> onVisibility;
  Event<> onShow, onHidden;

  void Show(bool animated = true) { ShowOrHide(/*show=*/true, animated); }
  void Hide(bool animated = true) { ShowOrHide(/*show=*/false, animated); }
  void Toggle() { SetShown(!IsShown()); }

  bool IsVisible() const { return visibility == 1 && object->ActiveSelf(); }
  bool IsHidden() const { return visibility == 0 || !object->ActiveSelf(); }
  bool IsHiding() const { return goal == 0 && !IsHidden(); }

  void SetShown(bool shown) override { ShowOrHide(shown, /*animated=*/true); }
  bool IsShown() const override { return goal == 1; }  // true while it is still fading in, too

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

  FIELDS(onVisibility, onShow, onHidden, seconds)
  ACTIONS(Show, Hide, Toggle)

 protected:
  virtual void ApplyVisibility(float visibility);  // from 0 to 1
  virtual void OnShownChanged() {}

 private:
  float seconds = 0.3f;
  float visibility = 1, goal = 1;  // the goal is always 0 or 1
  ResetOnCopy<bool> moving = false;
  bool blocksPresses = false;
  bool isThere = true;  // true from onShow until onHidden

  void ShowOrHide(bool show, bool animated);
  void BeginShowing(bool animated);
  void BeginHiding();
  void SetVisibility(float value);
  void FinishHiding();
  void SetPressesBlocked(bool block);
  Task<void> Move();
};
