// Makes the level tables of the arithmetic games from content/games/levels.txt.
#pragma once

#include "tools/content/LineReader.h"

// How a game reads its ranges. Above the table, it takes `higherLevel` and widens its ranges according to the level. So
// we make these narrower than the last row's, and "multiply" and "divide" carry on where the table ends. "Plus" and
// "minus" may grow suddenly.
struct GameOfSums {
  struct Growth {
    int down = 0, up = 0;
  };
  int beyond;  // added to every upper bound: 1 if the game never picks the bound itself
  Growth (*multiply)(int level);
  Growth (*divide)(int level);
};
extern const GameOfSums explosionGames, monkeyGame;

std::string GameLevelsDocument(const SourceLines& lines, const GameOfSums& game);
