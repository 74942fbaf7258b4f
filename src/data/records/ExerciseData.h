// One exercise of a day's work record.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/values/Members.h"

struct ExerciseData {
  int32_t exerciseTypeId = 0;
  int64_t unixTimestamp = 0;
  int32_t points = 0;
  int32_t timeSpent = 0;
  int32_t questionCount = 0;
  std::optional<int32_t> topic;
  std::vector<int64_t> questionIds;

  RECORD(exerciseTypeId, unixTimestamp, points, timeSpent, questionCount, topic, questionIds)
};
