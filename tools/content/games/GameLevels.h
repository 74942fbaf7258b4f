// Makes the level tables of the arithmetic games from content/games/levels.txt.
#pragma once

#include "tools/content/LineReader.h"

// How a game uses its table. For levels beyond the last row, it takes `higherLevel`, and widens those ranges with each
// level. The builder first narrows the ranges of "multiply" and "divide" by the same amount, so that the first of these
// levels is as hard as the last row. "Plus" and "minus" may suddenly get harder.
struct GameOfSums {
  struct Growth {
    int down = 0, up = 0;
  };
  bool excludesMax;  // the game never picks a range's upper bound itself, so its table has the next number
  Growth (*multiply)(int level);
  Growth (*divide)(int level);
};
extern const GameOfSums explosionGames, monkeyGame;

std::string GameLevelsDocument(const SourceLines& lines, const GameOfSums& game);
