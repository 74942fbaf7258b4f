// Sets everything up for one product, in the order in which things need each other. The program, the
// screenshot tool and whole-app tests all begin here.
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
  std::string dataFolder;              // empty: the product's own
  std::string layoutFolder;            // read layout files from here instead of the packaged ones
  std::string firstScene = "Splash";   // empty: a child is signed in, and no scene opens
  std::vector<SceneEntry> moreScenes;  // of a developers' program
  std::optional<TrialRequest> trial;   // decides product, data folder and first scene
  int width = 1280, height = 727;
  Window::Kind window = Window::Kind::Shown;
  std::function<void()> whenSignedIn;  // for developers: before a first scene other than "Splash"
};

std::unique_ptr<Application> StartApp(const AppOptions& options);
