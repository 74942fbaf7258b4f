// The triangles of one visible thing, in its own local units.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/Color.h"
#include "engine/values/Geometry.h"

struct Vertex {
  Vec2 position;
  Color32 color;
  Vec2 uv;  // from 0 to 1 over the picture, (0, 0) at its bottom left
};

struct Mesh {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;  // three places in `vertices` each; both windings are drawn

  void Clear() {
    vertices.clear();
    triangles.clear();
  }
  uint32_t AddVertex(Vec2 position, Color32 color, Vec2 uv = {}) {
    vertices.push_back({position, color, uv});
    return uint32_t(vertices.size() - 1);
  }
  void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { triangles.insert(triangles.end(), {a, b, c}); }
};
