#include "engine/values/Random.h"

#include <optional>
#include <random>

namespace {

std::optional<RandomGenerator>& RandomSeeds() {
  static std::optional<RandomGenerator> seeds;
  return seeds;
}

uint64_t NewRandomSeed() {
  auto word = [] {
    if (auto& seeds = RandomSeeds()) return uint32_t(seeds->Whole(0, INT32_MAX));
    return uint32_t(std::random_device()());
  };
  uint64_t high = word();
  return high << 32 | word();
}

}  // namespace

RandomGenerator::RandomGenerator() : RandomGenerator(NewRandomSeed()) {}

// SplitMix64: small, fast and evenly distributed.
uint64_t RandomGenerator::Next() {
  uint64_t z = state += 0x9E3779B97F4A7C15;
  z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
  z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
  return z ^ (z >> 31);
}

int RandomGenerator::Whole(int min, int max) {
  if (max <= min) return min;
  uint64_t range = uint64_t(int64_t(max) - min);
  return int(min + int64_t((unsigned __int128)(Next())*range >> 64));
}

RandomGenerator& Random::Shared() {
  static RandomGenerator shared;
  return shared;
}

void Random::Seed(uint64_t seed) {
  RandomGenerator& shared = Shared();  // create it first, because that uses up a seed, too
  RandomSeeds() = RandomGenerator(seed);
  shared = RandomGenerator();
}
