// What the child is told about its streak when the learning zone opens: that it has earned a saver, that a saver holds
// the streak today, or that the streak is lost.
#pragma once

#include "learningzone/panels/StreakSaverModal.h"
#include "learningzone/path/UpcomingExerciseModal.h"

class ILearningZone;

class StreakNews : public Component {
 public:
  Ref<ILearningZone> zone;
  Ref<UpcomingExerciseModal> upcomingExerciseModal;

  void Tell();

  FIELDS(zone, upcomingExerciseModal)

 private:
  void TellOfEarnedSaver();
  void AskToKeepStreak();
  void TellOfLostStreak();
};
