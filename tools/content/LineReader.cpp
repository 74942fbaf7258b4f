#include "LineReader.h"

#include <fmt/format.h>

#include <map>
#include <ranges>

namespace {

constexpr std::string_view blanks = " \t\r", byteOrderMark = "\xEF\xBB\xBF";

bool IsBlank(char letter) { return blanks.contains(letter); }

bool IsComment(std::string_view line) { return line == "#" || (line.starts_with('#') && IsBlank(line[1])); }

}  // namespace

std::string SourceLine::Place() const { return fmt::format("{}:{}", file, number); }

void SourceLine::Refuse(std::string_view problem) const { throw ContentError(fmt::format("{}: {}", Place(), problem)); }

SourceLines LinesOfText(std::string_view text, const std::string& file) {
  if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());
  SourceLines lines;
  int number = 0;
  for (auto written : std::views::split(text, '\n')) {
    number++;
    std::string line = Trimmed(std::string_view(written));
    if (!line.empty() && !IsComment(line)) lines.push_back({file, number, std::move(line), IsBlank(written.front())});
  }
  return lines;
}

SourceLines LinesOf(const SourceFiles& files) {
  SourceLines lines;
  for (const auto& file : files) std::ranges::move(LinesOfText(ReadSource(file), file), std::back_inserter(lines));
  return lines;
}

void Problems::Add(std::string_view place, std::string_view problem) { all += fmt::format("{}: {}\n", place, problem); }

bool Problems::Try(std::string_view place, const std::function<void()>& work) {
  try {
    work();
    return true;
  } catch (const ContentError& placed) {
    all += fmt::format("{}\n", placed.what());
  } catch (const std::exception& problem) {
    Add(place, problem.what());
  }
  return false;
}

void Problems::ThrowIfAny() const {
  if (!all.empty()) throw ContentError(all.substr(0, all.size() - 1));
}

void ReadLines(const SourceLines& lines, const std::function<void(const SourceLine&)>& read) {
  Problems problems;
  for (const SourceLine& line : lines) problems.Try(line.Place(), [&] { read(line); });
  problems.ThrowIfAny();
}

std::vector<NamedLine> ReadNamedLines(const SourceLines& lines) {
  std::vector<NamedLine> named;
  std::map<std::string, std::string> places;
  ReadLines(lines, [&](const SourceLine& line) {
    const size_t equals = line.text.find('=');
    if (equals == 0 || equals == line.text.npos) line.Refuse("expected \"name = text\"");
    const std::string name = Trimmed(line.text.substr(0, equals));
    const std::string text = Trimmed(line.text.substr(equals + 1));

    const auto [first, isNew] = places.emplace(name, line.Place());
    if (!isNew) line.Refuse(fmt::format("\"{}\" is already defined in {}", name, first->second));
    named.push_back({name, text, line});
  });
  return named;
}

std::string Trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(blanks);
  if (first == text.npos) return "";
  const size_t last = text.find_last_not_of(blanks);
  return std::string(text.substr(first, last - first + 1));
}

std::vector<std::string> SplitFields(std::string_view text) {
  std::vector<std::string> fields;
  size_t start = 0;
  for (size_t bar = text.find('|'); bar != text.npos; bar = text.find('|', bar + 1)) {
    const bool hasBlankBefore = bar == 0 || IsBlank(text[bar - 1]);
    const bool hasBlankAfter = bar + 1 == text.size() || IsBlank(text[bar + 1]);
    if (!hasBlankBefore || !hasBlankAfter) continue;
    fields.push_back(Trimmed(text.substr(start, bar - start)));
    start = bar + 1;
  }
  fields.push_back(Trimmed(text.substr(start)));
  return fields;
}
