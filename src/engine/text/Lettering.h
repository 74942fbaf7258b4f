// Styles for all the letters in a text element, in addition to its font:
//
//   <text letters="underlined upper"/>
//
// Possible words: underlined, struck, highlighted; lower, upper or smallCapitals; raised or lowered.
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

  // Returns the size of the letters, as a fraction of the text size. Raised and lowered letters are smaller.
  constexpr float Size() const { return level == Level::Line ? 1 : 0.62f; }
  // Returns how far the letters are above the baseline, as a fraction of the height of capitals. This is negative for
  // lowered letters.
  constexpr float Height() const {
    switch (level) {
      case Level::Raised: return 0.62f;
      case Level::Lowered: return -0.25f;
      default: return 0;
    }
  }
};
void ParseFieldValue(std::string_view text, Lettering& value);

// Changes the letters in place, one by one, so "ß" stays as it is. For small capitals, returns the size of each letter
// as a fraction of the text size. Otherwise, returns an empty list.
std::vector<float> ApplyCaseAndGetSizes(std::u32string& letters, Lettering::Case letterCase);
