// Text on the screen, with optional marks such as <b>. `Layout` gives the position of each letter.
//
//   <text name="titleText" size="840 80" font="title 56"/>
//   <text name="message" size="992 200" font="body 44" wrap="yes" lineHeight="1.4" color="#202020"/>
#pragma once

#include "engine/text/TextGraphic.h"

class Text : public TextGraphic {
 public:
  void SetMarksEnabled(bool on) { Reset(marks, on); }

  // Returns the positions of all characters and lines, for example to find the character nearest to a point: see
  // TextLayout.h. They are in the object's local units, and always up to date.
  const TextLayout& Layout() { return Fresh(layout); }

  float EffectiveFontSize() override { return Layout().Size(); }
  Vec2 PreferredSize() override { return Layout().PreferredSize(); }
  Rect TextBounds() override { return Layout().Bounds(); }

  FIELDS(marks, cutOff)

 protected:
  PlacedText Placed() override { return {Layout().Glyphs(), Layout().Strokes()}; }
  TextStyle Style() const override;

 private:
  bool marks = true, cutOff = false;
  TextLayout layout;
};
