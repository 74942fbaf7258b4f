// Draws single glyphs into small pictures, at their real size in pixels.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/text/Fonts.h"
#include "engine/values/Color.h"

struct GlyphLook {
  const Font* font;
  uint32_t glyph;
  float size;         // in pixels
  int quarter = 0;    // how many quarter pixels it is moved to the right
  float outline = 0;  // in pixels: thicker by so much on every side; emoji have none
};

struct GlyphPicture {
  int left = 0, top = 0;  // of the picture, from the pen; y up
  int width = 0, height = 0;
  bool colored = false;         // an emoji: not to be tinted
  std::vector<Color32> pixels;  // premultiplied, top row first
};

GlyphPicture DrawGlyph(const GlyphLook& look);
