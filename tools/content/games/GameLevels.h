// The level tables of the games with sums, from content/games/levels.txt.
#pragma once

#include "tools/content/LineReader.h"

// How a game reads its ranges. Above the table it widens those of the last row by its level: for that row, they are
// made so much narrower that multiply and divide go on where the table ends. Plus and minus may grow at once.
struct GameOfSums {
  struct Growth {
    int down = 0, up = 0;
  };
  int beyond;  // is added to every upper bound: 1 for the games that draw up to, but without, it
  Growth (*multiply)(int level);
  Growth (*divide)(int level);
};
extern const GameOfSums explosionGames, monkeyGame;

std::string GameLevelsDocument(const SourceLines& lines, const GameOfSums& game);
