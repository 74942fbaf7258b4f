// A piece of a formula, such as a word, a fraction or a root. Positions are relative to its own baseline.
#pragma once

#include <span>

#include "engine/text/TextLayout.h"
#include "engine/text/formulas/FormulaParser.h"

struct FormulaBox {
  float width = 0;
  float top = 0, bottom = 0;  // of the ink, relative to the baseline
  std::vector<TextGlyph> glyphs;
  std::vector<TextStroke> strokes;
  std::vector<Rect> gaps;

  void Add(const FormulaBox& box, Vec2 offset);  // doesn't change the width
  void Move(Vec2 offset);
  void Append(const FormulaBox& box) {
    Add(box, {width, 0});
    width += box.width;
  }
};

FormulaBox MakeFormulaBox(std::span<const FormulaPart> formula, const Font& font, float size);
