// Defines how the loading overlay looks for each scene.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/values/Color.h"

struct LoadingStyle {
  Color panel;
  bool lightText = true;
  std::string picture = {};                // a star if empty
  std::vector<std::string> messages = {};  // if empty, uses the caller's messages or the default ones
  std::vector<std::string> defaultMessages = {};

  // For "Questions" and "MainMenu", the messages also depend on the scene parameters.
  static LoadingStyle Of(const std::optional<std::string>& name, bool isModal);
  // Returns true for games and reward worlds. Their panel slides in from the side, and the first message waits for it.
  static bool SlidesIn(const std::optional<std::string>& name);
};
