#pragma once

#include <string>

enum class SpokenSubject { Maths, Words };

// Returns the text as the voice should read it: "6 × 8 =" becomes "six times eight equals".
std::string SpokenText(const std::string& text, SpokenSubject subject = SpokenSubject::Maths);
