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

// Where a mesh ends: found once per mesh, so that drawing only has to move points. Vertices at the
// same place count as one; an edge that one triangle alone uses is an outer edge.
struct MeshRim {
  struct Corner {
    uint32_t vertex, before, after;  // its neighbours along the rim, the inside on the left
    uint32_t triangle;               // place in `Mesh::triangles` of a triangle that it belongs to
  };
  std::vector<Corner> corners;
  // The mesh's triangles, each followed by the fringe along its outer edges. Numbers from
  // `vertices.size()` on are the outer points of `corners`.
  std::vector<uint32_t> triangles;
  Rect bounds;
  size_t madeFor = 0;  // how many entries `Mesh::triangles` had
};

struct Mesh {
  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;  // three places in `vertices` each; both windings are drawn
  bool smooth = true;               // off for meshes whose picture fades out by itself

  void Clear() {
    vertices.clear();
    triangles.clear();
    rim.madeFor = 0;
  }
  uint32_t AddVertex(Vec2 position, Color32 color, Vec2 uv = {}) {
    vertices.push_back({position, color, uv});
    return uint32_t(vertices.size() - 1);
  }
  void AddTriangle(uint32_t a, uint32_t b, uint32_t c) { triangles.insert(triangles.end(), {a, b, c}); }

  // Kept until the mesh is cleared or grows.
  const MeshRim& Rim() const;

 private:
  mutable MeshRim rim;
};
