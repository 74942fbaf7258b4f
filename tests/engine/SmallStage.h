// Runs a screen of 100 × 100 units, one pixel each, from layouts that the tests contain as text.
#pragma once

#include <gtest/gtest.h>

#include <iostream>
#include <map>

#include "engine/drawing/SceneRenderer.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/scenes/FrameLoop.h"

class SmallStage : public testing::Test {
 protected:
  std::map<std::string, Picture> pictures;  // pictures that the layouts can use, by name
  int drawings = 0;                         // number of frames that were drawn

  void SetUp() override {
    Stage::SetSize({100, 100});
    FrameLoop::SetDrawCallback([this] { drawings++; });
  }
  void TearDown() override {
    if (HasFailure() && tree) SaveFailedScreen();
    tree.reset();
    window.reset();
    FrameLoop::SetDrawCallback(nullptr);
    Stage::SetScene({}, 100);
    Stage::Clear();
    Input::Reset();
    Layouts::ClearCache();
  }

  // Positions are relative to the middle of the screen.
  void Show(const std::string& children, float worldUnit = 100) {
    Layouts::SetSource([=](const std::string&) { return std::optional("<object>" + children + "</object>"); });
    Layouts::ClearCache();
    const auto lookupBefore = SetPictureLookup([this](const std::string& key) { return pictures.at(key); });
    Stage::SetScene(Layouts::Build("Screen"), worldUnit);
    SetPictureLookup(lookupBefore);
  }
  template <class T>
  static Ref<T> Get(std::string_view name) {
    return Stage::Find(name)->Get<T>();
  }
  static void Wait(double seconds) {
    for (int i = 0; i < int(seconds * 60 + 0.5); i++) FrameLoop::Run(1 / 60.0);
  }
  int DrawingsIn(double seconds) {
    drawings = 0;
    Wait(seconds);
    return drawings;
  }

  // Returns a picture from the content of an SVG file of 100 × 100, with y pointing down.
  static Picture Svg(const std::string& shapes) {
    return Picture::FromBytes(
        "svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100">)" + shapes + "</svg>");
  }
  SceneRenderer& Tree() {
    if (!window) window = std::make_unique<Window>("test", 100, 100, Window::Kind::Offscreen);
    if (!tree) tree = std::make_unique<SceneRenderer>(*window);
    return *tree;
  }
  // Nobody sees a difference of up to 3 in a colour channel.
  static testing::AssertionResult Looks(Color32 pixel, uint32_t rgb) {
    const Color32 expected = Color::Hex(rgb);
    const int difference =
        std::max({std::abs(pixel.r - expected.r), std::abs(pixel.g - expected.g), std::abs(pixel.b - expected.b)});
    if (difference <= 3) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is " << int(pixel.r) << " " << int(pixel.g) << " " << int(pixel.b);
  }

 private:
  void SaveFailedScreen() {
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    const std::string file = std::string("build/test/") + test.test_suite_name() + "." + test.name() + ".png";
    if (tree->SaveScreenshot(file)) std::cout << "The screen at the end of the test is in " << file << "\n";
  }

  std::unique_ptr<Window> window;
  std::unique_ptr<SceneRenderer> tree;
};
