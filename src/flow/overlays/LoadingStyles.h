// How the loading overlay looks, by the name of the scene that loads.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/values/Color.h"

struct LoadingStyle {
  Color panel;
  bool lightText = true;
  std::string picture = {};                // empty: the star
  std::vector<std::string> messages = {};  // empty: those of the caller, or the default ones
  std::vector<std::string> defaultMessages = {};
  bool slides = false;  // the panel comes in from the side

  static LoadingStyle Of(const std::optional<std::string>& name, bool isModal);
  // Whether the message waits until the panel has come in.
  static bool BeginsWithPause(const std::optional<std::string>& name);
};
