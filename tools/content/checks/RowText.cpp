#include "RowText.h"

#include <algorithm>
#include <charconv>
#include <ranges>

#include "Arithmetic.h"

std::vector<std::string> Pieces(const std::string& text, char separator) {
  std::vector<std::string> pieces;
  for (auto piece : std::views::split(text, separator)) pieces.emplace_back(piece.begin(), piece.end());
  return pieces;
}

std::vector<std::string> FilledFields(const CurriculumQuestion& row) {
  std::vector<std::string> fields = {row.a, row.b, row.c, row.d};
  std::erase(fields, "");
  return fields;
}

std::string ShownText(const CurriculumQuestion& row) {
  if (!row.question.starts_with('#')) return row.question;
  size_t blank = row.question.find(' ');
  return blank == row.question.npos ? "" : row.question.substr(blank + 1);
}

std::optional<std::vector<std::string>> BracedParts(const std::string& text) {
  std::vector<std::string> parts;
  int depth = 0;  // a gap can contain a fraction
  size_t start = 0;
  size_t index = 0;
  while (index < text.size()) {
    if (text.compare(index, 2, "{{") == 0) {
      if (depth == 0) start = index + 2;
      depth++;
      index += 2;
    } else if (text.compare(index, 2, "}}") == 0) {
      if (depth == 0) return {};
      depth--;
      if (depth == 0) parts.push_back(text.substr(start, index - start));
      index += 2;
    } else {
      index++;
    }
  }
  if (depth != 0) return {};
  return parts;
}

std::optional<int> WholeNumber(const std::string& text) {
  int number = 0;
  const char* const end = text.data() + text.size();
  const auto [readUpTo, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc() || readUpTo != end) return {};
  return number;
}

std::optional<std::vector<int>> WholeNumbers(const std::string& text, char separator) {
  std::vector<int> numbers;
  for (const std::string& piece : Pieces(text, separator)) {
    auto number = WholeNumber(piece);
    if (!number) return {};
    numbers.push_back(*number);
  }
  return numbers;
}

std::string_view UnitOf(std::string_view text) {
  for (std::string_view unit : {"%", "°", " cm", " cm²"})
    if (text.ends_with(unit)) return unit;
  return "";
}

std::optional<double> AmountOf(std::string text) {
  text.resize(text.size() - UnitOf(text).size());
  if (text.contains(", ")) return std::nullopt;  // coordinates, or a list
  return ArithmeticReader::Read(text);
}

bool IsSameAmount(double first, double second) { return std::abs(first - second) < 1e-9; }

bool IsBlank(const std::string& text) { return text.find_first_not_of(' ') == text.npos; }

bool CanBeTyped(const std::string& word) {
  auto hasKey = [](unsigned char letter) { return std::isalpha(letter) || letter == '\'' || letter == '-'; };
  return !word.empty() && word.size() <= 15 && std::ranges::all_of(word, hasKey);
}
