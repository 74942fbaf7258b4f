// Reads the question lines in the files of concepts and samples:
//
//   x4 number: {a} + {b} = | {a+b}                        a short form
//   placement style clock: Show 3:30. | 3|30 | 2|50       the five fields of any style's row
//     where a = 6..9, b = 4..9
//     hint: Make ten first.
//     say: Show half past three.                        is read aloud in place of the question
#pragma once

#include <optional>

#include "tools/content/curriculum/QuestionRule.h"

// Returns null if the line is of another kind.
std::optional<QuestionRule> ReadQuestionLine(const std::string& line);
// Reads an indented line below the question.
void ReadRuleAddition(QuestionRule& rule, const std::string& line);
