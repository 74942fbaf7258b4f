// Lets a field ask for the on-screen keyboard of a phone or tablet. These devices already open it when a field is
// tapped, so `Open` does nothing.
#pragma once

#include <optional>

#include "engine/input/DeviceKeyboard.h"

class TouchScreenKeyboard {
 public:
  using Layout = DeviceKeyboard::Layout;

  static bool IsSupported() { return DeviceKeyboard::IsAvailable(); }
  static std::optional<TouchScreenKeyboard> Open() { return {}; }
  bool IsDone() const { return false; }

  // Would be true on a laptop that runs phone apps. It has real keys, so fields wouldn't open an on-screen keyboard.
  static constexpr bool isOnChromebook = false;
};
