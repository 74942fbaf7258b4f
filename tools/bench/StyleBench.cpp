// How long the child waits for the next question of each style, played with its sample rows.
#include "StyleBench.h"

#include <benchmark/benchmark.h>

#include <set>

#include "app/SampleRows.h"
#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"
#include "exercise/ExerciseManager.h"
#include "localisation/ILocalizationManager.h"
#include "state/SceneParameters.h"

static constexpr int questionsOfAStyle = 40;

static void NextQuestionOfStyle(benchmark::State& state, const std::string& product, const std::string& code) {
  Assets::Open("build/content");
  *BuildSettings::Instance = BuildSettings::Read("content/settings/kelvra" + product + "-release.json");
  Scenes::SetList({{"Questions", "exercise/Questions"}});
  Application app({"Bench", 1280, 727, Window::Kind::Offscreen});
  ILocalizationManager::InitializeAsync();

  std::vector<Question> rows = SampleRows::Load(product, code), questions;
  for (size_t i = 0; i <= questionsOfAStyle; ++i) questions.push_back(rows[i % rows.size()]);
  SceneParameters::responses = std::vector<QuestionResponse>(questions.size(), QuestionResponse{.grade = 1});
  SceneParameters::questions = questions;
  BuildSettings::Instance->disableWalkthroughs = true;
  Scenes::Load("Questions");
  for (int frame = 0; frame < 60; ++frame) app.RunFrame(1 / 60.0);
  auto screen = Stage::Scene().GetBelow<ExerciseManager>();

  for (auto _ : state) {
    screen->LoadNextQuestion(screen->questionIndex);
    app.RunFrame(1 / 60.0);
  }
  if (!screen->questionStyle) state.SkipWithError("there is no question");
}

void RegisterStyleBenchmarks() {
  Assets::Open("build/content");
  std::set<std::string> codes;
  for (const std::string& product : SampleRows::products) {
    for (const Question& row : SampleRows::Load(product)) {
      std::string code = row.StyleCode();
      if (!codes.insert(code).second) continue;
      benchmark::RegisterBenchmark(("NextQuestion/" + code).c_str(), NextQuestionOfStyle, product, code)
          ->Iterations(questionsOfAStyle)
          ->Unit(benchmark::kMillisecond);
    }
  }
}
