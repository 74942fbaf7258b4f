// How a field asks for the keyboard that phones and tablets bring up by themselves. They do so at the tap, so there is
// nothing left to open.
#pragma once

#include <optional>

#include "engine/input/DeviceKeyboard.h"

class TouchScreenKeyboard {
 public:
  using Layout = DeviceKeyboard::Layout;
  struct Options {
    Layout layout = Layout::Default;
    bool singleLine = false, secure = false;
  };

  static bool IsSupported() { return DeviceKeyboard::IsThere(); }
  static std::optional<TouchScreenKeyboard> Open(const Options&) { return {}; }
  bool IsDone() const { return false; }

  // A laptop that runs phone apps: it has real keys, and no field opens the keyboard there.
  static constexpr bool isOnChromebook = false;
};
