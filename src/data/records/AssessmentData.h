// A child's progress in the placement assessment. The state document stores it as "assessmentData".
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/records/AssessmentResponse.h"

struct AssessmentData {
  std::vector<AssessmentResponse> answers;
  std::vector<Decimal> iterationScores;             // one for each finished round
  std::vector<int32_t> iterationDifficultyRatings;  // 1 to 5, or -1 if the child gave none; empty in older documents
  std::vector<int32_t> usedConceptIds;              // only asked again if no others are left
  Decimal chronologicalAge;
  Decimal iterationStartAge;
  Decimal startAge;
  int32_t confidence = 3;
  int32_t currentConceptId = 0;
  int32_t searchDirection = 1;
  std::optional<std::string> startDate, firstIterationDate, lastIterationDate;  // "yyyy-MM-dd HH:mm:ss"
  std::optional<std::string> uuid;

  RECORD(answers, iterationScores, iterationDifficultyRatings, usedConceptIds, chronologicalAge, iterationStartAge,
         startAge, confidence, currentConceptId, searchDirection, startDate, firstIterationDate, lastIterationDate,
         uuid)
};
