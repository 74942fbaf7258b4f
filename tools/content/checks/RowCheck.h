// Checks what authors write, by the rules of each question style. Each style needs a check like this in this folder:
//
//   static std::string ClockProblem(const CheckedRow& row) {
//     auto time = WholeNumbers(row.a, '|');
//     if (!time || time->size() != 2) return "write the time as hours|minutes, such as 3|30";
//     return "";
//   }
//   ROW_CHECK("clock", "maths", ClockProblem)
//
// Products are "maths", "english", "tables" and "spelling", separated by spaces. A style can have a check for each.
#pragma once

#include <string>

#include "RowText.h"
#include "tools/content/curriculum/Curriculum.h"

// The placement test only uses questions with at least this many options, because others are too easy to guess.
constexpr size_t minPlacementOptions = 3;

struct CheckedRow : CurriculumQuestion {
  CurriculumProduct product;
  bool inPlacement = false;  // the placement test asks this question
};

// Returns the problem in words that a teacher understands, or "" if the row is fine.
using RowCheck = std::string (*)(const CheckedRow& row);

bool AddRowCheck(const std::string& code, const std::string& products, RowCheck check);

// Checks the rules for all questions first, and then those of the row's style.
std::string RowProblem(const CheckedRow& row);

// For styles that ask two questions. A bar separates their prompts, and `c` holds the answers to the second one.
bool HasTwoPrompts(const CheckedRow& row);
std::string FollowUpProblem(const CheckedRow& row);

#define ROW_CHECK_NAME(number) ROW_CHECK_JOINED(number)
#define ROW_CHECK_JOINED(number) isRowCheck##number
#define ROW_CHECK(code, products, check) \
  [[maybe_unused]] static const bool ROW_CHECK_NAME(__COUNTER__) = AddRowCheck(code, products, check);
