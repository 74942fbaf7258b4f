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
  const Vec2 derivative =
      Bezier::GetFirstDerivative(Positions.at(0), TangentHandles.at(0), TangentHandles.at(1), Positions.at(1), t);
  return LocalDirectionToWorld(*object, derivative);
}

void UIBezierCurve::PopulateMesh(Mesh& mesh) {
  mesh.Clear();
  UpdatePositionsFromAnchors();
  if (SmoothingSteps < 1 || Positions.size() < 2) return;
  std::vector<Vec2> curvePoints;
  for (int i = 0; i <= SmoothingSteps; ++i) curvePoints.push_back(GetPointLocal(float(i) / SmoothingSteps));
  GenerateLineMesh(mesh, curvePoints);
}

// --- A chain of curves

UIBezierSpline::Piece UIBezierSpline::PieceAt(float t) const {
  if (t >= 1) return {.start = int(Positions.size()) - 4, .t = 1};
  const float position = std::max(t, 0.f) * CurveCount();
  const int curve = int(position);
  return {.start = 3 * curve, .t = position - curve};
}

Vec2 UIBezierSpline::GetPointLocal(float t) const {
  const auto [i, pieceT] = PieceAt(t);
  return Bezier::GetPoint(Positions.at(i), Positions.at(i + 1), Positions.at(i + 2), Positions.at(i + 3), pieceT);
}

Vec2 UIBezierSpline::GetPoint(float t) const { return LocalPointToWorld(*object, GetPointLocal(t)); }

Vec2 UIBezierSpline::GetTangent(float t) const {
  const auto [i, pieceT] = PieceAt(t);
  const Vec2 derivative = Bezier::GetFirstDerivative(Positions.at(i), Positions.at(i + 1), Positions.at(i + 2),
                                                     Positions.at(i + 3), pieceT);
  return LocalDirectionToWorld(*object, derivative);
}

// If the spline has no points yet, adds its first curve, which is drawn the next time.
void UIBezierSpline::PopulateMesh(Mesh& mesh) {
  mesh.Clear();
  UpdatePositionsFromAnchors();
  const bool hasCurve = Positions.size() >= 4;
  if (!hasCurve) {
    Positions.push_back({});
    return AddCurve();
  }

  const int steps = SmoothingSteps * CurveCount();
  if (steps < 1) return;
  std::vector<Vec2> curvePoints;
  for (int i = 0; i <= steps; ++i) curvePoints.push_back(GetPointLocal(float(i) / steps));
  GenerateLineMesh(mesh, curvePoints);
}

void UIBezierSpline::AddCurve() {
  const float step = object->Width() / 2;
  for (int i = 0; i < 3; ++i) Positions.push_back(Positions.back() + Vec2(step, step));
  ControlPointModes.push_back(ControlPointModes.back());
  const int jointBefore = int(Positions.size()) - 4;
  EnforceMode(jointBefore);
}

void UIBezierSpline::Validate() {
  const int extraPoints = (int(Positions.size()) - 4) % 3;  // the first curve has 4 points, and each further one adds 3
  if (extraPoints > 0) Positions.resize(Positions.size() - extraPoints);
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
  const bool isJoint = index % 3 == 0;
  if (isJoint) {  // its handles move along
    const Vec2 offset = point - Positions.at(index);
    if (index > 0) Positions[index - 1] += offset;
    if (index + 1 < int(Positions.size())) Positions[index + 1] += offset;
  }
  Positions.at(index) = point;
  EnforceMode(index);
}

namespace {
// The positions of a joint and its two handles, one of which has been moved.
struct JointWithHandles {
  int moved, joint, other;
};
}  // namespace

static JointWithHandles HandlesAround(int movedPoint) {
  const int joint = 3 * int(JointOf(movedPoint));
  const bool hasMovedFirst = movedPoint <= joint;
  if (hasMovedFirst) return {.moved = joint - 1, .joint = joint, .other = joint + 1};
  return {.moved = joint + 1, .joint = joint, .other = joint - 1};
}

// The handle that was moved stays, and the joint's other handle follows, unless the joint's handles are free.
void UIBezierSpline::EnforceMode(int index) {
  const size_t jointNumber = JointOf(index);
  const BezierControlPointMode mode = GetControlPointMode(index);
  const bool isFirstJoint = jointNumber == 0;
  const bool hasLastMode = jointNumber + 1 >= ControlPointModes.size();
  if (isFirstJoint || hasLastMode || mode == BezierControlPointMode::Free) return;

  // There may be more modes than joints, so this can still be the last joint, which has no second handle.
  const auto [moved, joint, other] = HandlesAround(index);
  const bool hasBothHandles = std::max(moved, other) < int(Positions.size());
  if (!hasBothHandles) return;

  Vec2 offset = Positions[joint] - Positions[moved];
  if (mode == BezierControlPointMode::Aligned) {
    const float oldLength = Distance(Positions[joint], Positions[other]);
    offset = offset.Normalised() * oldLength;
  }
  Positions[other] = Positions[joint] + offset;
}
