// The adult who is responsible for a family.
#pragma once

#include <optional>
#include <string>

#include "engine/storage/Table.h"

struct Parent {
  int32_t id = 0;
  std::string email;
  std::optional<std::string> first_name, last_name;
  int32_t family_id = 0;
  std::string api_token;
  std::string updated_at;

  RECORD(id, email, first_name, last_name, family_id, api_token, updated_at)
  TABLE("Parent", PrimaryKey(&Parent::id),
        NotNull(&Parent::email, &Parent::first_name, &Parent::family_id, &Parent::api_token),
        Indexed(&Parent::family_id))
};
