// The rules for authors of one style. Every code needs a check, in a file of its family in this folder:
//
//   static std::string ClockProblem(const CheckedRow& row) {
//     auto time = WholeNumbers(row.a, '|');
//     if (!time || time->size() != 2) return "write the time as hours|minutes, such as 3|30";
//     return "";
//   }
//   ROW_CHECK("clock", "maths", ClockProblem)
//
// Products are "maths", "english", "tables" and "spelling", parted by blanks. A code may have one check for each.
#pragma once

#include <string>

#include "RowText.h"
#include "tools/content/curriculum/Curriculum.h"

struct CheckedRow : CurriculumQuestion {
  CurriculumProduct product;
  bool inPlacement = false;  // it is asked to find the level of a new child
};

// The problem in a teacher's words; empty when the style can play the row as its author meant it.
using RowCheck = std::string (*)(const CheckedRow& row);

bool AddRowCheck(const std::string& code, const std::string& products, RowCheck check);

// By the rules for all questions, and then by those of its style.
std::string RowProblem(const CheckedRow& row);

// For the styles that ask twice: a bar parts the prompts, and `c` holds the answers to the second one.
bool HasTwoPrompts(const CheckedRow& row);
std::string FollowUpProblem(const CheckedRow& row);

#define ROW_CHECK_NAME(number) ROW_CHECK_JOINED(number)
#define ROW_CHECK_JOINED(number) isRowCheck##number
#define ROW_CHECK(code, products, check) \
  [[maybe_unused]] static const bool ROW_CHECK_NAME(__COUNTER__) = AddRowCheck(code, products, check);
