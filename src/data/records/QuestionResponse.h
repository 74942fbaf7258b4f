// One answered question of an exercise.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/records/AssessmentResponse.h"
#include "data/records/Question.h"

struct QuestionResponse {
  std::vector<AssessmentResponse> attempts;
  std::vector<int32_t> manipulatives;        // tools that were opened: 1 drawing pad, 2 multiplication square
  std::optional<std::string> incorrectInfo;  // what the child chose, if an answer was wrong
  std::optional<Question> question;
  bool markedTricky = false;  // the child has marked it as a tricky question
  int32_t timeTaken = 0;      // seconds
  int32_t grade = 0;          // number of wrong answers; 3 if skipped or marked as tricky
  bool skipped = false;

  bool IsCorrectOnFirstAttempt() const { return grade == 0 && !markedTricky; }
};

namespace KelvraCore::Questions {
using ::QuestionResponse;
}
