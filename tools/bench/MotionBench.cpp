// Measures frames with their drawing, while things fall, particles fly, a lens is dragged or a large map is zoomed.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "Measure.h"
#include "engine/objects/Layouts.h"
#include "engine/physics/RigidBody.h"
#include "engine/scenes/Application.h"

namespace {

// Returns a different picture for each key, with a concave outline.
Picture MotionPicture(const std::string& key) {
  return Picture::FromBytes(key, R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100">
      <circle cx="50" cy="60" r="30" fill="#c84"/><circle cx="25" cy="25" r="20" fill="#a62"/>
      <circle cx="75" cy="25" r="20" fill="#a62"/><path d="M50 60L5 98H95Z" fill="#07e"/></svg>)");
}

Ref<SceneObject> ShowMotion(const std::string& children) {
  Layouts::SetSource([=](const std::string&) { return std::optional("<object>" + children + "</object>"); });
  Layouts::ClearCache();
  auto before = SetPictureLookup(MotionPicture);
  Ref<SceneObject> root = Layouts::Build("Screen");
  SetPictureLookup(before);
  Stage::SetScene(root, 1);
  return root;
}

std::string FallingThings(int count) {
  std::string things = R"(<object collider="line" colliderPoints="-900 900 -900 -500 900 -500 900 900"/>)";
  for (int i = 0; i < count; i++) {
    const int column = i % 12;
    const int row = i / 12;
    const int x = column * 140 - 800 + row * 5;
    const int y = row * 140 - 300;
    things += fmt::format(R"(<image at="{} {}" size="130 130" picture="thing" body="dynamic" gravityScale="100"
                                    bounce="0.5" continuous="yes" collider="outline"/>)",
                          x, y);
  }
  return things;
}

template <class Change>
void MeasureMotion(benchmark::State& state, const std::string& children, Change change) {
  BenchedApp app(std::make_unique<Application>(Application::Options{"bench", 1280, 727, Window::Kind::Offscreen}));
  Ref<SceneObject> root = ShowMotion(children);
  app.Wait(0.5);
  MeasureFrames(state, app, [&](int) { change(*root); });
}

const std::string threeHundredParticles =
    R"(<emitter size="1200 600" picture="spark" rate="600" life="0.5" spin="90" opacityOverLife="1 0"/>)";

void FrameWith300Particles(benchmark::State& state) {
  MeasureMotion(state, threeHundredParticles, [](auto&) {});
}

void FrameWith30FallingAndParticles(benchmark::State& state) {
  MeasureMotion(state, FallingThings(30) + threeHundredParticles, [](auto&) {});
}

void FrameWithDraggedLens(benchmark::State& state) {
  MeasureMotion(state, R"(<shape size="1920 1090" color="#E5FAFF"/>
      <grid size="1600 900" cell="300 140" columns="5">
      <repeat count="30"><shape radius="24"><text stretch="0" text="Word {i}" font="body 56"/></shape></repeat></grid>
      <lens name="lens" size="420 420" outline="8 #000000"/>)",
                [](SceneObject& root) { root.Find("lens")->SetPosition(root.Find("lens")->Position() + Vec2(3, 1)); });
}

void FrameWithFortyGreyPictures(benchmark::State& state) {
  MeasureMotion(state, R"(<grid size="1600 1000" cell="190 190" columns="8">
      <repeat count="40"><image picture="badge" greyOut="0.8"/></repeat></grid>)",
                [](SceneObject& root) { root.SetPosition(root.Position() + Vec2(1, 0)); });
}

void FrameWithZoomedMap(benchmark::State& state) {
  MeasureMotion(state, R"(<image size="1900 1900" picture="map"/>)",
                [](SceneObject& root) { root.SetScale(root.Scale() * 1.01f); });
}

// Turns the outlines of 100 pictures into colliders in a single frame, which is more than any room does.
void HundredOutlinesStand(benchmark::State& state) {
  Application app({"bench", 1280, 727, Window::Kind::NoDrawing});
  MeasureLongest(state, [&] {
    ShowMotion(FallingThings(100));
    app.RunFrame(0.02);
  });
}

BENCHMARK(FrameWith300Particles)->Iterations(120);
BENCHMARK(FrameWith30FallingAndParticles)->Iterations(120);
BENCHMARK(FrameWithDraggedLens)->Iterations(120);
BENCHMARK(FrameWithFortyGreyPictures)->Iterations(120);
BENCHMARK(FrameWithZoomedMap)->Iterations(120);
BENCHMARK(HundredOutlinesStand)->Iterations(5);

}  // namespace
