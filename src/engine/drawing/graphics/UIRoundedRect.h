// A rectangle with rounded corners, filled or as a ring. The app's most common shape.
//
//   <shape radius="48" ring="6"/>   <shape radii="32 0 0 32"/>   <shape radius="999" ThicknessMultiplier="0.4"/>
//
// Lengths are in the object's units. Corners always have as many segments as they need to look round.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Image.h"

class UIRoundedRect : public Image {
 public:
  // Get and set the radius of all four corners. If it doesn't fit, the corners are drawn with the largest radius that
  // fits.
  float CornerRadius() const { return radius; }
  void SetRadius(float value);
  // The radii are in this order: top right, top left, bottom left, bottom right. SetCornerRadii doesn't limit them.
  CornerRadii Radii() const;  // as drawn
  void SetCornerRadii(const CornerRadii& values);
  float GetMinCornerRadius() const;  // despite its name, the largest radius that fits

  // Draws a ring instead of filling the shape. Its thickness is a length, or a fraction of the largest radius
  // that fits. The last call wins, and 0 fills the shape.
  void SetRingThickness(float thickness);
  void SetRingThicknessFraction(float fraction);
  float Thickness() const;  // 0: filled

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundedRect> FilledRoundedRect() const override;
  std::vector<Vec2> ConvexOutline() const override;

  FIELDS(radius, radii, ring, ThicknessMultiplier)

 private:
  float radius = 0;
  std::vector<float> radii;  // four radii that replace `radius`, or empty
  float ring = 0, ThicknessMultiplier = 0;

  std::vector<Vec2> Corners(float inset) const;
  void AddVertexAt(Mesh& mesh, Vec2 point) const;
  void GenerateMesh(Mesh& mesh) const;
  void GeneratePuncturedMesh(Mesh& mesh) const;
};
