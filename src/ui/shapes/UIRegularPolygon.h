// A shape with equal sides, as wide as its rectangle, filled or as a band. `fill` of the image shows a part of it, as a
// slice counted counter-clockwise from the right.
#pragma once

#include "engine/drawing/graphics/Image.h"

class UIRegularPolygon : public Image {
 public:
  int Corners = 3;
  float OffsetAngle = 0;  // turns it, 0 to 360 degrees
  bool Puncture = false;
  float Thickness = 0.5f;  // of the band, as a part of the radius

  void DrawPoly(Mesh& mesh);
  void DrawPuncturedPoly(Mesh& mesh);
  void SetCornerCount(int n);  // at least 3
  void Refresh() {}

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundBox> FilledBox() const override { return {}; }
  std::vector<Vec2> ConvexOutline() const override;

  FIELDS(Corners, OffsetAngle, Puncture, Thickness)

 private:
  float RadiusAt(float angle) const;  // how far the edge is away there
};
using UIPolygon = UIRegularPolygon;
