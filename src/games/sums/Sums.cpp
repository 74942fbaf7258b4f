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

static const RangeData& RangeFor(const LevelData& level, const std::string& operation) {
  if (operation == plus) return level.plus;
  if (operation == minus) return level.minus;
  return operation == multiply ? level.multiply : level.divide;
}

std::optional<RangeData> Levels::RangeOf(int level, const std::string& operation) const {
  const LevelData& row = IsHigherLevel(level) ? higherLevel : lowerLevels.at(size_t(level - 1));
  const RangeData& range = RangeFor(row, operation);
  const bool isMissing = range.maxX < 1;
  if (isMissing) return {};
  return range;
}

Sum Make(const std::string& operation, int x, int y) {
  if (operation == plus) return {fmt::format("{} + {} =", x, y), x + y};
  if (operation == minus) {
    const int larger = std::max(x, y);
    const int smaller = std::min(x, y);
    return {fmt::format("{} - {} =", larger, smaller), larger - smaller};
  }
  if (operation == multiply) return {fmt::format("{} x {} =", x, y), x * y};
  return {fmt::format("{} ÷ {} =", x * y, y), x};
}

static RangeData Widened(const RangeData& range, int down, int up) {
  return {std::max(range.minX - down, 0), range.maxX + up, std::max(range.minY - down, 0), range.maxY + up};
}

// Gives up after a hundred draws, because a range could have nothing but zeros. The sum then has one, too.
static Sum GenerateSumWithoutZero(RangeData range, const std::string& operation) {
  // The maximum isn't included, so such a range would only have sums with 1 and 1, which all have the same answer.
  const bool hasOnlyOnes = range.maxX == 2 && range.maxY == 2;
  if (hasOnlyOnes) range = {1, 3, 1, 3};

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
    const int extra = operation == multiply ? level / 5 : level;
    range = Widened(*range, extra, extra);
  }

  std::vector<Sum> round;
  for (int attempt = 0; attempt < loopIterations && round.size() < count; ++attempt) {
    const Sum sum = GenerateSumWithoutZero(*range, operation);
    const bool isRepeated = !round.empty() && round.back().answer == sum.answer;
    if (isRepeated) round.back() = sum;
    else round.push_back(sum);
  }
  return round;
}

std::optional<Sum> GenerateSum(const Levels& levels, int level, const std::string& operation) {
  std::optional<RangeData> range = levels.RangeOf(level, operation);
  if (!range) return {};
  if (levels.IsHigherLevel(level)) {
    const bool canHaveSmallerNumbers = operation == plus || operation == minus;  // a divisor could become 0
    range = Widened(*range, /*down=*/canHaveSmallerNumbers ? level : 0, /*up=*/level);
  }

  // In the monkey game, the ranges include their maximum.
  const int x = Random::Whole(range->minX, range->maxX + 1);
  const int y = Random::Whole(range->minY, range->maxY + 1);
  return Make(operation, x, y);
}

}  // namespace Sums
