#pragma once

#include <string>
#include <string_view>

// A sum as the voice of this language reads it: "7 × … = 14" becomes "7 por hueco es igual a 14". It knows the numbers.
std::string SumInWords(std::string sum, std::string_view locale);
