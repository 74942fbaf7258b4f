// Reads the marks in text: <b> <i> <u> <s> <color=#RRGGBB> <color=#RRGGBBAA> <size=30> and their closing forms.
// <u color=#RRGGBB> colours only the line. Anything else stays text, such as "3 < 5".
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Color.h"

struct MarkedStyle {
  bool bold = false, italic = false, underlined = false, struck = false;
  std::optional<Color> color;
  std::optional<float> size;
  std::optional<Color> underlineColor;
  bool operator==(const MarkedStyle&) const = default;
};

struct MarkedText {
  std::u32string characters;        // without the marks
  std::vector<uint16_t> styleOf;    // for each character, the index of its style in `styles`
  std::vector<MarkedStyle> styles;  // the first is the plain one
};

// Changes text that people have typed, such as names, so that nothing in it is read as a mark. It looks the same.
std::string EscapeMarks(std::string_view text);

MarkedText ParseMarks(std::string_view text, bool parseMarks);
