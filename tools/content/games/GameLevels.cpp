#include "GameLevels.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cstdio>

#include "tools/content/ContentKind.h"

using Growth = GameOfSums::Growth;

const GameOfSums explosionGames = {.excludesMax = true,
                                   .multiply = [](int level) { return Growth{level / 5, level / 5}; },
                                   .divide = [](int level) { return Growth{level, level}; }};
const GameOfSums monkeyGame = {.excludesMax = false,
                               .multiply = [](int level) { return Growth{0, level}; },
                               .divide = [](int level) { return Growth{0, level}; }};

namespace {

struct GameRange {
  int minX = 0, maxX = 0, minY = 0, maxY = 0;

  // Returns the range that this growth turns into the present one. Keeps the upper bounds at 1 or more, because a range
  // with an upper bound of 0 counts as missing.
  GameRange BeforeGrowing(Growth growth) const {
    return {.minX = minX + growth.down,
            .maxX = std::max(1, maxX - growth.up),
            .minY = minY + growth.down,
            .maxY = std::max(1, maxY - growth.up)};
  }

  // If the game excludes the upper bounds, they must be one higher in its table.
  std::string Text(bool excludesMax) const {
    const int added = excludesMax ? 1 : 0;
    return fmt::format(R"({{"minX":{},"maxX":{},"minY":{},"maxY":{}}})", minX, maxX + added, minY, maxY + added);
  }
};

// Reads two ranges such as "1-5 1-4".
GameRange GameRangeOf(const SourceLine& line, const std::string& text) {
  GameRange range;
  char more = 0;
  const int valuesRead =
      std::sscanf(text.c_str(), "%4d-%4d %4d-%4d %c", &range.minX, &range.maxX, &range.minY, &range.maxY, &more);
  if (valuesRead != 4) line.Refuse(R"(expected two ranges such as "1-5 1-4")");
  // In a division, x is the answer. It needs two values at least, because two sums in a row can't have the same answer.
  const bool isXWrong = range.minX < 1 || range.maxX <= range.minX;
  const bool isYWrong = range.minY < 1 || range.maxY < range.minY;
  if (isXWrong || isYWrong) line.Refuse("a range must go up, and start at 1 or more");
  return range;
}

struct GameLevel {
  GameRange plus, minus, multiply, divide;

  std::string Text(bool excludesMax) const {
    return fmt::format(R"({{"plus":{},"minus":{},"multiply":{},"divide":{}}})", plus.Text(excludesMax),
                       minus.Text(excludesMax), multiply.Text(excludesMax), divide.Text(excludesMax));
  }
};

// Reads a line such as "1: 1-5 1-4, 3-6 1-3, 1-5 1-2".
GameLevel ReadLevel(const SourceLine& line, size_t number) {
  const std::string start = fmt::format("{}:", number);
  const std::string& text = line.text;
  const size_t firstComma = text.find(',');
  const size_t secondComma = text.rfind(',');
  if (!text.starts_with(start) || firstComma == secondComma)
    line.Refuse(fmt::format(R"(expected "{} PLUS, MINUS, TIMES")", start));

  const auto rangeAt = [&](size_t from, size_t to) { return GameRangeOf(line, text.substr(from, to - from)); };
  const GameRange plus = rangeAt(start.size(), firstComma);
  const GameRange minus = rangeAt(firstComma + 1, secondComma);
  const GameRange times = rangeAt(secondComma + 1, text.size());
  return {.plus = plus, .minus = minus, .multiply = times, .divide = times};
}

}  // namespace

std::string GameLevelsDocument(const SourceLines& lines, const GameOfSums& game) {
  if (lines.empty()) throw ContentError("content/games/levels.txt: there are no levels");
  std::vector<std::string> levels;
  GameLevel last;
  ReadLines(lines, [&](const SourceLine& line) {
    last = ReadLevel(line, levels.size() + 1);
    levels.push_back(last.Text(game.excludesMax));
  });

  // In higher levels, the game makes these ranges grow. Narrow them first, so that the next level is as hard as the
  // last.
  const int nextLevel = int(levels.size()) + 1;
  GameLevel higher = last;
  higher.multiply = last.multiply.BeforeGrowing(game.multiply(nextLevel));
  higher.divide = last.divide.BeforeGrowing(game.divide(nextLevel));
  return fmt::format("{{\"lowerLevels\":[\n{}\n],\"higherLevel\":{}}}\n", fmt::join(levels, ",\n"),
                     higher.Text(game.excludesMax));
}

static void PackGameLevels(PackagePart& part) {
  const SourceLines lines = LinesOf({"content/games/levels.txt"});
  part.Add("text", "MonkeyMania", ".json", GameLevelsDocument(lines, monkeyGame));
  for (const char* game : {"BakeryBlast", "MathsExplosion"})
    part.Add("text", game, ".json", GameLevelsDocument(lines, explosionGames));
}
CONTENT_KIND(PackGameLevels, "gamelevels", "content/games/levels.txt")
