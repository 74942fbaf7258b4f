// Measures how long it takes to choose the questions of one exercise, for a child with a year of work.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "FourWeeks.h"
#include "Measure.h"
#include "core/BuildSettings.h"
#include "data/DatabaseManager.h"
#include "data/records/ConceptMistakes.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "engine/values/Clock.h"
#include "engine/values/JsonRecords.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "state/ExerciseNames.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "tests/support/Finish.h"

namespace {

// Adds the last weeks' work, and mistakes in all concepts up to age 10.
void FillWithAYearOfWork(int firstConcept) {
  constexpr int conceptsUpToAge10 = 121;
  const int conceptOfAge10 = firstConcept + conceptsUpToAge10 - 1;
  Json mistakes = Json::Object();
  Json tricky = Json::List();
  for (int id = firstConcept; id <= conceptOfAge10; id++) {
    ConceptMistakes ofConcept{.mistakeCount = 9, .questionNumber = 14};
    for (int number = 1; number <= 10; number++) ofConcept.mistakeIds.push_back(id * 1000 + number);
    mistakes.Set(std::to_string(id), ToJson(ofConcept));
    tricky.Add(id * 1000 + 3);
  }

  for (auto& [name, value] : {std::pair("workDuringWeek", FourWeeksOfWork(conceptOfAge10)),
                              {"conceptMistakes", mistakes},
                              {"trickyQuestions", tricky},
                              {"kelvraAge", Json("10.1")},
                              {"assessmentDone", Json(true)}}) {
    CurrentStateManager::SetJsonProperty(name, value, productSection);
  }
}

void ChooseQuestions(benchmark::State& state, int product, ExerciseKind exercise) {
  std::filesystem::path folder = "build/bench-data";
  std::filesystem::remove_all(folder);
  DataFolder::Use(folder);
  Assets::Open("build/content");
  Layouts::SetSourceFolder("src");
  BuildSettings::Instance->productId = product;
  InstantiateLasting({"data/DatabaseManager"});
  UserManager::student = Student{.id = 5, .username = "annlee", .api_token = "token"};
  CurrentStateManager::currentState = CurrentStateManager::GenerateNewCurrentState();
  FillWithAYearOfWork(FirstConceptOf(product));

  for (auto _ : state) {
    auto task = QuestionSchedulerManager::GetScheduledExerciseData(exercise);
    if (!task.IsDone()) state.SkipWithError("the task didn't finish straight away");
    else if (Finish(task).questions.empty()) state.SkipWithError("no questions");
  }
  Stage::Clear();
  UserManager::student.reset();
  CurrentStateManager::currentState = {};
  *BuildSettings::Instance = {};
  std::filesystem::remove_all(folder);
}

#define CHOOSE(product, exercise) \
  BENCHMARK_CAPTURE(ChooseQuestions, product##_##exercise, product, ExerciseNames::exercise)
CHOOSE(1, xADay);
CHOOSE(1, revise);
CHOOSE(1, trickyQuestions);
CHOOSE(1, newThisWeek);
CHOOSE(1, powerUp);
CHOOSE(1, assessment);
CHOOSE(1, sampleQuestions);
CHOOSE(2, xADay);
CHOOSE(4, words);

}  // namespace
