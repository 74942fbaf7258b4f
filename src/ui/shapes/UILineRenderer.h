// A thick line through points, with pointed joints and square ends. Its picture repeats along it.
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
  Vec2 UVScale = {1, 1};  // of the picture; only y counts, along the line

  virtual bool ShouldRebuild() const;  // the anchors have moved
  virtual void GenerateLine(Mesh& mesh);
  virtual void GenerateLineMesh(Mesh& mesh, const std::vector<Vec2>& points);
  virtual void Refresh() { Validate(); }
  virtual void Validate() {}
  // The same band with shared corners.
  void AltGenerateLine(Mesh& mesh);

  // In degrees, counter-clockwise as seen from the side to which the normal points: 1 is ours.
  static float SignedAngle(Vec2 lhs, Vec2 rhs, float planeNormal = 1);
  static float GetLength(const std::vector<Vec2>& path);
  float GetTotalLength() const { return GetLength(Positions); }

  void PopulateMesh(Mesh& mesh) override;
  std::optional<RoundBox> FilledBox() const override { return {}; }

  FIELDS(Thickness, Positions, UseAnchors, PositionAnchors, UVScale)

 protected:
  void FollowAnchors();

 private:
  struct Edge {
    Vec2 left, right;
  };
  std::vector<Edge> EdgesAlong(const std::vector<Vec2>& points) const;
  bool HasLine();  // with the anchors' places of now
};
