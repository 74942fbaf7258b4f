// How long the child waits for the next question, from the end of the one before to the first frame of the new one.
#include <benchmark/benchmark.h>

#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"
#include "exercise/ExerciseManager.h"
#include "state/SceneParameters.h"

static void NextQuestion(benchmark::State& state) {
  Assets::Open("build/content");
  Layouts::SetFolder("src");
  Scenes::SetList({{"Questions", "exercise/Questions"}});
  Application app({"Bench", 1280, 727, Window::Kind::Offscreen});
  std::vector<Question> questions;
  for (int i = 0; i < 100'000; ++i)
    questions.push_back({.id = i + 1,
                         .question = "What is 3 + 4?",
                         .question_type = i % 2 ? "multiplechoice" : "eqn",
                         .a = "7",
                         .b = "8",
                         .c = "9",
                         .d = "6"});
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
BENCHMARK(NextQuestion)->Unit(benchmark::kMillisecond);
