// Random numbers: Random::Whole(1, 7) rolls a die. They are predictable, so never use them for secrets.
#pragma once

#include <cstdint>
#include <utility>

// A random number generator. Each one gets its own seed, which is different in every run of the app.
class RandomGenerator {
 public:
  RandomGenerator();
  explicit RandomGenerator(uint64_t seed) : state(seed) {}

  // Returns a number from min to max - 1, or min if that range is empty.
  int Whole(int min, int max);
  // Returns a number from 0 up to, but not including, 1.
  double Fraction() { return double(Next() >> 11) * 0x1p-53; }

  template <class List>
  void Shuffle(List& list) {
    for (int i = int(list.size()); i > 1; --i) {
      using std::swap;
      swap(list[i - 1], list[Whole(0, i)]);
    }
  }

 private:
  uint64_t Next();

  uint64_t state;
};

// The generator that everybody shares.
namespace Random {

RandomGenerator& Shared();
inline int Whole(int min, int max) { return Shared().Whole(min, max); }
inline double Fraction() { return Shared().Fraction(); }
template <class List>
void Shuffle(List& list) {
  Shared().Shuffle(list);
}

// For tests and tools: the shared generator, and all that are created later, give the same numbers in every run.
void Seed(uint64_t seed);

}  // namespace Random
