// Measures text: laying it out when a screen is loaded, and passing 2,000 letters to the driver.
#include <benchmark/benchmark.h>

#include "engine/drawing/SceneRenderer.h"
#include "engine/text/Text.h"

namespace {

void LayOutShortCaption(benchmark::State& state) {
  for (auto _ : state) TextLayout("Check answer", {.font = "title", .size = 48}, {0, 0, 400, 100});
}

void LayOutHundredShrinkingTexts(benchmark::State& state) {
  std::vector<std::string> texts;
  for (int i = 0; i < 100; i++) texts.push_back("Tap the next number after <b>" + std::to_string(i) + "</b>");
  for (auto _ : state) {
    for (auto& text : texts) TextLayout(text, {.size = 72, .shrinkTo = 20, .wrap = true}, {0, 0, 300, 100});
  }
}

void DrawTwoThousandLetters(benchmark::State& state) {
  Window window("bench", 1280, 727, Window::Kind::Offscreen);
  SceneRenderer tree(window);
  // Four columns fill the canvas, which has 1920 by 1090 units in a window of this shape.
  for (int i = 0; i < 100; i++) {
    auto object = SceneObject::Create("text", &Stage::Scene());
    object->SetPosition({float(i % 4) * 480 + 240, float(i / 4) * 40 + 20});
    object->Add<Text>()->SetText("Twenty letters a text " + std::to_string(i));
  }
  tree.TakeScreenshot();  // lays out the texts and prepares their letters, which isn't measured here
  for (auto _ : state) {
    tree.RenderFrame(/*forceSharp=*/true);
    state.PauseTiming();
    window.Present();
    window.WaitForDriver();
    state.ResumeTiming();
  }
  Stage::Clear();
}

BENCHMARK(LayOutShortCaption);
BENCHMARK(LayOutHundredShrinkingTexts);
BENCHMARK(DrawTwoThousandLetters);

}  // namespace
