// The strings of one locale, as "term = text" lines. \n is a line break, and lines that start with # are comments.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct TextHash : std::hash<std::string_view> {
  using is_transparent = void;
};
using TextTable = std::unordered_map<std::string, std::string, TextHash, std::equal_to<>>;

// A special key, whose text names the culture for dates and numbers. A locale without translations uses another
// locale's strings, so it must also format dates in that language.
inline constexpr std::string_view cultureOfTexts = "cultureOfTexts";

// If a term appears twice, the later text wins.
TextTable ParseTextTable(std::string_view content);

// Returns the lines without surrounding blanks, and leaves out empty lines and comments. They are views into `content`.
std::vector<std::string_view> LinesWithoutComments(std::string_view content);
