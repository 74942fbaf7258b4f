#include "engine/drawing/graphics/Masking.h"

#include <array>

namespace {

constexpr float halfSoftEdge = 0.5f;  // in pixels; across its edge, a mask fades over one pixel

// What is left of a triangle after some cuts. It is always convex, but each cut may add a corner.
using MaskPiece = std::vector<Vertex>;

Color32 Faded(Color32 color, float fraction) {
  auto fade = [=](uint8_t value) { return uint8_t(value * fraction + 0.5f); };
  return {fade(color.r), fade(color.g), fade(color.b), fade(color.a)};
}

Vertex MaskCut(const Vertex& a, const Vertex& b, float fraction) {
  auto mix = [=](uint8_t x, uint8_t y) { return uint8_t(x + (y - x) * fraction + 0.5f); };
  const Color32 color(mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b),
                      mix(a.color.a, b.color.a));
  return {Lerp(a.position, b.position, fraction), color, Lerp(a.uv, b.uv, fraction)};
}

// Returns the part of the piece that is at least `from` pixels inside this side. Like CutAt in MeshCuts.cpp, but
// mixes colours as bytes and leaves out the other part, to save time.
MaskPiece PartInside(const MaskPiece& piece, const MaskStack::Side& side, float from) {
  MaskPiece part;
  for (size_t i = 0; i < piece.size(); i++) {
    const Vertex& a = piece[i];
    const Vertex& b = piece[(i + 1) % piece.size()];
    const float depthA = side.Distance(a.position) - from;
    const float depthB = side.Distance(b.position) - from;
    if (depthA >= 0) part.push_back(a);

    const bool isEdgeCut = (depthA < 0) != (depthB < 0);
    if (!isEdgeCut) continue;
    // Always start from the inner end, so that neighbouring triangles get exactly the same point.
    if (depthA < 0) part.push_back(MaskCut(b, a, depthB / (depthB - depthA)));
    else part.push_back(MaskCut(a, b, depthA / (depthA - depthB)));
  }
  return part;
}

MaskPiece PartOutside(const MaskPiece& piece, const MaskStack::Side& side, float from) {
  return PartInside(piece, {-side.inwards, -side.offset}, -from);
}

// How far the corners of a box are inside a mask's side, in pixels. Negative outside.
struct MaskDepths {
  float shallowest, deepest;
};

MaskDepths DepthsOf(const Rect& box, const MaskStack::Side& side) {
  const float middle = side.Distance(box.Centre());
  const float reach = (std::abs(side.inwards.x) * box.width + std::abs(side.inwards.y) * box.height) / 2;
  return {middle - reach, middle + reach};
}

enum class MaskCoverage { Visible, Hidden, Cut };

MaskCoverage CoverageOf(const std::array<Vertex, 3>& corners, std::span<const MaskStack::Side> sides) {
  bool isInside = true;
  for (const MaskStack::Side& side : sides) {
    const float a = side.Distance(corners[0].position);
    const float b = side.Distance(corners[1].position);
    const float c = side.Distance(corners[2].position);
    if (std::max({a, b, c}) <= -halfSoftEdge) return MaskCoverage::Hidden;
    isInside &= std::min({a, b, c}) >= halfSoftEdge;
  }
  return isInside ? MaskCoverage::Visible : MaskCoverage::Cut;
}

