// Takes the fields of a row apart, for the checks.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "tools/content/curriculum/Curriculum.h"

// As they stand, empty ones too. An empty text has none.
std::vector<std::string> Pieces(const std::string& text, char separator);
// Those of `a` to `d` that are not empty.
std::vector<std::string> FilledFields(const CurriculumQuestion& row);
// What the child reads beside the picture.
std::string ShownText(const CurriculumQuestion& row);
// What stands between each {{ and its }}; none when they don't pair.
std::optional<std::vector<std::string>> BracedParts(const std::string& text);

// Digits with at most a plain minus, and nothing else.
std::optional<int> WholeNumber(const std::string& text);
std::optional<std::vector<int>> WholeNumbers(const std::string& text, char separator);
// The value of "1,200", "{{3/4}}", "6 × 7" or "45%".
std::optional<double> AmountOf(std::string text);
bool IsSameAmount(double first, double second);

// Up to 15 letters, apostrophes and hyphens: what the keyboard for words has.
bool CanBeTyped(const std::string& word);

template <class Item>
bool AllDiffer(const std::vector<Item>& items) {
  return std::set<Item>(items.begin(), items.end()).size() == items.size();
}
