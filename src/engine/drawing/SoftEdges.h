// Smooths the edges of meshes: their rim moves in by half a pixel, and a fringe fades out to half a pixel outside the
// old edge.
#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/Mesh.h"

class SoftEdges {
 public:
  // `vertices` ends with the mesh's vertices, which have just been added, in pixels. Adds the outer points of the
  // fringe. Pass the texture coordinates of the mesh's picture, if it has one.
  void Add(const Mesh& mesh, std::vector<Vertex>& vertices, bool isMirrored, const std::optional<Rect>& pictureUv);

 private:
  void KeepPictureInPlace(const Mesh& mesh, Vertex* vertices, Vertex* outerPoints, const Rect& pictureUv) const;

  std::vector<Vec2> offsets;  // how far each corner of the rim moves outwards; reused to save allocations
};
