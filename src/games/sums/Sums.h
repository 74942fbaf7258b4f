// The sums for the cake, bomb and monkey games, and the level tables that they're drawn from. The times tables game
// uses Make, too.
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
  LevelData higherLevel;  // for all levels above lowerLevels
  RECORD(lowerLevels, higherLevel)

  static Levels Load(const std::string& document);  // has no levels if the document is missing or broken
  bool IsHigherLevel(int level) const { return level > int(lowerLevels.size()); }
  std::optional<RangeData> RangeOf(int level, const std::string& operation) const;  // nullopt if the table has none
};

struct Sum {
  std::string question;  // "12 ÷ 3 ="
  int answer = 0;
};
// Minus subtracts the smaller number from the larger one. Divide asks for x × y ÷ y, so the answer is x.
Sum Make(const std::string& operation, int x, int y);

// Draws the sums for a round of the cake or bomb game, where ranges don't include their maximum. No two consecutive
// sums have the same answer. Returns fewer than `count` if the range is too small.
std::vector<Sum> GenerateRound(const Levels& levels, int level, const std::string& operation, size_t count);
// Draws a sum for the monkey game, where ranges include their maximum.
std::optional<Sum> GenerateSum(const Levels& levels, int level, const std::string& operation);

}  // namespace Sums

using ExplosiveData = Sums::Levels;
using MonkeyData = Sums::Levels;
