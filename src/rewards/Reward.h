// A reward that an adult has promised in return for stars. The child's document lists them under "rewards".
#pragma once

#include <string>

#include "engine/values/Members.h"

struct Reward {
  int32_t id = 0;
  std::string text;
  int32_t starsRequired = 0;
  int32_t statusId = 0;
  int32_t createdByUserType = 0;  // Constants::UserTypes
  std::string createdAt, updatedAt;
  RECORD(id, text, starsRequired, statusId, createdByUserType, createdAt, updatedAt)
};
