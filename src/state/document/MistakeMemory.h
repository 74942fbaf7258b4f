// How well the child knows each concept: practice goes to those with the most mistakes.
#pragma once

#include <string>
#include <vector>

#include "data/records/QuestionResponse.h"
#include "engine/tasks/Task.h"
#include "state/progress/ExerciseKinds.h"

namespace MistakeMemory {

bool Remembers(ExerciseKind exercise);
// `earlierResponses` are those of the run that this one improves: they no longer count.
Task<void> Update(ExerciseKind exercise, std::vector<QuestionResponse> responses,
                  std::vector<QuestionResponse> earlierResponses);

}  // namespace MistakeMemory
