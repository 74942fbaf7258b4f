// A rectangle that leans to one side, filled or as an outline.
#pragma once

#include <array>

#include "engine/drawing/graphics/Image.h"

class UIParallelogram : public Image {
 public:
  float Skew = 0;  // how far it leans to the right, as a fraction of half the width
  bool Puncture = false;
  float Thickness = 0;  // of the outline, as a fraction of half the size

  void GenerateMesh(Mesh& mesh);
  void GeneratePuncturedMesh(Mesh& mesh);
  void Refresh() {}

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundedRect> FilledRoundedRect() const override { return {}; }
  std::vector<Vec2> ConvexOutline() const override;

  FIELDS(Skew, Puncture, Thickness)

 private:
  std::array<Vec2, 4> Corners() const;       // top right, top left, bottom left, bottom right; relative to the centre
  std::array<Vec2, 4> InnerCorners() const;  // of the hole, in the same order
  void AddCorner(Mesh& mesh, Vec2 point) const;
};
