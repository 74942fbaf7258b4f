// Starts the app for one product, and sets up its parts in the order of their dependencies. The program, the screenshot
// tool and the whole-app tests all start here.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/Trial.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"

struct AppOptions {
  std::string product = "maths";  // maths, english, tables, spell
  bool development = false;
  std::string dataFolder;              // if empty, the product's own
  std::string layoutFolder;            // read layout files from here instead of the packaged ones
  std::string firstScene = "Splash";   // if empty, signs a child in but opens no scene
  std::vector<SceneEntry> moreScenes;  // extra scenes for developers' programs
  std::optional<TrialRequest> trial;   // sets the product, data folder and first scene
  int width = 1280, height = 727;
  Window::Kind window = Window::Kind::Shown;
  std::function<void()> whenSignedIn;  // for developers: called before the first scene opens, unless that's "Splash"
};

std::unique_ptr<Application> StartApp(const AppOptions& options);
