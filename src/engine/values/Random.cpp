#include "engine/values/Random.h"

#include <optional>
#include <random>

namespace {

// Gives new generators their seeds. Only tests and tools set it.
std::optional<RandomGenerator>& RandomSeeds() {
  static std::optional<RandomGenerator> seeds;
  return seeds;
}

uint32_t HalfRandomSeed() {
  if (auto& seeds = RandomSeeds()) return uint32_t(seeds->Whole(0, INT32_MAX));
  // Ask the system. By default, the processor would be asked, and an exception thrown if it has no random number ready.
  return uint32_t(std::random_device("/dev/urandom")());
}

uint64_t NewRandomSeed() {
  const uint64_t high = HalfRandomSeed();
  const uint64_t low = HalfRandomSeed();
  return high << 32 | low;
}

}  // namespace

RandomGenerator::RandomGenerator() : RandomGenerator(NewRandomSeed()) {}

// SplitMix64: small, fast and evenly distributed.
uint64_t RandomGenerator::Next() {
  state += 0x9E3779B97F4A7C15;
  uint64_t z = state;
  z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
  z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
  return z ^ (z >> 31);
}

int RandomGenerator::Whole(int min, int max) {
  if (max <= min) return min;
  const uint64_t range = uint64_t(int64_t(max) - min);
  // Next() returns a number below 2^64. Multiplying by range / 2^64 gives a number below the range.
  const auto scaled = (unsigned __int128)(Next())*range;
  return int(min + int64_t(scaled >> 64));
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
