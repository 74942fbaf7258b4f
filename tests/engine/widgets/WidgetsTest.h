// Runs a screen of widgets: builds it from layouts in the tests, taps objects, and runs frames.
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/FrameLoop.h"

struct WidgetFixture : testing::Test {
  std::map<std::string, std::string> layouts;

  void SetUp() override {
    Layouts::SetSource([this](const std::string& name) -> std::optional<std::string> {
      auto text = layouts.find(name);
      return text == layouts.end() ? std::nullopt : std::optional(text->second);
    });
    Layouts::ClearCache();
  }
  void TearDown() override {
    Stage::Clear();
    Input::Reset();
  }
  Ref<SceneObject> Show(const std::string& layout) {
    layouts["Screen"] = layout;
    Layouts::ClearCache();
    auto screen = Instantiate({"Screen"}, &Stage::Scene());
    Wait(0);
    return screen;
  }
  static void Wait(double seconds) {
    FrameLoop::Run(0);
    for (double time = 0; time < seconds; time += 1 / 60.0) FrameLoop::Run(1 / 60.0);
  }
  // Taps this far from the object's centre.
  static void Tap(const SceneObject& object, Vec2 offset = {}) {
    const Vec2 position = object.LocalToCanvas().Point(object.LocalRect().Centre() + offset);
    Input::ReportPointerPressed(0, position);
    Wait(0);
    Input::ReportPointerReleased(0, position);
    Wait(0);
  }
};
