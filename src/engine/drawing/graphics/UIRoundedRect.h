// A rectangle with round corners, filled or as a ring: the most used shape of the app.
//
//   <shape radius="48" ring="6"/>   <shape radii="32 0 0 32"/>   <shape radius="999" ThicknessMultiplier="0.4"/>
//
// Lengths are canvas units. Corners always have as many segments as they need.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Image.h"

class UIRoundedRect : public Image {
 public:
  // Of all four corners. One that does not fit is drawn as large as fits.
  float CornerRadius() const { return radius; }
  void SetRadius(float value);
  // One by one, and drawn as they are: top right, top left, bottom left, bottom right.
  CornerRadii Radii() const;  // as drawn
  void SetCornerRadii(const CornerRadii& values);
  float GetMinCornerRadius() const;  // the largest one that fits

  // Only a ring is drawn: so thick, or such a part of the largest radius that fits. The last call holds; 0 fills it.
  void SetRing(float thickness);
  void SetThicknessMultiplier(float part);
  float Thickness() const;  // 0: filled

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundBox> FilledBox() const override;
  std::vector<Vec2> ConvexOutline() const override;

  FIELDS(radius, radii, ring, ThicknessMultiplier)

 private:
  float radius = 0;
  std::vector<float> radii;  // four, in place of the one; or none
  float ring = 0, ThicknessMultiplier = 0;

  std::vector<Vec2> Corners(float inset) const;
  void AddRim(Mesh& mesh, Vec2 point) const;
  void GenerateMesh(Mesh& mesh) const;
  void GeneratePuncturedMesh(Mesh& mesh) const;
};
