// Recognises a drawn symbol by comparing it with samples, whatever the order and direction of its strokes. A drawing
// becomes a cloud of 32 points, and the sample with the nearest cloud wins. This is based on the published $P
// algorithm, but several points may match the same one, as in its successor $P+, and the angle of the line counts, too.
//
//   GestureMatch match = FindNearest(Gesture(points), samples);   // {"7", 0.94}
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/values/Geometry.h"

struct GesturePoint {
  Vec2 position;  // y downwards
  int strokeId = 0;
};

float LengthOfStrokes(const std::vector<GesturePoint>& points);

struct Gesture {
  std::string name;              // "7"; empty for a drawing
  std::vector<Vec2> cloud;       // centred on (0, 0), upright, of size 1; empty if the strokes have no length
  std::vector<Vec2> directions;  // the line's direction at each point, as unit vectors

  explicit Gesture(const std::vector<GesturePoint>& points, std::string name = "");
  static std::optional<Gesture> Read(const std::string& xml);  // nullopt if it isn't a gesture
};

struct GestureMatch {
  std::string name;
  float score = 0;  // up to 1; lower if another symbol is nearly as close, or if none is close
};
GestureMatch FindNearest(const Gesture& drawing, const std::vector<Gesture>& samples);
