// Remembers the child's mistakes in each concept, so that practice can focus on the concepts with the most mistakes.
#pragma once

#include <vector>

#include "data/records/QuestionResponse.h"
#include "engine/tasks/Task.h"
#include "state/progress/ExerciseKinds.h"

namespace MistakeMemory {

bool RemembersMistakesOf(ExerciseKind exercise);
// If the child has repeated the exercise to improve the score, `earlierResponses` are from the earlier run, and no
// longer count.
Task<void> Update(ExerciseKind exercise, std::vector<QuestionResponse> responses,
                  std::vector<QuestionResponse> earlierResponses);

}  // namespace MistakeMemory
