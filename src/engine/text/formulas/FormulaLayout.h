// Lays out text that contains fractions, powers, roots and gaps. See FormulaParser.h for how to write them.
#pragma once

#include "engine/text/TextLayout.h"

class FormulaLayout {
 public:
  FormulaLayout() = default;
  // Ignores `marks` and `cutOff` of the style.
  FormulaLayout(std::string_view text, const TextStyle& style, const Rect& area);

  const std::vector<Rect>& Gaps() const { return gaps; }  // in text order
  const std::vector<TextGlyph>& Glyphs() const { return glyphs; }
  const std::vector<TextStroke>& Strokes() const { return strokes; }

  int LineCount() const { return lineCount; }
  float Size() const { return size; }
  Vec2 PreferredSize() const { return preferred; }  // width without wrapping, height at the current width
  Rect Bounds() const { return bounds; }

 private:
  friend class FormulaTypesetter;

  std::vector<Rect> gaps;
  std::vector<TextGlyph> glyphs;
  std::vector<TextStroke> strokes;
  int lineCount = 0;
  float size = 0;
  Vec2 preferred;
  Rect bounds;
};
