// Chance: Random::Whole(1, 7) throws a die. Nothing secret may come from here.
#pragma once

#include <cstdint>
#include <utility>

// A row of random numbers of one's own. Each starts differently, in every run of the app.
class RandomNumbers {
 public:
  RandomNumbers();
  explicit RandomNumbers(uint64_t seed) : state(seed) {}

  // From min up to, but without, max; min if there is nothing in between.
  int Whole(int min, int max);
  // From 0 up to, but without, 1.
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

// The numbers that everybody shares.
namespace Random {

RandomNumbers& Shared();
inline int Whole(int min, int max) { return Shared().Whole(min, max); }
inline double Fraction() { return Shared().Fraction(); }
template <class List>
void Shuffle(List& list) {
  Shared().Shuffle(list);
}

// For tests: from now on the shared numbers, and all that start later, come out the same in every run.
void Seed(uint64_t seed);

}  // namespace Random
