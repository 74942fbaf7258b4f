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
  bool slides = false;  // the panel slides in from the side

  static LoadingStyle Of(const std::optional<std::string>& name, bool isModal);
  // Returns true if the message waits until the panel has slid in.
  static bool DelaysFirstMessage(const std::optional<std::string>& name);
};
