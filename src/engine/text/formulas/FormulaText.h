// Text that contains fractions, powers, roots and gaps. See FormulaParser.h for how to write them.
//
//   <formula name="question" size="1200 200" font="body 72" shrinkTo="44" wrap="yes"/>
#pragma once

#include "engine/text/TextGraphic.h"
#include "engine/text/formulas/FormulaLayout.h"

class FormulaText : public TextGraphic {
 public:
  // Returns the areas of the gaps, in the object's local units and in text order.
  const std::vector<Rect>& Gaps() { return Layout().Gaps(); }

  float EffectiveFontSize() override { return Layout().Size(); }
  Vec2 PreferredSize() override { return Layout().PreferredSize(); }
  Rect TextBounds() override { return Layout().Bounds(); }

 protected:
  PlacedText Placed() override { return {Layout().Glyphs(), Layout().Strokes()}; }

 private:
  const FormulaLayout& Layout() { return Fresh(layout); }

  FormulaLayout layout;
};
