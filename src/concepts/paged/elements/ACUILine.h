// The two elements that are drawn as a line: a straight or curved arrow, and a curly bracket.
#pragma once

#include "engine/drawing/graphics/Line.h"

class ACUILine : public Component {
 public:
  Ref<Line> line;
  Ref<SceneObject> startArrow, endArrow, touchArea;
  Vec2 end;  // relative to the start, which is the element's position
  float thickness = 1;

  // Curves the line towards two bend points, which are `curveHeight` above it. `curveIncline` is the distance between
  // them: 0 puts both in the middle, and 50 at a quarter and three quarters of the line.
  void UpdateLine(float curveHeight, float curveIncline);

  FIELDS(line, startArrow, endArrow, touchArea)

 private:
  void PlaceArrow(SceneObject& arrow, Vec2 tip, Vec2 previousPoint) const;
  void PlaceTouchArea(Vec2 middle);
};

// Fills its rectangle, with the tip in the middle of the top edge.
class ACUIBracket : public Component {
 public:
  void Refresh();
};
