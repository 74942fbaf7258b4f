// A rectangle with round corners, filled or as a ring: the most used shape of the app. Layout files
// write <shape radius="48" ring="6"/> in canvas units; code may set the fields below.
#pragma once

#include <array>

#include "engine/drawing/graphics/Image.h"

class UIRoundedRect : public Image {
 public:
  float CornerRadius = 0;
  std::array<float, 4> CornerRadii = {};  // top right, top left, bottom left, bottom right
  int CornerResolution = 0;               // segments of a corner
  bool Puncture = false;                  // only a ring
  bool UseSeparateCornerRadii = false;
  float Thickness = 0;            // of the ring, as it was drawn last
  float ThicknessMultiplier = 0;  // as a part of the largest possible radius

  // In canvas units; the corners then always have as many segments as they need.
  void SetRadius(float value);
  void SetRing(float thickness);

  float GetMinCornerRadius() const;  // the largest one that fits
  std::vector<Vec2> GenerateCornerVerts(Vec2 center, float radius, float startAngle, int resolution) const;
  void SetCornerRadii(std::array<float, 4> cornerRadii) { CornerRadii = cornerRadii; }
  void GenerateMesh(Mesh& mesh);
  void GeneratePuncturedMesh(Mesh& mesh);

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundBox> FilledBox() const override;
  std::vector<Vec2> ConvexOutline() const override;

  FIELDS(radius, ring, radii, CornerRadius, CornerResolution, Puncture, UseSeparateCornerRadii, ThicknessMultiplier)

 private:
  float radius = -1, ring = 0;
  std::vector<float> radii;  // four in a layout file, in the order of CornerRadii

  std::array<float, 4> FittedRadii() const;
  void FollowLayoutValues();
  std::vector<Vec2> Corners(float inset) const;
  void AddRim(Mesh& mesh, Vec2 point) const;
};
