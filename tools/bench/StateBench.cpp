// Measures reading, writing and saving a child's document with a year of work in it.
#include <benchmark/benchmark.h>

#include "FourWeeks.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/WorkRecordManager.h"

namespace {

void MakeDocument() {
  CurrentStateManager::currentState = CurrentStateManager::GenerateNewCurrentState();
  CurrentStateManager::SetJsonProperty(StateKeys::workDuringWeek, FourWeeksOfWork(/*firstConcept=*/1021));
  CurrentStateManager::SetJsonProperty(StateKeys::points, 5);
  for (int i = 0; i < 100; ++i) CurrentStateManager::SetJsonProperty("member" + std::to_string(i), i, productSection);
}

void ReadOneValue(benchmark::State& state) {
  MakeDocument();
  for (auto _ : state) benchmark::DoNotOptimize(CurrentStateManager::GetJsonProperty(StateKeys::points));
}

void WriteOneValue(benchmark::State& state) {
  MakeDocument();
  int points = 0;
  for (auto _ : state) CurrentStateManager::SetJsonProperty(StateKeys::points, ++points);
}

void ReadAllWork(benchmark::State& state) {
  MakeDocument();
  for (auto _ : state) CurrentStateManager::GetJsonPropertyList(StateKeys::workDuringWeek);
}

BENCHMARK(ReadOneValue);
BENCHMARK(WriteOneValue);
BENCHMARK(ReadAllWork);

}  // namespace