// Cuts off whatever is outside this side, and fades the pieces across its edge. `scratch` only saves allocations.
void ClipPieces(std::vector<MaskPiece>& pieces, const MaskStack::Side& side, std::vector<MaskPiece>& scratch) {
  scratch.clear();
  for (MaskPiece& piece : pieces) {
    const bool isInside =
        std::ranges::all_of(piece, [&](const Vertex& v) { return side.Distance(v.position) >= halfSoftEdge; });
    if (isInside) {
      scratch.push_back(std::move(piece));
      continue;
    }

    // Cut the piece in two: one part is fully visible, and the other is in the soft edge, where it fades out.
    scratch.push_back(PartInside(piece, side, halfSoftEdge));
    MaskPiece edge = PartOutside(PartInside(piece, side, -halfSoftEdge), side, halfSoftEdge);
    for (Vertex& vertex : edge) {
      const float visibility = std::clamp(side.Distance(vertex.position) + halfSoftEdge, 0.f, 1.f);
      vertex.color = Faded(vertex.color, visibility);
    }
    scratch.push_back(std::move(edge));
  }
  std::erase_if(scratch, [](const MaskPiece& piece) { return piece.size() < 3; });
  pieces.swap(scratch);
}

// Returns twice the outline's area. The result is positive if the outline is counter-clockwise (with y up).
float SignedDoubleArea(std::span<const Vec2> outline) {
  float sum = 0;
  for (size_t i = 0; i < outline.size(); i++) sum += Cross(outline[i], outline[(i + 1) % outline.size()]);
  return sum;
}

}  // namespace

void MaskStack::Push(std::span<const Vec2> outline) {
  ends.push_back(sides.size());
  const float doubleArea = SignedDoubleArea(outline);
  if (std::abs(doubleArea) < 0.01f) {
    const Side hidesEverything = {{0, 0}, -1e9f};
    sides.push_back(hidesEverything);
    return;
  }

  const float leftIsInside = doubleArea > 0 ? 1 : -1;
  for (size_t i = 0; i < outline.size(); i++) {
    const Vec2 corner = outline[i];
    const Vec2 edge = outline[(i + 1) % outline.size()] - corner;
    if (edge.Length() < 0.01f) continue;
    const Vec2 toLeft = Vec2(-edge.y, edge.x).Normalised();
    const Vec2 inwards = toLeft * leftIsInside;
    sides.push_back({inwards, -Dot(corner, inwards)});
  }
}

void MaskStack::Pop() {
  sides.resize(ends.back());
  ends.pop_back();
}

bool MaskStack::Hides(const Rect& box) const {
  return std::ranges::any_of(sides, [&](const Side& side) { return DepthsOf(box, side).deepest <= -halfSoftEdge; });
}

void MaskStack::FindClippingSides(const Rect& box, std::vector<Side>& found) const {
  found.clear();
  for (const Side& side : sides) {
    if (DepthsOf(box, side).shallowest < halfSoftEdge) found.push_back(side);
  }
}

void ClipToMask(std::vector<Vertex>& vertices, uint32_t firstVertex, std::vector<uint32_t>& triangles,
                size_t firstTriangle, std::span<const MaskStack::Side> sides) {
  const std::vector<uint32_t> unclipped(triangles.begin() + long(firstTriangle), triangles.end());
  triangles.resize(firstTriangle);
  std::vector<MaskPiece> pieces;
  std::vector<MaskPiece> scratch;
  for (size_t t = 0; t + 2 < unclipped.size(); t += 3) {
    std::array<Vertex, 3> corners;
    for (size_t i = 0; i < 3; i++) corners[i] = vertices[firstVertex + unclipped[t + i]];
    const MaskCoverage coverage = CoverageOf(corners, sides);
    if (coverage == MaskCoverage::Hidden) continue;
    if (coverage == MaskCoverage::Visible) {
      triangles.insert(triangles.end(), {unclipped[t], unclipped[t + 1], unclipped[t + 2]});
      continue;
    }

    pieces.assign(1, {corners.begin(), corners.end()});
    for (const MaskStack::Side& side : sides) ClipPieces(pieces, side, scratch);
    for (const MaskPiece& piece : pieces) {
      const uint32_t first = uint32_t(vertices.size()) - firstVertex;
      vertices.insert(vertices.end(), piece.begin(), piece.end());
      for (uint32_t i = 2; i < piece.size(); i++) triangles.insert(triangles.end(), {first, first + i - 1, first + i});
    }
  }
}
