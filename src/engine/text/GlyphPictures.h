// Draws single glyphs into small pictures, at their real size in pixels.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/text/Fonts.h"
#include "engine/values/Color.h"

struct GlyphLook {
  const Font* font;
  uint32_t glyph;
  float size;                  // in pixels
  int quarterPixelsRight = 0;  // how far it is shifted
  float outline = 0;  // in pixels; thickens the glyph on every side. An emoji has no outline, so its picture is empty
};

struct GlyphPicture {
  int left = 0, top = 0;  // of the picture, relative to the pen, y up
  int width = 0, height = 0;
  bool colored = false;         // an emoji, which mustn't be tinted
  std::vector<Color32> pixels;  // premultiplied, top row first
};

GlyphPicture DrawGlyph(const GlyphLook& look);
