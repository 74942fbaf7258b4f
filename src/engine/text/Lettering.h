// What a style does to all letters of a text, beside their font:
//
//   <text letters="underlined upper"/>
//
// Words: underlined, struck, highlighted; lower, upper or smallCapitals; raised or lowered.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct Lettering {
  enum class Case { AsWritten, Lower, Upper, SmallCapitals };
  enum class Level { Line, Raised, Lowered };

  bool underlined = false, struck = false, highlighted = false;
  Case letterCase = Case::AsWritten;
  Level level = Level::Line;

  bool operator==(const Lettering&) const = default;

  // Raised and lowered letters are smaller: a part of the text size.
  constexpr float Size() const { return level == Level::Line ? 1 : 0.62f; }
  // How high they stand above the line: a part of the height of capitals.
  constexpr float Height() const { return level == Level::Raised ? 0.62f : level == Level::Lowered ? -0.25f : 0; }
};
void ReadFieldValue(std::string_view text, Lettering& value);

// In place, and letter by letter: "ß" has no capital. Gives the size of each as a part of the text size, or nothing
// when no letter is a small capital.
std::vector<float> ApplyCase(std::u32string& letters, Lettering::Case letterCase);
