// The texts of one locale: "term = text" lines, in which \n breaks a line and # begins a comment.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct TextHash : std::hash<std::string_view> {
  using is_transparent = void;
};
using TextTable = std::unordered_map<std::string, std::string, TextHash, std::equal_to<>>;

// In place of a term: whose dates and numbers go with the texts. A locale without a translation has those of another.
inline constexpr std::string_view cultureOfTexts = "cultureOfTexts";

// Of two texts for a term, the later one counts.
TextTable ReadTextTable(std::string_view content);

// Without blanks at their ends, empty lines and comments. They are parts of the content.
std::vector<std::string_view> ReadLines(std::string_view content);
