// Turns a word into placed glyphs. The result does not depend on the text size, and words that were
// shaped before come from memory.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/text/Fonts.h"

// All measures are parts of the text size.
struct ShapedGlyph {
  const Font* font;  // the word's own, or a fall-back
  uint32_t glyph;
  uint32_t character;  // place in the word
  float x, y;          // from that character's left end and the baseline
};

struct ShapedCharacter {
  float width = 0;
  bool joined = false;  // part of the character before it, as an accent or half of an emoji is
};

struct ShapedWord {
  std::vector<ShapedGlyph> glyphs;
  std::vector<ShapedCharacter> characters;
};

// Valid until the next call.
const ShapedWord& ShapeWord(const Font& font, std::u32string_view word);

// Spaces and characters without width need no shaping: how many spaces wide they are, below 0 for all
// others. U+012B stands for a space at which no line is broken.
inline float WidthInSpaces(char32_t c) {
  if (c == ' ' || c == 0x12B || c == 0xA0) return 1;
  if (c == '\t') return 4;
  return c < ' ' || c == 0x200B || c == 0x2028 || c == 0x2029 ? 0 : -1;
}
