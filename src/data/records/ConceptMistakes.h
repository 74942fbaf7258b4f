// A child's mistakes in one concept, as stored in the state document.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/Members.h"

struct ConceptMistakes {
  int32_t mistakeCount = 0;
  int32_t questionNumber = 11;  // the next question that is due
  std::vector<int64_t> mistakeIds;

  RECORD(mistakeCount, questionNumber, mistakeIds)
};
