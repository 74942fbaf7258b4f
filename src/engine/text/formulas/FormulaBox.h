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

  void Move(Vec2 offset);
  void Add(FormulaBox box, Vec2 offset);  // doesn't change the width
  void Append(FormulaBox box);            // on the right
};

FormulaBox MakeFormulaBox(std::span<const FormulaPart> formula, const Font& font, float size);
