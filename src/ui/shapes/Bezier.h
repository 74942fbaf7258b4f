// Smooth curves, drawn as lines of many short pieces.
//
// UIBezierCurve runs from Positions[0] to Positions[1] and is pulled towards its two handles.
// UIBezierSpline joins such curves: start, handle, handle, joint, handle, handle, joint, …
#pragma once

#include <vector>

#include "ui/shapes/UILineRenderer.h"

// t runs from 0 to 1 along the curve.
namespace Bezier {

Vec2 GetPoint(Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, float t);
Vec2 GetFirstDerivative(Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, float t);
Vec2 GetPoint(Vec2 p0, Vec2 p1, Vec2 p2, float t);
Vec2 GetFirstDerivative(Vec2 p0, Vec2 p1, Vec2 p2, float t);  // t may be outside 0 to 1

}  // namespace Bezier

class UIBezierCurve : public UILineRenderer {
 public:
  std::vector<Vec2> TangentHandles = {{}, {}};  // for the start and the end
  int SmoothingSteps = 0;                       // number of pieces; 0 draws nothing

  Vec2 GetPointLocal(float t) const;
  Vec2 GetPoint(float t) const;    // in world units
  Vec2 GetTangent(float t) const;  // in world units; longer where the curve moves faster

  void PopulateMesh(Mesh& mesh) override;

  FIELDS(TangentHandles, SmoothingSteps)
};

// How the two handles of a joint are linked: not at all, in line, or in line and equally long.
enum class BezierControlPointMode { Free, Aligned, Mirrored };

class UIBezierSpline : public UILineRenderer {
 public:
  int SmoothingSteps = 30;  // number of pieces per curve

  int CurveCount() const { return (int(Positions.size()) - 1) / 3; }
  Vec2 GetControlPoint(int index) const { return Positions.at(index); }
  void SetControlPoint(int index, Vec2 point);  // moving a joint also moves its handles
  BezierControlPointMode GetControlPointMode(int index) const;
  void SetControlPointMode(int index, BezierControlPointMode mode);
  void AddCurve();

  Vec2 GetPointLocal(float t) const;
  Vec2 GetPoint(float t) const;  // in world units
  Vec2 GetTangent(float t) const;

  void Validate() override;  // removes the points of an incomplete curve
  void PopulateMesh(Mesh& mesh) override;

  FIELDS(SmoothingSteps)

 private:
  struct Piece {
    int start;  // index in Positions
    float t;
  };
  std::vector<BezierControlPointMode> ControlPointModes = std::vector<BezierControlPointMode>(4);  // by joint

  Piece PieceAt(float t) const;
  void EnforceMode(int index);
};
