// Draws what a layout has placed. Text at rest is sharp: baselines stand on whole pixels and letters on
// quarters. While it moves or scales it keeps its glyphs and glides.
#pragma once

#include <span>

#include "engine/drawing/Painter.h"
#include "engine/text/TextLayout.h"

struct TextPaint {
  Color color;
  Color shadow = {0, 0, 0, 0};  // a hard copy below the text
  Vec2 shadowOffset;
  Color outline = {0, 0, 0, 0};
  float outlineWidth = 0;
};

class TextDrawing {
 public:
  void Draw(Painter& painter, std::span<const TextGlyph> glyphs, std::span<const TextStroke> strokes,
            const TextPaint& paint);
  void Draw(Painter& painter, const TextLayout& layout, const TextPaint& paint) {
    Draw(painter, layout.Glyphs(), layout.Strokes(), paint);
  }

 private:
  float ChooseScale(const Painter& painter);

  float scale = 0;  // pixels of one unit in the glyphs in use
};
