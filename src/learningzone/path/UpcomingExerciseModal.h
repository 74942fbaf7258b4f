// "Keep your streak": shows the first of today's exercises as large buttons that take turns to pulse.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Group.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"
#include "ui/dialogs/AnimatedPopup.h"

class ILearningZone;

class UpcomingExerciseModal : public AnimatedPopup {
 public:
  static constexpr float exerciseButtonSize = 144, buttonAnimationTime = 0.4f;
  static constexpr int maximumExerciseButtons = 4;

  Ref<Button> closeButton;
  Ref<Group> background;
  Ref<SceneObject> exerciseButtonLayout;
  Ref<SceneObject> modal;
  Ref<Text> title;

  // Later calls show the same exercises as the first one.
  void ShowPopup(Callback<> closeButtonOnClick);
  virtual void CloseButtonPressed();

  FIELDS(closeButton, background, exerciseButtonLayout, modal, title)
  ACTIONS(ClosePopup, CloseButtonPressed)

 protected:
  SceneObject& Card() const override { return *modal; }
  void SetBackgroundFade(float fraction) override { background->SetOpacity(0.6f * fraction); }

 private:
  Callback<> closeCallback;
  std::vector<Ref<SceneObject>> exerciseButtons;
  bool initialised = false;
  Routine waving;

  void CopyExercises(ILearningZone& learningZone);
  void AddButton(const SceneObject& node);
  Routine PulseExerciseButtons();
};
