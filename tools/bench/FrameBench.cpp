// Measures a frame without its drawing, loading and copying a screen, and drawing real screens.
#include <benchmark/benchmark.h>

#include "Measure.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/FrameLoop.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Layout.h"

namespace {

// Returns a layout with five objects per row: the row itself, two shapes, a text, and an object that draws nothing.
std::string LayoutWithRows(int rows) {
  return R"(<column anchor="top wide" gap="4"><repeat count=")" + std::to_string(rows) +
         R"("><row anchor="wide" gap="8">
      <shape size="40 40" radius="12" color="#0072E4"/><text anchor="wide" text="A text in row {i}" font="body 40"/>
      <object size="40 40"/><shape size="80 40"/></row></repeat></column>)";
}

void UseLayout(std::string text) {
  Layouts::SetSource([text](const std::string&) { return std::optional(text); });
}

Ref<SceneObject> ShowFiveHundredObjects() {
  UseLayout(LayoutWithRows(100));
  auto screen = Instantiate({"Screen"}, &Stage::Scene());
  for (int i = 0; i < 3; i++) FrameLoop::Run(1 / 60.0);
  return screen;
}

void FrameWithFiftyTweens(benchmark::State& state) {
  auto screen = ShowFiveHundredObjects();
  for (size_t i = 0; i < 50; i++) Tweens::RotateBy(*screen->Child(i)->Child(0), 360, 2).Loop(-1);
  for (auto _ : state) FrameLoop::Run(1 / 60.0);
  if (!Tweens::IsTweening(*screen->Child(49)->Child(0))) state.SkipWithError("nothing moved");
  Stage::Clear();
}

void FrameWithoutChange(benchmark::State& state) {
  auto screen = ShowFiveHundredObjects();
  int drawings = 0;
  FrameLoop::SetDrawCallback([&] { drawings++; });
  FrameLoop::Run(1 / 60.0);
  drawings = 0;
  for (auto _ : state) FrameLoop::Run(1 / 60.0);
  if (drawings) state.SkipWithError("something was drawn");
  FrameLoop::SetDrawCallback(nullptr);
  Stage::Clear();
}

void LoadThreeHundredObjects(benchmark::State& state) {
  UseLayout(LayoutWithRows(60));
  for (auto _ : state) {
    Layouts::ClearCache();
    auto screen = Instantiate({"Screen"}, &Stage::Scene());
    RunLayouts();
    state.PauseTiming();
    Stage::Clear();
    state.ResumeTiming();
  }
}

void CopyThreeHundredObjects(benchmark::State& state) {
  UseLayout(LayoutWithRows(60));
  Instantiate({"Screen"}, &Stage::Scene());
  for (auto _ : state) {
    Instantiate({"Screen"}, &Stage::Scene());
    state.PauseTiming();
    Stage::Clear();
    state.ResumeTiming();
  }
}

void CopyHundredObjectsHundredTimes(benchmark::State& state) {
  UseLayout(LayoutWithRows(20));
  Instantiate({"Screen"}, &Stage::Scene());
  for (auto _ : state) {
    for (int i = 0; i < 100; i++) Instantiate({"Screen"}, &Stage::Scene());
    state.PauseTiming();
    Stage::Clear();
    state.ResumeTiming();
  }
}

// Draws everything, as if everything had moved.
void DrawScreen(benchmark::State& state, const char* scene) {
  BenchedApp app(StartApp({.dataFolder = Trials::MakeTemporaryDataFolder(),
                           .layoutFolder = "src",
                           .firstScene = scene,
                           .moreScenes = {{"Gallery", "gallery/Gallery"}},
                           .window = Window::Kind::Offscreen}));
  app.Wait(4);
  for (auto _ : state) {
    app.Get().GetSceneRenderer().RenderFrame(true);
    app.Get().GetWindow().Present();
    app.Get().GetWindow().WaitForDriver();
  }
}

BENCHMARK(FrameWithFiftyTweens);
BENCHMARK(FrameWithoutChange);
BENCHMARK(LoadThreeHundredObjects);
BENCHMARK(CopyThreeHundredObjects);
BENCHMARK(CopyHundredObjectsHundredTimes);
BENCHMARK_CAPTURE(DrawScreen, Gallery, "Gallery")->Iterations(100);
BENCHMARK_CAPTURE(DrawScreen, Login, "Login")->Iterations(100);

}  // namespace
