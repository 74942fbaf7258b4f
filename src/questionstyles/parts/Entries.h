// Splits a field of a question into its entries.
#pragma once

#include <string>
#include <vector>

#include "engine/values/Chars.h"

// Returns the text between the separators, trimmed and without blank entries.
inline std::vector<std::string> SplitList(std::string_view field, std::string_view separator) {
  std::vector<std::string> entries;
  for (const std::string& entry : Chars::Split(field, separator))
    if (!Chars::IsBlank(entry)) entries.push_back(Chars::Trim(entry));
  return entries;
}
