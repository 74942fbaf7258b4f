// The two elements that are drawn as a line: an arrow, straight or bowed, and a curly bracket.
#pragma once

#include "engine/drawing/graphics/Line.h"

class ACUILine : public Component {
 public:
  Ref<Line> line;
  Ref<SceneObject> startArrow, endArrow, touchArea;
  Vec2 end;  // it begins at the element's place
  float thickness = 1;

  // Bows upwards by `curveHeight`; `offset` moves its two bend points apart, 50 to the quarters.
  void UpdateLine(float curveHeight, float offset);

  FIELDS(line, startArrow, endArrow, touchArea)
};

// Spans its rectangle, with the tip in the middle of the upper edge.
class ACUIBracket : public Component {
 public:
  void Refresh();
};
