// Smooth curves, drawn as lines of many short pieces.
//
// UIBezierCurve runs from Positions[0] to Positions[1] and is pulled towards its two handles.
// UIBezierSpline joins such curves: start, handle, handle, joint, handle, handle, joint, …
#pragma once

#include <array>
#include <vector>

#include "ui/shapes/UILineRenderer.h"

// t runs from 0 to 1 along the curve.
namespace Bezier {

Vec2 GetPoint(Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, float t);
Vec2 GetFirstDerivative(Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, float t);
Vec2 GetPoint(Vec2 p0, Vec2 p1, Vec2 p2, float t);
Vec2 GetFirstDerivative(Vec2 p0, Vec2 p1, Vec2 p2, float t);  // beyond the ends too

}  // namespace Bezier

class UIBezierCurve : public UILineRenderer {
 public:
  std::vector<Vec2> TangentHandles = {{}, {}};  // of the start, of the end
  int SmoothingSteps = 0;                       // pieces; without any, nothing is drawn

  Vec2 GetPointLocal(float t) const;
  Vec2 GetPoint(float t) const;    // in world units
  Vec2 GetTangent(float t) const;  // likewise, as long as the curve is fast there

  void PopulateMesh(Mesh& mesh) override;

  FIELDS(TangentHandles, SmoothingSteps)

 private:
  std::vector<Vec2> CurvePoints;
};

// How the two handles of a joint hang together: not at all, on one line, or on one line and equally long.
enum class BezierControlPointMode { Free, Aligned, Mirrored };

class UIBezierSpline : public UILineRenderer {
 public:
  int SmoothingSteps = 30;  // pieces of each curve

  int CurveCount() const { return (int(Positions.size()) - 1) / 3; }
  Vec2 GetControlPoint(int index) const { return Positions.at(index); }
  void SetControlPoint(int index, Vec2 point);  // a joint takes its handles along
  BezierControlPointMode GetControlPointMode(int index) const;
  void SetControlPointMode(int index, BezierControlPointMode mode);
  void AddCurve();

  Vec2 GetPointLocal(float t) const;
  Vec2 GetPoint(float t) const;  // in world units
  Vec2 GetTangent(float t) const;

  void Validate() override;  // leaves whole curves only
  void PopulateMesh(Mesh& mesh) override;

  FIELDS(SmoothingSteps)

 private:
  struct Piece {
    int start;  // in Positions
    float t;
  };
  std::vector<BezierControlPointMode> ControlPointModes = std::vector<BezierControlPointMode>(4);  // one for each joint
  std::vector<Vec2> CurvePoints;

  Piece PieceAt(float t) const;
  void EnforceMode(int index);
};
