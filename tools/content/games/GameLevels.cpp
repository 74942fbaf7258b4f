#include "GameLevels.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cstdio>

#include "tools/content/ContentKind.h"

using Growth = GameOfSums::Growth;

const GameOfSums explosionGames = {.beyond = 1,
                                   .multiply = [](int level) { return Growth{level / 5, level / 5}; },
                                   .divide = [](int level) { return Growth{level, level}; }};
const GameOfSums monkeyGame = {.beyond = 0,
                               .multiply = [](int level) { return Growth{0, level}; },
                               .divide = [](int level) { return Growth{0, level}; }};

namespace {

struct GameRange {
  int minX = 0, maxX = 0, minY = 0, maxY = 0;

  // Undoes the growth. Keeps the upper bounds at 1 or more, because a range with an upper bound of 0 counts as missing.
  GameRange Before(Growth growth) const {
    return {.minX = minX + growth.down,
            .maxX = std::max(1, maxX - growth.up),
            .minY = minY + growth.down,
            .maxY = std::max(1, maxY - growth.up)};
  }

  std::string Text(int beyond) const {
    return fmt::format(R"({{"minX":{},"maxX":{},"minY":{},"maxY":{}}})", minX, maxX + beyond, minY, maxY + beyond);
  }
};

// Reads two ranges such as "1-5 1-4".
GameRange GameRangeOf(const SourceLine& line, const std::string& text) {
  GameRange range;
  char more = 0;
  const int valuesRead =
      std::sscanf(text.c_str(), "%4d-%4d %4d-%4d %c", &range.minX, &range.maxX, &range.minY, &range.maxY, &more);
  if (valuesRead != 4) line.Refuse(R"(expected two ranges such as "1-5 1-4")");
  if (range.minX < 1 || range.minY < 1 || range.maxX <= range.minX || range.maxY < range.minY)
    line.Refuse("a range must go up, and start at 1 or more");
  return range;
}

struct GameLevel {
  GameRange plus, minus, multiply, divide;

  std::string Text(int beyond) const {
    return fmt::format(R"({{"plus":{},"minus":{},"multiply":{},"divide":{}}})", plus.Text(beyond), minus.Text(beyond),
                       multiply.Text(beyond), divide.Text(beyond));
  }
};

}  // namespace

std::string GameLevelsDocument(const SourceLines& lines, const GameOfSums& game) {
  if (lines.empty()) throw ContentError("content/games/levels.txt: there are no levels");
  std::vector<std::string> levels;
  GameLevel last;
  ReadLines(lines, [&](const SourceLine& line) {
    const std::string start = fmt::format("{}:", levels.size() + 1);
    const std::string& text = line.text;
    const size_t firstComma = text.find(',');
    const size_t secondComma = text.rfind(',');
    if (!text.starts_with(start) || firstComma == secondComma)
      line.Refuse(fmt::format(R"(expected "{} PLUS, MINUS, TIMES")", start));

    const auto rangeAt = [&](size_t from, size_t to) { return GameRangeOf(line, text.substr(from, to - from)); };
    const GameRange times = rangeAt(secondComma + 1, text.size());
    const GameRange plus = rangeAt(start.size(), firstComma);
    const GameRange minus = rangeAt(firstComma + 1, secondComma);
    last = {.plus = plus, .minus = minus, .multiply = times, .divide = times};
    levels.push_back(last.Text(game.beyond));
  });

  const int nextLevel = int(levels.size()) + 1;
  last.multiply = last.multiply.Before(game.multiply(nextLevel));
  last.divide = last.divide.Before(game.divide(nextLevel));
  return fmt::format("{{\"lowerLevels\":[\n{}\n],\"higherLevel\":{}}}\n", fmt::join(levels, ",\n"),
                     last.Text(game.beyond));
}

static void PackGameLevels(PackagePart& part) {
  const SourceLines lines = LinesOf({"content/games/levels.txt"});
  part.Add("text", "MonkeyMania", ".json", GameLevelsDocument(lines, monkeyGame));
  for (const char* game : {"BakeryBlast", "MathsExplosion"})
    part.Add("text", game, ".json", GameLevelsDocument(lines, explosionGames));
}
CONTENT_KIND(PackGameLevels, "gamelevels", "content/games/levels.txt")
