#include "engine/scenes/Platform.h"
#include "exercise/PrefetchSpeech.h"
#include "learningzone/ILearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

// Returns true for exercises about something new, whose questions are known before they start.
static bool HasPredictableQuestions(ExerciseKind exercise) {
  return exercise == ExerciseNames::newThisWeek || exercise == ExerciseNames::words;
}

// In a browser, where no speech is packaged, downloads the speech for the next exercises, because a tablet may soon be
// offline.
Task<void> ZoneLoader::FetchSpeechOfNextExercises() {
  const bool isBrowser = Platform::ThisDevice().kind == Platform::Kind::Browser;
  if (!isBrowser) co_return;
  for (const Ref<SceneObject>& node : std::vector(zone->availableExercises)) {
    if (!node) continue;
    const ExerciseKind exercise = node->Get<LZUpcomingExercise>()->exercise;
    if (!HasPredictableQuestions(exercise)) continue;

    // Planning sets `conceptId` for the next scene, but the child hasn't chosen anything yet, so this restores it.
    // Planning finishes in the same frame, so no tap can come in between.
    const int conceptId = SceneParameters::conceptId;
    const auto planned = co_await QuestionSchedulerManager::GetScheduledExerciseData(exercise);
    SceneParameters::conceptId = conceptId;
    for (const auto& questions : {planned.questions, planned.practiceQuestions, planned.testQuestions})
      co_await PrefetchSpeech(questions);
  }
}
