// Cuts meshes along parallel lines, for repeating pictures and for gradients.
#include <cmath>

#include "engine/drawing/graphics/Shapes.h"

namespace {

using MeshPiece = std::vector<Vertex>;  // a convex outline

Vertex Between(const Vertex& a, const Vertex& b, float t) {
  return {Lerp(a.position, b.position, t), Lerp(Color(a.color), Color(b.color), t), Lerp(a.uv, b.uv, t)};
}

// Cuts off and returns the part of `piece` where `measure` gives less than `level`.
template <class Measure>
MeshPiece CutBelow(MeshPiece& piece, float level, const Measure& measure) {
  MeshPiece below, above;
  for (size_t i = 0; i < piece.size(); i++) {
    const Vertex &a = piece[i], &b = piece[(i + 1) % piece.size()];
    float da = measure(a) - level, db = measure(b) - level;
    if (da <= 0) below.push_back(a);
    if (da >= 0) above.push_back(a);
    if ((da < 0 && db > 0) || (da > 0 && db < 0)) {
      // Always interpolate from the lower end, so that neighbouring triangles get exactly the same point.
      Vertex cut = da < 0 ? Between(a, b, da / (da - db)) : Between(b, a, db / (db - da));
      below.push_back(cut);
      above.push_back(cut);
    }
  }
  piece = std::move(above);
  return below;
}

// Cuts each triangle where `measure` reaches one of the levels, and lets `finish` change each piece.
template <class Measure, class Levels, class Finish>
void CutMesh(Mesh& mesh, const Measure& measure, const Levels& levelsBetween, const Finish& finish) {
  Mesh result;
  result.smooth = mesh.smooth;
  auto add = [&](MeshPiece piece) {
    if (piece.size() < 3) return;
    finish(piece);
    uint32_t first = uint32_t(result.vertices.size());
    for (auto& v : piece) result.vertices.push_back(v);
    for (uint32_t i = 2; i < piece.size(); i++) result.AddTriangle(first, first + i - 1, first + i);
  };
  for (size_t t = 0; t + 2 < mesh.triangles.size(); t += 3) {
    MeshPiece piece;
    for (size_t i = t; i < t + 3; i++) piece.push_back(mesh.vertices[mesh.triangles[i]]);
    auto [low, high] = std::minmax({measure(piece[0]), measure(piece[1]), measure(piece[2])});
    for (float level : levelsBetween(low, high)) add(CutBelow(piece, level, measure));
    add(std::move(piece));
  }
  mesh = std::move(result);
}

void CutRepeatsAlong(Mesh& mesh, float Vec2::* axis) {
  constexpr float tolerance = 1e-4f;
  bool inside = true;
  for (auto& v : mesh.vertices) inside &= v.uv.*axis >= -tolerance && v.uv.*axis <= 1 + tolerance;
  if (inside) return;
  auto wholeNumbers = [&](float low, float high) {
    std::vector<float> levels;
    if (high - low > 10000) return levels;
    for (float level = std::floor(low + tolerance) + 1; level < high - tolerance; level++) levels.push_back(level);
    return levels;
  };
  CutMesh(
      mesh, [=](const Vertex& v) { return v.uv.*axis; }, wholeNumbers,
      [=](MeshPiece& piece) {
        float middle = 0;
        for (auto& v : piece) middle += v.uv.*axis / float(piece.size());
        for (auto& v : piece) v.uv.*axis = std::clamp(v.uv.*axis - std::floor(middle), 0.f, 1.f);
      });
}

}  // namespace

void SplitAtPictureRepeats(Mesh& mesh) {
  CutRepeatsAlong(mesh, &Vec2::x);
  CutRepeatsAlong(mesh, &Vec2::y);
}

void ApplyLinearGradient(Mesh& mesh, Vec2 from, Vec2 to, std::span<const GradientKey> keys) {
  Vec2 way = to - from;
  float length = Dot(way, way);
  if (keys.empty() || length == 0) return;
  auto measure = [=](const Vertex& v) { return Dot(v.position - from, way) / length; };
  auto keysBetween = [=](float low, float high) {
    std::vector<float> levels;
    for (auto& key : keys)
      if (key.at > low && key.at < high && (levels.empty() || key.at > levels.back())) levels.push_back(key.at);
    return levels;
  };
  CutMesh(mesh, measure, keysBetween, [=](MeshPiece& piece) {
    float middle = 0;
    for (auto& v : piece) middle += measure(v) / float(piece.size());
    size_t next = 0;
    while (next < keys.size() && keys[next].at <= middle) next++;
    const GradientKey &a = keys[next == 0 ? 0 : next - 1], &b = keys[std::min(next, keys.size() - 1)];
    for (auto& v : piece) {
      float t = b.at > a.at ? std::clamp((measure(v) - a.at) / (b.at - a.at), 0.f, 1.f) : 0;
      v.color = Color(v.color) * Lerp(a.color, b.color, t);
    }
  });
}
