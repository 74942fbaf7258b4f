// The lists that documents of paged lessons keep in one text: "star01 | proof01", "4, 8, 12".
#pragma once

#include <string>
#include <vector>

#include "engine/values/Chars.h"

namespace paged {

// Trimmed, without the empty ones.
inline std::vector<std::string> ItemsOf(std::string_view list, std::string_view separator = "|") {
  std::vector<std::string> items;
  for (const std::string& item : Chars::Split(list, separator))
    if (!Chars::IsBlank(item)) items.push_back(Chars::Trim(item));
  return items;
}

}  // namespace paged
