#include "games/sums/Sums.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/Util.h"
#include "engine/values/Log.h"
#include "engine/values/Random.h"

namespace Sums {

static constexpr int loopIterations = 100;

Levels Levels::Load(const std::string& document) {
  try {
    return Util::LoadJson<Levels>(document, 0);
  } catch (const JsonError& error) {
    Log::Error("The level table {} is broken: {}", document, error.what());
    return {};
  }
}

std::optional<RangeData> Levels::RangeOf(int level, const std::string& operation) const {
  const LevelData& row = IsHigherLevel(level) ? higherLevel : lowerLevels.at(size_t(level - 1));
  const RangeData& range = operation == plus       ? row.plus
                           : operation == minus    ? row.minus
                           : operation == multiply ? row.multiply
                                                   : row.divide;
  if (range.maxX < 1) return {};
  return range;
}

Sum Make(const std::string& operation, int x, int y) {
  if (operation == plus) return {fmt::format("{} + {} =", x, y), x + y};
  if (operation == minus) return {fmt::format("{} - {} =", std::max(x, y), std::min(x, y)), std::abs(x - y)};
  if (operation == multiply) return {fmt::format("{} x {} =", x, y), x * y};
  return {fmt::format("{} ÷ {} =", x * y, y), x};
}

static RangeData Widened(const RangeData& range, int down, int up) {
  return {std::max(range.minX - down, 0), range.maxX + up, std::max(range.minY - down, 0), range.maxY + up};
}

static Sum GenerateSumWithoutZero(RangeData range, const std::string& operation) {
  if (range.maxX == 2 && range.maxY == 2) range = {1, 3, 1, 3};
  int x = 0, y = 0;
  for (int draw = 0; draw < loopIterations && (x == 0 || y == 0); ++draw) {
    x = Random::Whole(range.minX, range.maxX);
    y = Random::Whole(range.minY, range.maxY);
  }
  return Make(operation, x, y);
}

std::vector<Sum> GenerateRound(const Levels& levels, int level, const std::string& operation, size_t count) {
  std::optional<RangeData> range = levels.RangeOf(level, operation);
  if (!range) return {};
  if (levels.IsHigherLevel(level)) {
    const int by = operation == multiply ? level / 5 : level;
    range = Widened(*range, by, by);
  }
  std::vector<Sum> round;
  for (int attempt = 0; attempt < loopIterations && round.size() < count; ++attempt) {
    const Sum sum = GenerateSumWithoutZero(*range, operation);
    if (!round.empty() && round.back().answer == sum.answer) round.pop_back();
    round.push_back(sum);
  }
  return round;
}

std::optional<Sum> GenerateSum(const Levels& levels, int level, const std::string& operation) {
  std::optional<RangeData> range = levels.RangeOf(level, operation);
  if (!range) return {};
  if (levels.IsHigherLevel(level)) range = Widened(*range, operation == plus || operation == minus ? level : 0, level);
  return Make(operation, Random::Whole(range->minX, range->maxX + 1), Random::Whole(range->minY, range->maxY + 1));
}

}  // namespace Sums
