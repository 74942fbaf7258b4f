#include "localisation/TextTable.h"

#include <ranges>

#include "engine/values/Chars.h"

namespace {

std::string_view TrimBlanks(std::string_view text) {
  constexpr const char* blanks = " \t\r";
  const size_t first = text.find_first_not_of(blanks);
  if (first == text.npos) return "";
  const size_t last = text.find_last_not_of(blanks);
  return text.substr(first, last + 1 - first);
}

}  // namespace

TextTable ParseTextTable(std::string_view content) {
  TextTable table;
  for (std::string_view line : LinesWithoutComments(content)) {
    const size_t equals = line.find('=');
    if (equals == line.npos) continue;
    const std::string_view term = TrimBlanks(line.substr(0, equals));
    const std::string_view text = TrimBlanks(line.substr(equals + 1));
    table.insert_or_assign(std::string(term), Chars::ReplaceAll(text, "\\n", "\n"));
  }
  return table;
}

std::vector<std::string_view> LinesWithoutComments(std::string_view content) {
  std::vector<std::string_view> lines;
  for (auto part : std::views::split(content, '\n')) {
    std::string_view line = TrimBlanks(std::string_view(part));
    if (!line.empty() && line[0] != '#') lines.push_back(line);
  }
  return lines;
}
