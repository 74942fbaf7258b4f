// Reads lists that documents of paged lessons store as a single string, such as "star01 | proof01" or "4, 8, 12".
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/values/Chars.h"

namespace paged {

// Returns the trimmed items, without empty ones.
inline std::vector<std::string> SplitList(std::string_view list, std::string_view separator = "|") {
  std::vector<std::string> items;
  for (const std::string& item : Chars::Split(list, separator))
    if (!Chars::IsBlank(item)) items.push_back(Chars::Trim(item));
  return items;
}

// An element triggers every event that has at least one of its tags.
inline bool HaveCommonTag(std::string_view firedTags, std::string_view heardTags) {
  const std::vector<std::string> tags = SplitList(firedTags);
  return std::ranges::any_of(SplitList(heardTags),
                             [&](const std::string& tag) { return std::ranges::count(tags, tag) > 0; });
}

}  // namespace paged
