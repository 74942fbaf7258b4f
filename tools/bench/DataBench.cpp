// Measures the databases: finding the questions of one exercise among 30,000, and saving a child after a year of work.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "FourWeeks.h"
#include "data/DatabaseManager.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "engine/values/Clock.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

namespace {

// The databases are on the same disk as the build. In memory, saving would look too cheap.
struct DataBench {
  std::filesystem::path folder = "build/bench-data";
  DataBench() {
    std::filesystem::remove_all(folder);
    DataFolder::Use(folder);
    Layouts::SetSourceFolder("src");
    InstantiateLasting({"data/DatabaseManager"});
  }
  ~DataBench() {
    Stage::Clear();
    UserManager::student.reset();
    CurrentStateManager::currentState = {};
    std::filesystem::remove_all(folder);
  }
};

void QuestionsOfOneExercise(benchmark::State& state) {
  DataBench bench;
  std::vector<Question> questions;
  std::vector<ConceptToCountry> links;
  for (int id = 1; id <= 1500; id++) {
    links.push_back({.country_id = 1, .concept_id = id});
    for (int number = 1; number <= 20; number++) {
      questions.push_back({.id = id * 1000 + number,
                           .concept_id = id,
                           .question_number = number,
                           .question = "What is " + std::to_string(id) + " + " + std::to_string(number) + "?"});
    }
  }
  QuestionDAO::Instance->InsertOrUpdateQuestionsAndConcepts(questions, {}, links);
  std::vector<std::pair<int32_t, int32_t>> asked;
  for (int i = 0; i < 10; i++) asked.emplace_back(i * 140 + 7, i + 5);
  for (auto _ : state) QuestionDAO::Instance->GetQuestionsFromConceptIdAndQuestionNumberPairs(asked);
}

// Returns what's kept of a year in all four products: the last weeks' work, 500 answered questions, and mistakes.
Json DocumentOfAYear() {
  const Json days = FourWeeksOfWork(/*firstConcept=*/1001);
  Json answered = Json::List();
  Json mistakes = Json::Object();
  for (int i = 0; i < 500; i++) answered.Add(1001000 + i);
  for (int id = 1001; id <= 1380; id++) {
    if (id > 1181 && id <= 1200) continue;  // these concepts don't exist
    mistakes.Set(std::to_string(id), ToJson(ConceptMistakes{.mistakeCount = 2, .mistakeIds = {1, 2, 3}}));
  }
  Json document = CurrentStateManager::GenerateNewCurrentState();
  for (const char* product : {"maths", "english", "tables", "spell"}) {
    document[product].Set("workDuringWeek", days);
    document[product].Set("questionAnsweredArray", answered);
  }
  document["maths"].Set("conceptMistakes", mistakes);
  return document;
}

void SaveAYearOfWork(benchmark::State& state) {
  DataBench bench;
  UserManager::student = Student{.id = 5, .username = "annlee", .api_token = "token"};
  CurrentStateManager::currentState = DocumentOfAYear();
  for (auto _ : state) {
    UserManager::student->json = CurrentStateManager::currentState.Write();
    StudentDAO::Instance->InsertOrUpdateStudent(*UserManager::student, false);
  }
  state.counters["KB"] = UserManager::student->json.size() / 1024.0;
  if (!StudentDAO::Instance->progressSavedOnDevice) state.SkipWithError("the child was not saved");
}

BENCHMARK(QuestionsOfOneExercise);
BENCHMARK(SaveAYearOfWork);

}  // namespace
