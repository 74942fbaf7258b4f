#include "GameLevels.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <cstdio>

#include "tools/content/ContentKind.h"

// "1-5 1-4"
static std::string GameRangeOf(const SourceLine& line, const std::string& text, int beyond) {
  int minX = 0, maxX = 0, minY = 0, maxY = 0;
  char more = 0;
  if (std::sscanf(text.c_str(), "%4d-%4d %4d-%4d %c", &minX, &maxX, &minY, &maxY, &more) != 4)
    line.Refuse(R"(expected two ranges such as "1-5 1-4")");
  if (minX < 1 || minY < 1 || maxX <= minX || maxY < minY) line.Refuse("a range goes upwards, from 1 or more");
  return fmt::format(R"({{"minX":{},"maxX":{},"minY":{},"maxY":{}}})", minX, maxX + beyond, minY, maxY + beyond);
}

std::string GameLevelsDocument(const SourceLines& lines, int beyond) {
  if (lines.empty()) throw ContentError("content/games/levels.txt: there is no level");
  std::vector<std::string> levels;
  int level = 0;
  ReadLines(lines, [&](const SourceLine& line) {
    const std::string start = fmt::format("{}:", ++level), &text = line.text;
    const size_t first = text.find(','), second = text.rfind(',');
    if (!text.starts_with(start) || first == second)
      line.Refuse(fmt::format(R"(expected "{} PLUS, MINUS, TIMES")", start));
    auto range = [&](size_t from, size_t to) { return GameRangeOf(line, text.substr(from, to - from), beyond); };
    levels.push_back(fmt::format(R"({{"plus":{0},"minus":{1},"multiply":{2},"divide":{2}}})",
                                 range(start.size(), first), range(first + 1, second), range(second + 1, text.size())));
  });
  return fmt::format("{{\"lowerLevels\":[\n{}\n],\"higherLevel\":{}}}\n", fmt::join(levels, ",\n"), levels.back());
}

static void PackGameLevels(PackagePart& part) {
  const SourceLines lines = LinesOf({"content/games/levels.txt"});
  part.Add("text", "MonkeyMania", ".json", GameLevelsDocument(lines, 0));
  for (const char* game : {"BakeryBlast", "MathsExplosion"})
    part.Add("text", game, ".json", GameLevelsDocument(lines, 1));
}
CONTENT_KIND(PackGameLevels, "gamelevels", "content/games/levels.txt")
