// Places running text with fractions, powers, roots and gaps in it. See FormulaReader.h for the marks.
#pragma once

#include "engine/text/TextLayout.h"

class FormulaLayout {
 public:
  FormulaLayout() = default;
  // Of the style, marks, cutting off and underlining are left out.
  FormulaLayout(std::string_view text, const TextStyle& style, const Rect& area);

  const std::vector<Rect>& Gaps() const { return gaps; }  // in the order of the text
  const std::vector<TextGlyph>& Glyphs() const { return glyphs; }
  const std::vector<TextStroke>& Strokes() const { return strokes; }

  int LineCount() const { return lineCount; }
  float Size() const { return size; }
  Vec2 PreferredSize() const { return preferred; }  // width without wrapping, height at the present width
  Rect Bounds() const { return bounds; }

 private:
  friend class FormulaSetter;

  std::vector<Rect> gaps;
  std::vector<TextGlyph> glyphs;
  std::vector<TextStroke> strokes;
  int lineCount = 0;
  float size = 0;
  Vec2 preferred;
  Rect bounds;
};
