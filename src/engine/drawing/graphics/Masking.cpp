#include "engine/drawing/graphics/Masking.h"

#include <array>

namespace {

// What is left of a triangle after some cuts. It is always convex, but each cut may add a corner.
using MaskPiece = std::vector<Vertex>;

Color32 Faded(Color32 c, float fraction) {
  auto fade = [=](uint8_t v) { return uint8_t(v * fraction + 0.5f); };
  return {fade(c.r), fade(c.g), fade(c.b), fade(c.a)};
}

Vertex MaskCut(const Vertex& a, const Vertex& b, float t) {
  auto mix = [=](uint8_t x, uint8_t y) { return uint8_t(x + (y - x) * t + 0.5f); };
  Color32 color(mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b),
                mix(a.color.a, b.color.a));
  return {Lerp(a.position, b.position, t), color, Lerp(a.uv, b.uv, t)};
}

// Returns the part of the piece that is at least `from` pixels inside this side.
MaskPiece PartInside(const MaskPiece& piece, const MaskStack::Side& side, float from) {
  MaskPiece part;
  for (size_t i = 0; i < piece.size(); i++) {
    const Vertex &a = piece[i], &b = piece[(i + 1) % piece.size()];
    float da = side.Distance(a.position) - from, db = side.Distance(b.position) - from;
    if (da >= 0) part.push_back(a);
    if ((da < 0) != (db < 0)) part.push_back(da < 0 ? MaskCut(b, a, db / (db - da)) : MaskCut(a, b, da / (da - db)));
  }
  return part;
}

MaskPiece PartOutside(const MaskPiece& piece, const MaskStack::Side& side, float from) {
  return PartInside(piece, {-side.inwards, -side.offset}, -from);
}

}  // namespace

void MaskStack::Push(std::span<const Vec2> outline) {
  ends.push_back(sides.size());
  float area = 0;
  for (size_t i = 0; i < outline.size(); i++) area += Cross(outline[i], outline[(i + 1) % outline.size()]);
  if (std::abs(area) < 0.01f) {
    sides.push_back({{0, 0}, -1e9f});
    return;
  }
  for (size_t i = 0; i < outline.size(); i++) {
    Vec2 a = outline[i], along = outline[(i + 1) % outline.size()] - a;
    if (along.Length() < 0.01f) continue;
    Vec2 inwards = Vec2(-along.y, along.x).Normalised() * (area > 0 ? 1 : -1);
    sides.push_back({inwards, -Dot(a, inwards)});
  }
}

void MaskStack::Pop() {
  sides.resize(ends.back());
  ends.pop_back();
}

void MaskStack::FindClippingSides(const Rect& box, std::vector<Side>& found, bool& hidden) const {
  found.clear();
  for (auto& side : sides) {
    float middle = side.Distance(box.Centre());
    float reach = (std::abs(side.inwards.x) * box.width + std::abs(side.inwards.y) * box.height) / 2;
    if (middle + reach <= -0.5f) hidden = true;
    if (middle - reach < 0.5f) found.push_back(side);
  }
}

void ClipToMask(std::vector<Vertex>& vertices, uint32_t firstVertex, std::vector<uint32_t>& triangles,
                size_t firstTriangle, std::span<const MaskStack::Side> sides) {
  std::vector<uint32_t> whole(triangles.begin() + long(firstTriangle), triangles.end());
  triangles.resize(firstTriangle);
  std::vector<MaskPiece> pieces, next;
  for (size_t t = 0; t + 2 < whole.size(); t += 3) {
    std::array<Vertex, 3> corners;
    for (size_t i = 0; i < 3; i++) corners[i] = vertices[firstVertex + whole[t + i]];
    bool inside = true, outside = false;
    for (auto& side : sides) {
      float a = side.Distance(corners[0].position), b = side.Distance(corners[1].position),
            c = side.Distance(corners[2].position);
      inside &= std::min({a, b, c}) >= 0.5f;
      outside |= std::max({a, b, c}) <= -0.5f;
    }
    if (outside) continue;
    if (inside) {
      triangles.insert(triangles.end(), whole.begin() + long(t), whole.begin() + long(t) + 3);
      continue;
    }

    pieces.assign(1, {corners.begin(), corners.end()});
    for (auto& side : sides) {
      next.clear();
      for (auto& piece : pieces) {
        if (std::ranges::all_of(piece, [&](const Vertex& v) { return side.Distance(v.position) >= 0.5f; })) {
          next.push_back(std::move(piece));
          continue;
        }
        next.push_back(PartInside(piece, side, 0.5f));
        MaskPiece edge = PartOutside(PartInside(piece, side, -0.5f), side, 0.5f);
        for (auto& v : edge) v.color = Faded(v.color, std::clamp(side.Distance(v.position) + 0.5f, 0.f, 1.f));
        next.push_back(std::move(edge));
      }
      std::erase_if(next, [](auto& piece) { return piece.size() < 3; });
      pieces.swap(next);
    }
    for (auto& piece : pieces) {
      uint32_t first = uint32_t(vertices.size()) - firstVertex;
      vertices.insert(vertices.end(), piece.begin(), piece.end());
      for (uint32_t i = 2; i < piece.size(); i++) triangles.insert(triangles.end(), {first, first + i - 1, first + i});
    }
  }
}
