#include "ui/shapes/UILineRenderer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(UILineRenderer)

static Vec2 RightNormal(Vec2 direction) { return {direction.y, -direction.x}; }

// --- Points

void UILineRenderer::PopulateMesh(Mesh& mesh) {
  GenerateLine(mesh);
  if (GetPicture()) SplitAtPictureRepeats(mesh);
}

bool UILineRenderer::ShouldRebuild() const {
  if (!UseAnchors) return false;
  if (PositionAnchors.size() != Positions.size()) return true;
  auto hasNoPoint = [&](const Ref<SceneObject>& anchor) {
    return !anchor || std::ranges::count(Positions, object->CanvasToLocal(anchor->Position())) == 0;
  };
  return std::ranges::any_of(PositionAnchors, hasNoPoint);
}

void UILineRenderer::UpdatePositionsFromAnchors() {
  if (!ShouldRebuild()) return;
  Positions.clear();
  for (const Ref<SceneObject>& anchor : PositionAnchors)
    if (anchor) Positions.push_back(object->CanvasToLocal(anchor->Position()));
}

bool UILineRenderer::HasLine() {
  UpdatePositionsFromAnchors();
  return Positions.size() >= 2;
}

float UILineRenderer::SignedAngle(Vec2 lhs, Vec2 rhs, float planeNormal) {
  const float lengths = std::sqrt(Dot(lhs, lhs) * Dot(rhs, rhs));
  if (lengths < 1e-15f) return 0;  // two points in the same place have no direction
  const float angle = std::acos(std::clamp(Dot(lhs, rhs) / lengths, -1.f, 1.f)) * 180 / std::numbers::pi_v<float>;
  const bool isClockwise = planeNormal * Cross(lhs, rhs) < 0;
  return isClockwise ? -angle : angle;
}

float UILineRenderer::GetLength(const std::vector<Vec2>& path) {
  float length = 0;
  for (size_t i = 1; i < path.size(); ++i) length += Distance(path[i], path[i - 1]);
  return length;
}

// --- The mesh

// At a joint, the outer edge gets longer and the inner one shorter. Returns by how much, in units of half the line's
// thickness. This is limited, because a line that turns straight back would otherwise get an infinitely long joint.
static float JointLength(Vec2 segment, Vec2 nextSegment) {
  constexpr float maxJointLength = 4;
  const float turn = UILineRenderer::SignedAngle(segment, nextSegment) * std::numbers::pi_v<float> / 180;
  return std::clamp(std::tan(turn / 2), -maxJointLength, maxJointLength);
}

std::vector<UILineRenderer::Edge> UILineRenderer::EdgesAlong(const std::vector<Vec2>& points) const {
  const float half = Thickness / 2;
  const Vec2 shift = object->Pivot();  // from 0 to 1 in each direction, so at most one unit
  const Vec2 firstSide = RightNormal((points[1] - points[0]).Normalised()) * half;
  std::vector<Edge> edges = {{points[0] - firstSide + shift, points[0] + firstSide + shift}};

  for (size_t i = 1; i < points.size(); ++i) {
    const Vec2 segment = points[i] - points[i - 1];
    const Vec2 direction = segment.Normalised();
    Vec2 side = RightNormal(direction) * half;
    const bool isJoint = i + 1 < points.size();
    if (isJoint) side += direction * half * JointLength(segment, points[i + 1] - points[i]);
    edges.push_back({points[i] - side + shift, points[i] + side + shift});
  }
  return edges;
}

namespace {
// How much of the picture has been drawn along each edge of the line.
struct TextureOffsets {
  float left = 0, right = 0;

  // A bend cuts a piece off the inner edge on both sides. So before the bend, the picture is behind on that edge, and
  // after the bend, it has to be ahead by the same distance.
  void PassBend() {
    const float rightLead = right - left;
    if (rightLead > 0) left += 2 * rightLead;
    else right -= 2 * rightLead;
  }
};
}  // namespace

void UILineRenderer::GenerateLine(Mesh& mesh) {
  mesh.Clear();
  if (HasLine()) GenerateLineMesh(mesh, Positions);
}

void UILineRenderer::GenerateLineMesh(Mesh& mesh, const std::vector<Vec2>& points) {
  mesh.Clear();
  if (points.size() < 2) return;
  const std::vector<Edge> edges = EdgesAlong(points);
  TextureOffsets picture;
  for (size_t i = 1; i < edges.size(); ++i) {
    const Edge& from = edges[i - 1];
    const Edge& to = edges[i];
    const bool isAfterBend = i > 1;
    if (isAfterBend) picture.PassBend();  // or the picture would be askew, because a bend's inner edge is shorter
    const uint32_t fromLeft = mesh.AddVertex(from.left, GetColor(), {0, picture.left});
    const uint32_t fromRight = mesh.AddVertex(from.right, GetColor(), {1, picture.right});

    picture.left += Distance(to.left, from.left) * UVScale.y;
    picture.right += Distance(to.right, from.right) * UVScale.y;
    const uint32_t toLeft = mesh.AddVertex(to.left, GetColor(), {0, picture.left});
    const uint32_t toRight = mesh.AddVertex(to.right, GetColor(), {1, picture.right});

    mesh.AddTriangle(fromLeft, fromRight, toRight);
    mesh.AddTriangle(toRight, toLeft, fromLeft);
  }
}

void UILineRenderer::AltGenerateLine(Mesh& mesh) {
  mesh.Clear();
  if (!HasLine()) return;
  const std::vector<Edge> edges = EdgesAlong(Positions);
  TextureOffsets picture;
  for (size_t i = 0; i < edges.size(); ++i) {
    const bool isStart = i == 0;
    const bool isAfterBend = i > 1;
    if (isAfterBend) picture.PassBend();
    if (!isStart) {
      picture.left += Distance(edges[i - 1].left, edges[i].left) * UVScale.y;
      picture.right += Distance(edges[i - 1].right, edges[i].right) * UVScale.y;
    }
    const uint32_t left = mesh.AddVertex(edges[i].left, GetColor(), {0, picture.left});
    const uint32_t right = mesh.AddVertex(edges[i].right, GetColor(), {1, picture.right});
    if (isStart) continue;

    const uint32_t previousLeft = left - 2;
    const uint32_t previousRight = left - 1;
    mesh.AddTriangle(previousLeft, previousRight, right);
    mesh.AddTriangle(right, left, previousLeft);
  }
}
