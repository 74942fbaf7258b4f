// Parses the fields of a row, for the checks.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "tools/content/curriculum/Curriculum.h"

// Splits the text without trimming the pieces. Keeps empty pieces, but an empty text has none.
std::vector<std::string> Pieces(const std::string& text, char separator);
// Returns the fields `a` to `d`, without the empty ones.
std::vector<std::string> FilledFields(const CurriculumQuestion& row);
// Returns the question's text without the name of its picture.
std::string ShownText(const CurriculumQuestion& row);
// Returns the text between each {{ and its }}, or null if a brace has no partner.
std::optional<std::vector<std::string>> BracedParts(const std::string& text);

// Reads a number that has only digits, perhaps after an ASCII minus. Returns null for any other string.
std::optional<int> WholeNumber(const std::string& text);
std::optional<std::vector<int>> WholeNumbers(const std::string& text, char separator);
// Returns the value of a string such as "1,200", "{{3/4}}", "6 × 7" or "45%", or null if it has none. Skips the unit.
std::optional<double> AmountOf(std::string text);
bool IsSameAmount(double first, double second);
// Returns the unit that AmountOf skips: "%", "°", " cm" or " cm²", or "" if there's none.
std::string_view UnitOf(std::string_view text);

// Returns true if the text is empty or only has spaces.
bool IsBlank(const std::string& text);

// Returns true for up to 15 letters, apostrophes and hyphens, because the word keyboard has no other keys.
bool CanBeTyped(const std::string& word);

template <class Item>
bool AllDiffer(const std::vector<Item>& items) {
  return std::set<Item>(items.begin(), items.end()).size() == items.size();
}
