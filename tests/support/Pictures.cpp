#include "support/Pictures.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "driver/ScreenCheck.h"
#include "driver/WindowShapes.h"
#include "engine/values/Chars.h"

Window::Kind TestWindowKind() { return std::getenv("PICTURES") ? Window::Kind::Offscreen : Window::Kind::NoDrawing; }

void CheckScreen(Application& app, const std::string& name) {
  for (const ScreenCheck::Finding& finding : ScreenCheck::Run()) {
    ADD_FAILURE() << "in the picture " << name << ": " << finding.Line();
  }

  const char* folder = std::getenv("PICTURES");
  if (!folder) return;
  std::filesystem::create_directories(folder);
  const std::string file = std::string(folder) + "/" + Chars::ReplaceAll(name, "/", "-") + ".png";
  if (!app.GetSceneRenderer().SaveScreenshot(file)) ADD_FAILURE() << "could not write a picture to " << file;
}

void CheckScreenInAllShapes(Application& app, const std::string& name) {
  auto resize = [&](int width, int height) {
    app.Resize(width, height);
    for (int frame = 0; frame < 2; ++frame) app.RunFrame(0);  // some screens adjust to the new layout one frame later
  };
  const int widthBefore = app.GetWindow().PixelWidth();
  const int heightBefore = app.GetWindow().PixelHeight();
  for (const WindowShape& shape : windowShapes) {
    resize(shape.width, shape.height);
    CheckScreen(app, name + "-" + shape.name);
  }
  resize(widthBefore, heightBefore);
}
