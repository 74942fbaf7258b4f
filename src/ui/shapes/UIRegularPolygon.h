// A regular polygon, filled or as an outline. Its corners are on a circle as wide as its rectangle. The image's `fill`
// shows only a slice of it, counter-clockwise from the right.
#pragma once

#include "engine/drawing/graphics/Image.h"

class UIRegularPolygon : public Image {
 public:
  int Corners = 3;
  float OffsetAngle = 0;  // rotation, from 0 to 360 degrees
  bool Puncture = false;
  float Thickness = 0.5f;  // of the outline, as a fraction of the radius

  void DrawPoly(Mesh& mesh);
  void DrawPuncturedPoly(Mesh& mesh);
  void SetCornerCount(int n);  // at least 3
  void Refresh() {}

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundedRect> FilledRoundedRect() const override { return {}; }
  std::vector<Vec2> ConvexOutline() const override;

  FIELDS(Corners, OffsetAngle, Puncture, Thickness)

 private:
  float RadiusAt(float angle) const;  // distance from the centre to the edge
};
using UIPolygon = UIRegularPolygon;
