#pragma once

#include <string>

// Says what a text shows: "6 × 8 =" becomes "six times eight equals".
std::string SpokenText(const std::string& text);
