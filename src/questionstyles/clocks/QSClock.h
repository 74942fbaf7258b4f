// The child sets a time by dragging the minute hand round the face. The hour hand follows.
//
// Question fields: `a` is the time to set, and `b` the time at the start, both as "3|30". `c` may be "roman".
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/clocks/QuestionClock.h"
#include "ui/buttons/CTAButton.h"

class QSClock : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton;
  Ref<QuestionClock> clock;
  Ref<SceneObject> labels;
  Ref<SceneObject> ground;  // catches presses that miss the hand

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();

  FIELDS(doneButton, clock, labels, ground)
  ACTIONS(CheckAnswer)

 private:
  clocks::Time current, target;
  bool pressMissedHand = false;

  void ListenToMinuteHand();
  void TurnMinuteHandTo(Vec2 finger);
};
