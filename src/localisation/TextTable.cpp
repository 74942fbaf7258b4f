#include "localisation/TextTable.h"

#include "engine/values/Chars.h"

#include <ranges>

TextTable ReadTextTable(std::string_view content) {
  TextTable table;
  for (const std::string& line : ReadLines(content)) {
    size_t equals = line.find('=');
    if (equals == line.npos) continue;
    std::string text = Chars::Trim(std::string_view(line).substr(equals + 1));
    table.insert_or_assign(Chars::Trim(std::string_view(line).substr(0, equals)), Chars::ReplaceAll(text, "\\n", "\n"));
  }
  return table;
}

std::vector<std::string> ReadLines(std::string_view content) {
  std::vector<std::string> lines;
  for (auto part : std::views::split(content, '\n')) {
    std::string line = Chars::Trim(std::string_view(part));
    if (!line.empty() && line[0] != '#') lines.push_back(std::move(line));
  }
  return lines;
}
