// The triangles of one graphic, in its local units.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/values/Color.h"
#include "engine/values/Geometry.h"

struct Vertex {
  Vec2 position;
  Color32 color;
  Vec2 uv;  // from 0 to 1 over the picture, (0, 0) at its bottom left
};

Rect BoundsOf(std::span<const Vertex> vertices);  // an empty rectangle if there are none

// The outline of a mesh. It is computed only once, so that smoothing the edges in each frame just has to move its
// points. Vertices at the same position count as one. An outer edge belongs to only one triangle.
struct MeshBoundary {
  struct Corner {
    uint32_t vertex, before, after;  // neighbours along the rim, with the inside on the left
    uint32_t triangle;               // index in `Mesh::triangles` of a triangle it belongs to
  };
  std::vector<Corner> corners;
  // The mesh's triangles, each followed by the fringe along its outer edges. Indices from `vertices.size()` on refer to
  // the outer points of `corners`.
  std::vector<uint32_t> triangles;
  Rect bounds;
  size_t builtIndexCount = 0;  // size of `Mesh::triangles` when this was made
};

struct Mesh {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;  // three indices into `vertices` each, clockwise or counter-clockwise
  bool smooth = true;               // false for meshes whose picture already has soft edges

  void Clear() {
    vertices.clear();
    triangles.clear();
    boundary.builtIndexCount = 0;
  }
  uint32_t AddVertex(Vec2 position, Color32 color, Vec2 uv = {}) {
    vertices.push_back({position, color, uv});
    return uint32_t(vertices.size() - 1);
  }
  void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { triangles.insert(triangles.end(), {a, b, c}); }

  // Returns the outline, which is cached until the mesh is cleared or grows.
  const MeshBoundary& Boundary() const;

 private:
  mutable MeshBoundary boundary;
};
