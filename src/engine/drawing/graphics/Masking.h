// Cuts triangles that are ready for the screen against convex outlines with a soft edge.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/Mesh.h"

class MaskStack {
 public:
  // In screen pixels. Either winding. An outline without area hides everything.
  void Push(std::span<const Vec2> outline);
  void Pop();
  bool Empty() const { return ends.empty(); }

  // The sides that cut through this box. Sets `hidden` when nothing of it can be seen.
  struct Side {
    Vec2 inwards;
    float offset;
    float Distance(Vec2 p) const { return Dot(p, inwards) + offset; }  // positive inside
  };
  void SidesAcross(const Rect& box, std::vector<Side>& across, bool& hidden) const;

 private:
  std::vector<Side> sides;  // of all masks: what is drawn lies within each of them
  std::vector<size_t> ends;
};

// Puts the visible parts of `triangles` in their place. Vertices are added, none are removed; their
// colours are premultiplied.
void CutToMask(std::vector<Vertex>& vertices, uint32_t firstVertex, std::vector<uint32_t>& triangles,
               size_t firstTriangle, std::span<const MaskStack::Side> sides);
