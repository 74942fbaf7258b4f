// A typed text on the screen. While it is empty it holds a zero-width space, which keeps its line as high as
// before.
#pragma once

#include "engine/values/Chars.h"

namespace TypedText {

inline constexpr char placeholder[] = "\u200B";

inline std::string WithoutPlaceholder(const std::string& text) { return Chars::ReplaceAll(text, placeholder, ""); }
inline std::string WithoutLast(const std::string& text) {
  int length = Chars::Length(text);
  return length == 1 ? placeholder : Chars::Part(text, 0, length - 1);
}

}  // namespace TypedText
