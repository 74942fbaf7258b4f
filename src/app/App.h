// Sets everything up for one product, in the order in which things need each other. The program, the
// screenshot tool and whole-app tests all begin here.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "app/Trial.h"
#include "engine/scenes/Application.h"

struct AppOptions {
  std::string product = "maths";  // maths, english, tables, spell
  bool development = false;
  std::string dataFolder;    // empty: the product's own
  std::string layoutFolder;  // read layout files from here instead of the packaged ones
  std::string firstScene = "Splash";
  std::optional<TrialRequest> trial;  // decides product, data folder and first scene
  int width = 1280, height = 727;
  Window::Kind window = Window::Kind::Shown;
  std::function<void()> whenSignedIn;  // for developers: before a first scene other than "Splash"
};

std::unique_ptr<Application> StartApp(const AppOptions& options);
