// The keyboard that phones and tablets show by themselves. Desktops have none, so it never opens.
#pragma once

#include <optional>

class TouchScreenKeyboard {
 public:
  enum class Layout { Default, EmailAddress, NumberPad };
  struct Options {
    Layout layout = Layout::Default;
    bool singleLine = false, secure = false;
  };

  static constexpr bool isSupported = false;
  static std::optional<TouchScreenKeyboard> Open(const Options&) { return {}; }
  bool IsDone() const { return false; }

  // A laptop that runs phone apps: it has real keys, and no field opens the keyboard there.
  static constexpr bool isOnChromebook = false;
};
