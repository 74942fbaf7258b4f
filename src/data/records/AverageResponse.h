// How children do on average in a concept. The placement assessment compares each child with this.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/Decimal.h"
#include "engine/values/Members.h"

// An entry of the tuning document "AverageResponses".
struct AverageDataEntry {
  int32_t conceptId = 0;
  double kelvraAge = 0;
  Decimal timeTaken;
  double attempts = 0;

  RECORD(conceptId, kelvraAge, timeTaken, attempts)
};

struct AverageData {
  std::vector<AverageDataEntry> data;

  RECORD(data)
};

struct AverageResponse {
  int32_t conceptId = 0;
  Decimal kelvraAge, timeTaken, attempts;

  AverageResponse() = default;
  explicit AverageResponse(const AverageDataEntry& entry)
      : conceptId(entry.conceptId), kelvraAge(entry.kelvraAge), timeTaken(entry.timeTaken), attempts(entry.attempts) {}
};

namespace KelvraCore::Questions {
using ::AverageData, ::AverageDataEntry, ::AverageResponse;
}
