// Running text with fractions, powers, roots and gaps in it: see FormulaReader.h for how it is written.
//
//   <formula name="question" size="1200 200" font="body 72" shrinkTo="44" wrap="yes"/>
#pragma once

#include "engine/text/TextGraphic.h"
#include "engine/text/formulas/FormulaLayout.h"

class FormulaText : public TextGraphic {
 public:
  // Where the gaps are, in the object's local units and the order of the text.
  const std::vector<Rect>& Gaps() { return Layout().Gaps(); }

  float ChosenSize() override { return Layout().Size(); }
  Vec2 PreferredSize() override { return Layout().PreferredSize(); }
  Rect TextBounds() override { return Layout().Bounds(); }

 protected:
  PlacedText Placed() override { return {Layout().Glyphs(), Layout().Strokes()}; }

 private:
  const FormulaLayout& Layout() { return Fresh(layout); }

  FormulaLayout layout;
};
