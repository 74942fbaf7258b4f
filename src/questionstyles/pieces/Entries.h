// Takes a field of a question apart.
#pragma once

#include <string>
#include <vector>

#include "engine/values/Chars.h"

// What stands between the separators, trimmed, without the empty ones.
inline std::vector<std::string> FilledEntries(std::string_view field, std::string_view separator) {
  std::vector<std::string> entries;
  for (const std::string& entry : Chars::Split(field, separator))
    if (!Chars::IsBlank(entry)) entries.push_back(Chars::Trim(entry));
  return entries;
}
