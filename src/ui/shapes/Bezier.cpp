#include "ui/shapes/Bezier.h"

#include "engine/objects/Stage.h"

COMPONENT(UIBezierCurve)
COMPONENT(UIBezierSpline)

// --- The formulas

Vec2 Bezier::GetPoint(Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, float t) {
  t = std::clamp(t, 0.f, 1.f);
  float u = 1 - t;
  return p0 * (u * u * u) + p1 * (3 * u * u * t) + p2 * (3 * u * t * t) + p3 * (t * t * t);
}

Vec2 Bezier::GetFirstDerivative(Vec2 p0, Vec2 p1, Vec2 p2, Vec2 p3, float t) {
  t = std::clamp(t, 0.f, 1.f);
  float u = 1 - t;
  return (p1 - p0) * (3 * u * u) + (p2 - p1) * (6 * u * t) + (p3 - p2) * (3 * t * t);
}

Vec2 Bezier::GetPoint(Vec2 p0, Vec2 p1, Vec2 p2, float t) {
  t = std::clamp(t, 0.f, 1.f);
  float u = 1 - t;
  return p0 * (u * u) + p1 * (2 * u * t) + p2 * (t * t);
}

Vec2 Bezier::GetFirstDerivative(Vec2 p0, Vec2 p1, Vec2 p2, float t) {
  return (p1 - p0) * (2 * (1 - t)) + (p2 - p1) * (2 * t);
}

static Vec2 LocalPointToWorld(const SceneObject& object, Vec2 local) {
  return object.LocalToCanvas().Point(local) / Stage::CanvasUnitsPerWorldUnit();
}
static Vec2 LocalDirectionToWorld(const SceneObject& object, Vec2 local) {
  return object.LocalToCanvas().Direction(local) / Stage::CanvasUnitsPerWorldUnit();
}

// --- One curve

Vec2 UIBezierCurve::GetPointLocal(float t) const {
  return Bezier::GetPoint(Positions.at(0), TangentHandles.at(0), TangentHandles.at(1), Positions.at(1), t);
}

Vec2 UIBezierCurve::GetPoint(float t) const { return LocalPointToWorld(*object, GetPointLocal(t)); }

Vec2 UIBezierCurve::GetTangent(float t) const {
  return LocalDirectionToWorld(*object, Bezier::GetFirstDerivative(Positions.at(0), TangentHandles.at(0),
                                                                   TangentHandles.at(1), Positions.at(1), t));
}

void UIBezierCurve::PopulateMesh(Mesh& mesh) {
  mesh.Clear();
  UpdatePositionsFromAnchors();
  CurvePoints.clear();
  if (SmoothingSteps < 1 || Positions.size() < 2) return;
  for (int i = 0; i <= SmoothingSteps; ++i) CurvePoints.push_back(GetPointLocal(float(i) / SmoothingSteps));
  GenerateLineMesh(mesh, CurvePoints);
}

// --- A chain of curves

UIBezierSpline::Piece UIBezierSpline::PieceAt(float t) const {
  if (t >= 1) return {int(Positions.size()) - 4, 1};
  float place = std::max(t, 0.f) * CurveCount();
  int curve = int(place);
  return {3 * curve, place - curve};
}

Vec2 UIBezierSpline::GetPointLocal(float t) const {
  auto [i, part] = PieceAt(t);
  return Bezier::GetPoint(Positions.at(i), Positions.at(i + 1), Positions.at(i + 2), Positions.at(i + 3), part);
}

Vec2 UIBezierSpline::GetPoint(float t) const { return LocalPointToWorld(*object, GetPointLocal(t)); }

Vec2 UIBezierSpline::GetTangent(float t) const {
  auto [i, part] = PieceAt(t);
  return LocalDirectionToWorld(*object, Bezier::GetFirstDerivative(Positions.at(i), Positions.at(i + 1),
                                                                   Positions.at(i + 2), Positions.at(i + 3), part));
}

// If the spline has no points yet, adds its first curve, which is drawn the next time.
void UIBezierSpline::PopulateMesh(Mesh& mesh) {
  mesh.Clear();
  UpdatePositionsFromAnchors();
  if (Positions.size() < 4) {
    Positions.push_back({});
    return AddCurve();
  }
  int steps = SmoothingSteps * CurveCount();
  CurvePoints.clear();
  if (steps < 1) return;
  for (int i = 0; i <= steps; ++i) CurvePoints.push_back(GetPointLocal(float(i) / steps));
  GenerateLineMesh(mesh, CurvePoints);
}

void UIBezierSpline::AddCurve() {
  float step = object->Width() / 2;
  for (int i = 0; i < 3; ++i) Positions.push_back(Positions.back() + Vec2(step, step));
  ControlPointModes.push_back(ControlPointModes.back());
  EnforceMode(int(Positions.size()) - 4);
}

void UIBezierSpline::Validate() {
  int extra = (int(Positions.size()) - 4) % 3;
  if (extra > 0) Positions.resize(Positions.size() - extra);
}

// --- Joints and their handles

static size_t JointOf(int controlPointIndex) { return (controlPointIndex + 1) / 3; }

BezierControlPointMode UIBezierSpline::GetControlPointMode(int index) const {
  size_t joint = JointOf(index);
  return joint < ControlPointModes.size() ? ControlPointModes[joint] : BezierControlPointMode::Free;
}

void UIBezierSpline::SetControlPointMode(int index, BezierControlPointMode mode) {
  size_t joint = JointOf(index);
  if (joint >= ControlPointModes.size()) ControlPointModes.resize(joint + 1);
  ControlPointModes[joint] = mode;
  EnforceMode(index);
}

void UIBezierSpline::SetControlPoint(int index, Vec2 point) {
  if (index % 3 == 0) {
    Vec2 way = point - Positions.at(index);
    if (index > 0) Positions[index - 1] += way;
    if (index + 1 < int(Positions.size())) Positions[index + 1] += way;
  }
  Positions.at(index) = point;
  EnforceMode(index);
}

// The handle that was moved stays, and the other one follows.
void UIBezierSpline::EnforceMode(int index) {
  size_t joint = JointOf(index);
  BezierControlPointMode mode = GetControlPointMode(index);
  if (joint == 0 || joint + 1 >= ControlPointModes.size() || mode == BezierControlPointMode::Free) return;
  int middle = 3 * int(joint);
  int moved = index <= middle ? middle - 1 : middle + 1, following = 2 * middle - moved;
  if (std::max(moved, following) >= int(Positions.size())) return;
  Vec2 way = Positions[middle] - Positions[moved];
  if (mode == BezierControlPointMode::Aligned)
    way = way.Normalised() * Distance(Positions[middle], Positions[following]);
  Positions[following] = Positions[middle] + way;
}
