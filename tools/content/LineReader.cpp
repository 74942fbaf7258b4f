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
    size_t equals = line.text.find('=');
    if (equals == 0 || equals == line.text.npos) line.Refuse("expected \"name = text\"");
    std::string name = Trimmed(line.text.substr(0, equals));
    if (auto [first, isNew] = places.emplace(name, line.Place()); !isNew)
      line.Refuse(fmt::format("\"{}\" is already defined in {}", name, first->second));
    named.push_back({name, Trimmed(line.text.substr(equals + 1)), line});
  });
  return named;
}

std::string Trimmed(std::string_view text) {
  size_t start = text.find_first_not_of(blanks), end = text.find_last_not_of(blanks);
  return start == text.npos ? "" : std::string(text.substr(start, end - start + 1));
}

std::vector<std::string> SplitFields(std::string_view text) {
  std::vector<std::string> fields;
  size_t start = 0;
  for (size_t at = text.find('|'); at != text.npos; at = text.find('|', at + 1)) {
    bool standsAlone = (at == 0 || IsBlank(text[at - 1])) && (at + 1 == text.size() || IsBlank(text[at + 1]));
    if (!standsAlone) continue;
    fields.push_back(Trimmed(text.substr(start, at - start)));
    start = at + 1;
  }
  fields.push_back(Trimmed(text.substr(start)));
  return fields;
}
