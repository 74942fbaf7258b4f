#pragma once

#include <string>

enum class SpokenSubject { Maths, Words };

// Says what a text shows: "6 × 8 =" becomes "six times eight equals".
std::string SpokenText(const std::string& text, SpokenSubject subject = SpokenSubject::Maths);
