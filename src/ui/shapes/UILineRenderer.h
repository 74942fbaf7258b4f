// A thick line through points, with mitred joints and square ends. Its picture repeats along the line.
//
//   line->Positions = {from, to};   // in local units
//   line->MarkDirty();
//
// It can also follow other objects, such as the nodes of a path: UseAnchors="yes" PositionAnchors="nodes/*".
#pragma once

#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/drawing/graphics/Line.h"

class UILineRenderer : public Image {
 public:
  float Thickness = 1;
  std::vector<Vec2> Positions;
  bool UseAnchors = false;
  std::vector<Ref<SceneObject>> PositionAnchors;
  Vec2 UVScale = {1, 1};  // scale of the picture; only y is used, along the line

  virtual bool ShouldRebuild() const;  // true if the anchors have moved
  virtual void GenerateLine(Mesh& mesh);
  virtual void GenerateLineMesh(Mesh& mesh, const std::vector<Vec2>& points);
  virtual void Refresh() { Validate(); }
  virtual void Validate() {}
  // Like GenerateLine, but neighbouring pieces share their vertices. PopulateMesh doesn't use it.
  void AltGenerateLine(Mesh& mesh);

  // Returns the angle from `lhs` to `rhs` in degrees. It's positive for a counter-clockwise turn, or for a clockwise
  // one if `planeNormal` is -1.
  static float SignedAngle(Vec2 lhs, Vec2 rhs, float planeNormal = 1);
  static float GetLength(const std::vector<Vec2>& path);
  float GetTotalLength() const { return GetLength(Positions); }

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundedRect> FilledRoundedRect() const override { return {}; }

  FIELDS(Thickness, Positions, UseAnchors, PositionAnchors, UVScale)

 protected:
  void UpdatePositionsFromAnchors();

 private:
  struct Edge {
    Vec2 left, right;
  };
  std::vector<Edge> EdgesAlong(const std::vector<Vec2>& points) const;
  bool HasLine();  // also updates Positions from the anchors
};
