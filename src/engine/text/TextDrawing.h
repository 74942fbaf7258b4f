// Draws text after it has been laid out. Text at rest is sharp, because baselines snap to whole pixels, and letters to
// quarter pixels. Text that moves or changes size reuses its glyphs, and moves smoothly.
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
  // The text's usual scale, in pixels per canvas unit. Text that pops up starts tiny. While it grows, it uses glyphs of
  // its usual size, rather than new ones in each frame.
  float usualScale = 0;

  void Draw(Painter& painter, const PlacedText& text, const Color& color);
  // Draws thicker letters in one colour. Call this before `Draw`.
  void DrawOutline(Painter& painter, const PlacedText& text, const Color& textColor, const Color& outlineColor,
                   float width);

 private:
  void ChooseScale(const Painter& painter);

  float scale = 0;  // pixels per local unit of the glyphs in use
};
