// How children used to be split between two placement assessments. Now everybody gets the new one.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/values/Members.h"

struct ABTestingParameters {
  std::string oldGroup = "oldAssessment", newGroup = "newAssessment";
  int32_t percentageNewGroup = 100;
  std::optional<std::string> overrideGroup;

  RECORD(oldGroup, newGroup, percentageNewGroup, overrideGroup)
};
