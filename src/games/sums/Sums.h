// The sums of the cake, bomb and monkey games, and the level tables that they are drawn from.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/values/JsonRecords.h"

struct RangeData {
  int minX = 0, maxX = 0, minY = 0, maxY = 0;
  RECORD(minX, maxX, minY, maxY)
};

struct LevelData {
  RangeData plus, minus, multiply, divide;
  RECORD(plus, minus, multiply, divide)
};

namespace Sums {

inline const std::string plus = "Plus", minus = "Minus", multiply = "Multiply", divide = "Divide";

struct Levels {
  std::vector<LevelData> lowerLevels;
  LevelData higherLevel;  // for all above them
  RECORD(lowerLevels, higherLevel)

  static Levels Load(const std::string& document);  // a missing or broken one has no levels
  bool IsAboveTable(int level) const { return level > int(lowerLevels.size()); }
  std::optional<RangeData> RangeOf(int level, const std::string& operation) const;  // none: the table has none
};

struct Sum {
  std::string question;  // "12 ÷ 3 ="
  int answer = 0;
};
// Minus takes the smaller from the larger. Divide asks for x, in x times y by y.
Sum Make(const std::string& operation, int x, int y);

// Of the cake and bomb games, whose ranges end before their maximum. No two in a row have the same answer. Fewer than
// `count` when the range has too little in it.
std::vector<Sum> DrawRound(const Levels& levels, int level, const std::string& operation, size_t count);
// Of the monkey game, whose ranges include their maximum.
std::optional<Sum> DrawOne(const Levels& levels, int level, const std::string& operation);

}  // namespace Sums

using ExplosiveData = Sums::Levels;
using MonkeyData = Sums::Levels;
