// Text on the screen, with <b> and other marks if wanted. Its letters can be measured and pointed at.
//
//   <text name="titleText" size="840 80" font="title 56"/>
//   <text name="message" size="992 200" font="body 44" wrap="yes" lineHeight="1.4" color="#202020"/>
#pragma once

#include "engine/text/TextGraphic.h"

class Text : public TextGraphic {
 public:
  void SetMarks(bool on) { Reset(marks, on); }

  // Boxes of all characters, the lines, the nearest character to a point: see TextLayout.h. In the
  // object's local units, for the present text and rectangle.
  const TextLayout& Layout() { return Fresh(layout); }

  float ChosenSize() override { return Layout().Size(); }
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
