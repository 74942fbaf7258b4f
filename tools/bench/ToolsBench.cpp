// Help and tools of the question screen: how long they take to open, and a frame while they are in use.
#include <benchmark/benchmark.h>

#include <cmath>
#include <optional>
#include <stdexcept>

#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"
#include "exercise/ExerciseManager.h"
#include "exercise/tools/Toolbar.h"
#include "localisation/ILocalizationManager.h"
#include "state/SceneParameters.h"
#include "ui/shapes/DrawingSheet.h"

namespace {

struct QuestionWithTools {
  std::optional<Application> app;
  Ref<ExerciseManager> screen;
  Ref<Toolbar> tools;

  QuestionWithTools() {
    Assets::Open("build/content");
    *BuildSettings::Instance = BuildSettings::Read("content/settings/kelvramaths-release.json");
    BuildSettings::Instance->disableWalkthroughs = true;
    Scenes::SetList({{"Questions", "exercise/Questions"}});
    app.emplace(Application::Options{"Bench", 1280, 727, Window::Kind::Offscreen});
    ILocalizationManager::InitializeAsync();
  }

  // A new screen each time, for some of it is only made at its first use.
  void Load() {
    Question question{.id = 1, .question = "What is 3 + 4?", .question_type = "eqn", .a = "7"};
    question.hint = "#array_2_5 Count on.";
    SceneParameters::responses = std::vector<QuestionResponse>();
    SceneParameters::questions = {question};
    Scenes::Load("Questions");
    for (int frame = 0; frame < 60; ++frame) Frame();
    screen = Stage::Scene().GetBelow<ExerciseManager>();
    tools = screen->toolbar->tools;
    for (int frame = 0; frame < 100'000 && !screen->questionStyle; ++frame) Frame();
    if (!screen->questionStyle) throw std::runtime_error("there is no question");
  }
  void Frame() { app->RunFrame(1 / 60.0); }

  // A finger circles around the middle of the screen.
  void Circle(benchmark::State& state) {
    for (int frame = 0; frame < 30; ++frame) Frame();
    const Vec2 middle = Stage::Size() / 2;
    while (Input::IgnoresPressAt(middle)) Frame();
    Input::PointerPressed(0, middle);
    Frame();
    float angle = 0;
    Vec2 finger;
    for (auto _ : state) {
      angle += 0.1f;
      finger = middle + Vec2(std::cos(angle), std::sin(angle)) * 200;
      Input::PointerMoved(0, finger);
      Frame();
    }
    Input::PointerReleased(0, finger);
  }
};

void OpenHelpOrTool(benchmark::State& state, void (*open)(QuestionWithTools&)) {
  QuestionWithTools question;
  for (auto _ : state) {
    state.PauseTiming();
    question.Load();
    state.ResumeTiming();
    open(question);
    question.Frame();
  }
}

void OpenHint(QuestionWithTools& question) { question.screen->helpMenu->ShowHint(); }
void OpenPad(QuestionWithTools& question) { question.tools->object->SetActive(true); }
void OpenSquare(QuestionWithTools& question) {
  OpenPad(question);
  question.tools->SetManipulative(question.tools->object->Find("MultiplicationSquare")->Get<Manipulative>());
}

void DrawOverTwoHundredStrokes(benchmark::State& state) {
  QuestionWithTools question;
  question.Load();
  OpenPad(question);
  question.Frame();
  DrawingSheet& sheet = *question.tools->kelvraPad->canvas;
  for (int stroke = 0; stroke < 200; ++stroke) {
    sheet.BeginStroke({100.f + 80 * (stroke % 20), 100.f + 70 * (stroke / 20)});
    Line& line = *sheet.lines.back();
    const Vec2 start = line.Points().front();
    for (int step = 1; step < 30; ++step) line.Add(start + Vec2(2.f * step, 30 * std::sin(step / 4.f)));
  }
  question.Circle(state);
  if (sheet.lines.size() != 201) state.SkipWithError("the finger drew nothing");
}

void DragTheLens(benchmark::State& state) {
  QuestionWithTools question;
  question.Load();
  question.tools->SetMagnifier(true);
  question.Circle(state);
  if (question.tools->magnifier->LocalPosition() == Vec2()) state.SkipWithError("the lens did not move");
}

}  // namespace

BENCHMARK_CAPTURE(OpenHelpOrTool, hint, OpenHint)->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenHelpOrTool, pad, OpenPad)->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenHelpOrTool, square, OpenSquare)->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK(DrawOverTwoHundredStrokes)->Iterations(120)->Unit(benchmark::kMillisecond);
BENCHMARK(DragTheLens)->Iterations(120)->Unit(benchmark::kMillisecond);
