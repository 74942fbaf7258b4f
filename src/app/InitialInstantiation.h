// Starts the app in its first scene, "Splash": creates the managers and sets up the theme, remote services and
// translations. Then AppDelegate decides which screen to open.
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "state/progress/Days.h"

class InitialInstantiation : public Component {
 public:
  void Start() override { StartUp(); }

 private:
  const int64_t openedAt = Days::Now();

  Task<void> StartUp();
  Task<void> LoadTexts();
  Task<void> EnsureManagersAreInitialised();
  void SetThemeFromCatalogue();
  void ProcessLaunchLink();
  void OpenFirstScreen();
};
