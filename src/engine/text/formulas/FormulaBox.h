// One piece of a formula, drawn from its own baseline: a word, a fraction, a root.
#pragma once

#include <span>

#include "engine/text/TextLayout.h"
#include "engine/text/formulas/FormulaReader.h"

struct FormulaBox {
  float width = 0;
  float top = 0, bottom = 0;  // of the ink, from the baseline
  std::vector<TextGlyph> glyphs;
  std::vector<TextStroke> strokes;
  std::vector<Rect> gaps;

  void Add(const FormulaBox& box, Vec2 at);  // does not change the width
  void Append(const FormulaBox& box) {
    Add(box, {width, 0});
    width += box.width;
  }
};

FormulaBox MakeFormulaBox(std::span<const FormulaPart> formula, const Font& font, float size);
