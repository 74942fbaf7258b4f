#include "engine/values/Random.h"

#include <optional>
#include <random>

namespace {

std::optional<RandomNumbers>& RandomSeeds() {
  static std::optional<RandomNumbers> seeds;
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

RandomNumbers::RandomNumbers() : RandomNumbers(NewRandomSeed()) {}

// SplitMix64: small, fast and evenly distributed.
uint64_t RandomNumbers::Next() {
  uint64_t z = state += 0x9E3779B97F4A7C15;
  z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
  z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
  return z ^ (z >> 31);
}

int RandomNumbers::Whole(int min, int max) {
  if (max <= min) return min;
  uint64_t range = uint64_t(int64_t(max) - min);
  return int(min + int64_t((unsigned __int128)(Next())*range >> 64));
}

RandomNumbers& Random::Shared() {
  static RandomNumbers shared;
  return shared;
}

void Random::Seed(uint64_t seed) {
  RandomNumbers& shared = Shared();  // create it first, because that uses up a seed, too
  RandomSeeds() = RandomNumbers(seed);
  shared = RandomNumbers();
}
