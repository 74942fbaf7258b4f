#include "engine/scenes/Platform.h"
#include "exercise/SpeechAhead.h"
#include "learningzone/ILearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"

// Those whose questions are known before they begin. The others draw lots.
static bool IsPlannedAhead(ExerciseKind exercise) {
  return exercise == ExerciseNames::newThisWeek || exercise == ExerciseNames::words;
}

// A tablet in a browser may soon be away from the network, and has no speech of its own.
Task<void> ZoneLoad::FetchSpeechOfNextExercises() {
  if (Platform::ThisDevice().kind != Platform::Kind::Browser) co_return;
  for (const Ref<SceneObject>& node : std::vector(zone->availableExercises)) {
    if (!node || !IsPlannedAhead(node->Get<LZUpcomingExercise>()->exercise)) continue;
    // Planning notes a concept for the next scene, which is not the child's choice yet. It takes one turn, so no
    // tap comes between.
    const int conceptId = SceneParameters::conceptId;
    const auto planned =
        co_await QuestionSchedulerManager::GetScheduledExerciseData(node->Get<LZUpcomingExercise>()->exercise);
    SceneParameters::conceptId = conceptId;
    for (const auto& questions : {planned.questions, planned.practiceQuestions, planned.testQuestions})
      co_await FetchSpeechAhead(questions);
  }
}
