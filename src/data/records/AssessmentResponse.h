// One attempt at a question.
#pragma once

#include <cstdint>

#include "engine/values/Decimal.h"
#include "engine/values/Members.h"

struct AssessmentResponse {
  bool correct = false;
  Decimal kelvraAge;  // of the concept; 0 outside the placement assessment
  Decimal timeTaken;  // whole seconds
  int32_t conceptId = 0;
  bool skipped = false;
  int32_t exerciseAttempt = 0;

  RECORD(correct, kelvraAge, timeTaken, conceptId, skipped, exerciseAttempt)
};

namespace KelvraCore::Questions {
using ::AssessmentResponse;
}
