// A child's mistakes in one concept, as stored in the state document.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/Members.h"

struct ConceptMistakes {
  // The question with which practice begins if we don't know which one is due. The first 15 belong to the concept's
  // lesson and to assignments.
  static constexpr int32_t firstNumberToPractise = 16;

  int32_t mistakeCount = 0;
  int32_t questionNumber = 11;  // the next question that is due
  std::vector<int64_t> mistakeIds;

  RECORD(mistakeCount, questionNumber, mistakeIds)
};
