// Helpers for typed text on the screen. Empty text contains a zero-width space, so that its line keeps its height.
#pragma once

#include "engine/values/Chars.h"

namespace TypedText {

inline constexpr char placeholder[] = "\u200B";

inline std::string WithoutPlaceholder(const std::string& text) { return Chars::ReplaceAll(text, placeholder, ""); }
inline std::string WithoutLastCharacter(const std::string& text) {
  int length = Chars::Length(text);
  return length == 1 ? placeholder : Chars::Part(text, 0, length - 1);
}

}  // namespace TypedText
