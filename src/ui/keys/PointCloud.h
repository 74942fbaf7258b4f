// Recognises a drawn sign by samples, whatever the order and direction of its strokes. A drawing becomes a cloud of 32
// points, and the sample whose cloud lies nearest wins. That is the published method $P, but several points may have
// the same nearest one, as in its successor $P+, and it counts which way the line runs there.
//
//   GestureMatch match = FindNearest(Gesture(points), samples);   // {"7", 0.94}
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/values/Geometry.h"

struct GesturePoint {
  Vec2 place;  // y downwards
  int strokeId = 0;
};

float LengthOfStrokes(const std::vector<GesturePoint>& points);

struct Gesture {
  std::string name;         // "7"; empty for a drawing
  std::vector<Vec2> cloud;  // around (0, 0), upright, 1 large. Empty when the strokes have no length
  std::vector<Vec2> ways;   // which way the line runs at each point, 1 long

  explicit Gesture(const std::vector<GesturePoint>& points, std::string name = "");
  static std::optional<Gesture> Read(const std::string& xml);  // none: it is no gesture
};

struct GestureMatch {
  std::string name;
  float score = 0;  // up to 1: less where another sign is nearly as near
};
GestureMatch FindNearest(const Gesture& drawing, const std::vector<Gesture>& samples);
