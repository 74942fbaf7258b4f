// Draws what a layout has placed. Text at rest is sharp: baselines stand on whole pixels and letters on
// quarters. While it moves or scales it keeps its glyphs and glides.
#pragma once

#include <span>

#include "engine/drawing/Painter.h"
#include "engine/text/TextLayout.h"

struct PlacedText {
  std::span<const TextGlyph> glyphs;
  std::span<const TextStroke> strokes;
};

class TextDrawing {
 public:
  // Pixels of one canvas unit. What pops up starts tiny and takes glyphs of this size while it grows,
  // not a new set in each frame.
  float usualScale = 0;

  void Draw(Painter& painter, const PlacedText& text, const Color& color);
  // Thicker letters in one colour, to be drawn below the text.
  void DrawOutline(Painter& painter, const PlacedText& text, const Color& textColor, const Color& outline, float width);

 private:
  float ChooseScale(const Painter& painter);

  float scale = 0;  // pixels of one unit in the glyphs in use
};
