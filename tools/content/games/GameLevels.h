// The level tables of the games with sums, from content/games/levels.txt.
#pragma once

#include "tools/content/LineReader.h"

// `beyond` is added to every upper bound: 1 for the games that draw up to, but without, it.
std::string GameLevelsDocument(const SourceLines& lines, int beyond);
