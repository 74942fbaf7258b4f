// Measures reading, writing and saving a child's document with a year of work in it.
#include <benchmark/benchmark.h>

#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/WorkRecordManager.h"

namespace {

void MakeDocument() {
  Json days = Json::List();
  for (int day = 0; day < 28; ++day) {
    Json exercises = Json::List();
    for (int i = 0; i < 5; ++i) {
      Json ids = Json::List();
      for (int id = 0; id < 10; ++id) ids.Add(1021000 + id);
      exercises.Add(Json::Object({{"exerciseTypeId", i + 1}, {"points", 9}, {"allQuestionIds", ids}}));
    }
    days.Add(Json::Object({{"unixTimestamp", Days::TodayStart() - day * Days::length}, {"exercises", exercises}}));
  }
  CurrentStateManager::currentState = CurrentStateManager::GenerateNewCurrentState();
  CurrentStateManager::SetJsonProperty(StateKeys::workDuringWeek, days);
  CurrentStateManager::SetJsonProperty(StateKeys::points, 5);
  for (int i = 0; i < 100; ++i) CurrentStateManager::SetJsonProperty("member" + std::to_string(i), i, "versioned");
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
