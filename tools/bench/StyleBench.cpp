// How long the child waits for the next question of each style, played with its sample rows, and how long a
// frame takes while something is dragged, falls or is traced.
#include "StyleBench.h"

#include <benchmark/benchmark.h>

#include <set>

#include "app/SampleRows.h"
#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"
#include "exercise/ExerciseManager.h"
#include "localisation/ILocalizationManager.h"
#include "state/SceneParameters.h"

static constexpr int questionsOfAStyle = 40;

namespace {

Application::Options UseProduct(const std::string& product) {
  Assets::Open("build/content");
  *BuildSettings::Instance = BuildSettings::Read("content/settings/kelvra" + product + "-release.json");
  Scenes::SetList({{"Questions", "exercise/Questions"}});
  return {"Bench", 1280, 727, Window::Kind::Offscreen};
}

// The question screen, with these rows over and over.
Ref<ExerciseManager> ShowRows(Application& app, const std::vector<Question>& rows) {
  ILocalizationManager::InitializeAsync();
  std::vector<Question> questions;
  for (size_t i = 0; i <= questionsOfAStyle; ++i) questions.push_back(rows[i % rows.size()]);
  SceneParameters::responses = std::vector<QuestionResponse>(questions.size(), QuestionResponse{.grade = 1});
  SceneParameters::questions = questions;
  BuildSettings::Instance->disableWalkthroughs = true;
  Scenes::Load("Questions");
  for (int frame = 0; frame < 60; ++frame) app.RunFrame(1 / 60.0);
  return Stage::Scene().GetBelow<ExerciseManager>();
}

void NextQuestionOfStyle(benchmark::State& state, const std::string& product, const std::vector<Question>& rows) {
  Application app(UseProduct(product));
  Ref<ExerciseManager> screen = ShowRows(app, rows);
  for (auto _ : state) {
    screen->LoadNextQuestion(screen->questionIndex);
    app.RunFrame(1 / 60.0);
  }
  if (!screen->questionStyle) state.SkipWithError("there is no question");
}

const Question sixLetters = {.question = "Trace the word.", .question_type = "tracing", .a = "bridge"};

struct Motion {
  Question row;
  std::string dragged;  // the finger takes it the way it points; empty: things move by themselves
  int framesBefore = 0;
};

const Motion motions[] = {
    {{.question_type = "dd", .a = "3", .b = "20"}, "fruit0"},
    {{.question_type = "ddmc", .a = "18", .b = "20", .c = "19|18", .d = "1"}, ""},
    {{.question_type = "jigsaw", .a = "#farm", .b = "3"}, "Piece0"},
    {{.question_type = "cursor", .a = "Yes{/,} it is raining{/.}"}, "Tile0"},
    {{.question_type = "npop", .a = "2|4|6", .b = "1|3"}, "", 600},
    {sixLetters, "arrow"},
};

void FrameOfStyle(benchmark::State& state, const Motion& motion) {
  Application app(UseProduct("maths"));
  Ref<ExerciseManager> screen = ShowRows(app, {motion.row});
  screen->LoadNextQuestion(screen->questionIndex);  // its fruit have not fallen yet
  for (int frame = 0; frame <= motion.framesBefore; ++frame) app.RunFrame(1 / 60.0);
  if (!screen->questionStyle) return state.SkipWithError("there is no question");

  const Ref<SceneObject> dragged = motion.dragged.empty() ? Ref<SceneObject>() : Stage::Find(motion.dragged);
  if (!dragged && !motion.dragged.empty()) return state.SkipWithError("there is nothing to drag");
  Vec2 finger = dragged ? dragged->Position() : Vec2();
  if (dragged) Input::PointerPressed(0, finger);
  for (auto _ : state) {
    if (dragged) Input::PointerMoved(0, finger += dragged->ToCanvas().Point({0, -6}) - dragged->Position());
    app.RunFrame(1 / 60.0);
    app.GetWindow().WaitForDriver();
  }
}

void AddNextQuestion(const std::string& name, const std::string& product, const std::vector<Question>& rows) {
  benchmark::RegisterBenchmark(("NextQuestion/" + name).c_str(), NextQuestionOfStyle, product, rows)
      ->Iterations(questionsOfAStyle)
      ->Unit(benchmark::kMillisecond);
}

}  // namespace

void RegisterStyleBenchmarks() {
  Assets::Open("build/content");
  std::set<std::string> codes;
  for (const std::string& product : SampleRows::products)
    for (const Question& row : SampleRows::Load(product))
      if (const std::string code = row.StyleCode(); codes.insert(code).second)
        AddNextQuestion(code, product, SampleRows::Load(product, code));
  AddNextQuestion("sixLettersToTrace", "english", {sixLetters});

  for (const Motion& motion : motions)
    benchmark::RegisterBenchmark(("FrameOfStyle/" + motion.row.question_type).c_str(), FrameOfStyle, motion)
        ->Iterations(50)
        ->Unit(benchmark::kMillisecond);
}
