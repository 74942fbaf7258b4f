// Cuts meshes along parallel lines, for repeating pictures and for gradients.
#include <cmath>

#include "engine/drawing/graphics/Shapes.h"

namespace {

using MeshPiece = std::vector<Vertex>;  // a convex outline

Vertex Between(const Vertex& a, const Vertex& b, float fraction) {
  return {Lerp(a.position, b.position, fraction), Lerp(Color(a.color), Color(b.color), fraction),
          Lerp(a.uv, b.uv, fraction)};
}

struct CutPiece {
  MeshPiece below, above;
};

// Cuts the piece in two, along the line where `measure` gives `level`.
template <class Measure>
CutPiece CutAt(const MeshPiece& piece, float level, const Measure& measure) {
  MeshPiece below;
  MeshPiece above;
  for (size_t i = 0; i < piece.size(); i++) {
    const Vertex& a = piece[i];
    const Vertex& b = piece[(i + 1) % piece.size()];
    const float heightA = measure(a) - level;
    const float heightB = measure(b) - level;
    if (heightA <= 0) below.push_back(a);
    if (heightA >= 0) above.push_back(a);

    const bool isEdgeCut = (heightA < 0 && heightB > 0) || (heightA > 0 && heightB < 0);
    if (!isEdgeCut) continue;
    // Always interpolate from the lower end, so that neighbouring triangles get exactly the same point.
    const Vertex cut =
        heightA < 0 ? Between(a, b, heightA / (heightA - heightB)) : Between(b, a, heightB / (heightB - heightA));
    below.push_back(cut);
    above.push_back(cut);
  }
  return {std::move(below), std::move(above)};
}

void AddPiece(Mesh& mesh, const MeshPiece& piece) {
  const uint32_t first = uint32_t(mesh.vertices.size());
  mesh.vertices.insert(mesh.vertices.end(), piece.begin(), piece.end());
  for (uint32_t i = 2; i < piece.size(); i++) mesh.AddTriangle(first, first + i - 1, first + i);
}

// Cuts each triangle where `measure` reaches one of the levels, and lets `finish` change each piece. For a gradient,
// `measure` returns a vertex's position along the gradient, `levelsBetween` returns the positions of the colours within
// a triangle, and `finish` colours the piece between two of them.
template <class Measure, class Levels, class Finish>
void CutMesh(Mesh& mesh, const Measure& measure, const Levels& levelsBetween, const Finish& finish) {
  Mesh result;
  result.smooth = mesh.smooth;
  auto finishAndAdd = [&](MeshPiece& piece) {
    if (piece.size() < 3) return;
    finish(piece);
    AddPiece(result, piece);
  };

  for (size_t t = 0; t + 2 < mesh.triangles.size(); t += 3) {
    MeshPiece rest;
    for (size_t i = t; i < t + 3; i++) rest.push_back(mesh.vertices[mesh.triangles[i]]);
    const auto [low, high] = std::minmax({measure(rest[0]), measure(rest[1]), measure(rest[2])});
    for (float level : levelsBetween(low, high)) {
      CutPiece cut = CutAt(rest, level, measure);
      finishAndAdd(cut.below);
      rest = std::move(cut.above);
    }
    finishAndAdd(rest);
  }
  mesh = std::move(result);
}

// Cuts the mesh where the picture starts again along this axis, and gives each piece coordinates from 0 to 1. The
// graphics driver can't repeat the picture, because there may be others next to it in the atlas.
void CutRepeatsAlong(Mesh& mesh, float Vec2::* axis) {
  constexpr float tolerance = 1e-4f;
  const bool isWithinOneCopy = std::ranges::all_of(mesh.vertices, [=](const Vertex& vertex) {
    return vertex.uv.*axis >= -tolerance && vertex.uv.*axis <= 1 + tolerance;
  });
  if (isWithinOneCopy) return;

  auto measure = [=](const Vertex& vertex) { return vertex.uv.*axis; };
  auto wholeNumbersBetween = [=](float low, float high) {
    constexpr float maxRepeats = 10000;  // cutting more would take too long
    std::vector<float> levels;
    if (high - low > maxRepeats) return levels;
    for (float level = std::floor(low + tolerance) + 1; level < high - tolerance; level++) levels.push_back(level);
    return levels;
  };
  auto moveIntoFirstCopy = [=](MeshPiece& piece) {
    float middle = 0;  // decides which copy this is, because the ends are on the border between two
    for (const Vertex& vertex : piece) middle += vertex.uv.*axis / float(piece.size());
    for (Vertex& vertex : piece) vertex.uv.*axis = std::clamp(vertex.uv.*axis - std::floor(middle), 0.f, 1.f);
  };
  CutMesh(mesh, measure, wholeNumbersBetween, moveIntoFirstCopy);
}

// The part of a gradient between two neighbouring keys.
struct GradientSection {
  GradientKey before, after;

  Color ColorAt(float position) const {
    const float length = after.at - before.at;
    const float fraction = length > 0 ? std::clamp((position - before.at) / length, 0.f, 1.f) : 0;
    return Lerp(before.color, after.color, fraction);
  }
};

// Outside the gradient, both keys of the section are the same, so that the first or last colour continues.
GradientSection SectionAt(std::span<const GradientKey> keys, float position) {
  size_t next = 0;
  while (next < keys.size() && keys[next].at <= position) next++;
  return {keys[next == 0 ? 0 : next - 1], keys[std::min(next, keys.size() - 1)]};
}

}  // namespace

void SplitAtPictureRepeats(Mesh& mesh) {
  CutRepeatsAlong(mesh, &Vec2::x);
  CutRepeatsAlong(mesh, &Vec2::y);
}

void ApplyLinearGradient(Mesh& mesh, Vec2 from, Vec2 to, std::span<const GradientKey> keys) {
  const Vec2 direction = to - from;
  const float squaredLength = Dot(direction, direction);
  if (keys.empty() || squaredLength == 0) return;

  auto positionOf = [=](const Vertex& vertex) { return Dot(vertex.position - from, direction) / squaredLength; };
  auto keysBetween = [=](float low, float high) {
    std::vector<float> levels;
    for (const GradientKey& key : keys) {
      const bool isNew = levels.empty() || key.at > levels.back();
      if (key.at > low && key.at < high && isNew) levels.push_back(key.at);
    }
    return levels;
  };
  auto multiplyColors = [=](MeshPiece& piece) {
    float middle = 0;
    for (const Vertex& vertex : piece) middle += positionOf(vertex) / float(piece.size());
    const GradientSection section = SectionAt(keys, middle);
    for (Vertex& vertex : piece) vertex.color = Color(vertex.color) * section.ColorAt(positionOf(vertex));
  };
  CutMesh(mesh, positionOf, keysBetween, multiplyColors);
}
