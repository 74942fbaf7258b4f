// Tells the child about their streak when the learning zone opens: they have earned a streak saver, a saver is saving
// the streak today, or the streak is lost.
#pragma once

#include "learningzone/panels/StreakSaverModal.h"
#include "learningzone/path/UpcomingExerciseModal.h"

class ILearningZone;

class StreakNews : public Component {
 public:
  Ref<ILearningZone> zone;
  Ref<UpcomingExerciseModal> upcomingExerciseModal;

  void ShowNewsIfAny();

  FIELDS(zone, upcomingExerciseModal)

 private:
  void GrantEarnedSaver();
  void ShowExercisesToKeepStreak();
  void WarnThatStreakNeedsExercise();
  void ShowStreakLost();
};
