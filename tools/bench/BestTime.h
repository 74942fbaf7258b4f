// The shortest round of a benchmark: what it takes when nothing else keeps the machine busy.
#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

class BestTime {
 public:
  explicit BestTime(benchmark::State& state) : state(state) {}
  ~BestTime() { state.counters["best_ms"] = best; }

  template <class Function>
  void Measure(Function&& function) {
    auto start = std::chrono::steady_clock::now();
    function();
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }

 private:
  benchmark::State& state;
  double best = 1e9;
};
