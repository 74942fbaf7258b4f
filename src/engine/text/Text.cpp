#include "engine/text/Text.h"

#include "engine/objects/Layouts.h"

COMPONENT(Text)
ELEMENT(text, "Text")

TextStyle Text::Style() const {
  TextStyle style = TextGraphic::Style();
  style.marks = marks;
  style.cutOff = cutOff;
  return style;
}
