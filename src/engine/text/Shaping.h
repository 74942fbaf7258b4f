// Turns a word into glyphs with positions. The result doesn't depend on the text size, and is cached.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/text/Fonts.h"

// All measurements are fractions of the text size.
struct ShapedGlyph {
  const Font* font;  // the word's own, or a fallback
  uint32_t glyph;
  uint32_t character;  // index in the word
  float x, y;          // relative to the character's left edge and the baseline
};

struct ShapedCharacter {
  float width = 0;
  bool joined = false;  // belongs to the character before it, like an accent or the second half of an emoji
};

struct ShapedWord {
  std::vector<ShapedGlyph> glyphs;
  std::vector<ShapedCharacter> characters;
};

// The result is only valid until the next call.
const ShapedWord& ShapeWord(const Font& font, std::u32string_view word);

// Returns the width of a space character, measured in spaces, or 0 for a character without any width. Neither needs
// shaping. Returns nothing for all others. U+012B is used as a non-breaking space.
inline std::optional<float> BlankWidthInSpaces(char32_t c) {
  if (c == ' ' || c == 0x12B || c == 0xA0) return 1;
  if (c == '\t') return 4;
  const bool hasNoWidth = c < ' ' || c == 0x200B || c == 0x2028 || c == 0x2029;
  if (hasNoWidth) return 0;
  return {};
}
