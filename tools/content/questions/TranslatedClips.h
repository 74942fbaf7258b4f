#pragma once

#include <string>
#include <string_view>

// Returns a sum with words for its signs: "7 × … = 14" becomes "7 por hueco es igual a 14". The voice can read digits.
std::string SumInWords(std::string sum, std::string_view locale);
