// Clips triangles in screen pixels to convex outlines with soft edges.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/Mesh.h"

class MaskStack {
 public:
  // Takes a convex outline in screen pixels, clockwise or counter-clockwise. An outline without an area hides
  // everything.
  void Push(std::span<const Vec2> outline);
  void Pop();

  struct Side {
    Vec2 inwards;
    float offset;
    float Distance(Vec2 p) const { return Dot(p, inwards) + offset; }  // positive inside
  };
  bool Hides(const Rect& box) const;  // returns true if no part of the box is visible
  // Finds the sides that cut through this box. Their soft edges count, too.
  void FindClippingSides(const Rect& box, std::vector<Side>& found) const;

 private:
  std::vector<Side> sides;   // of all masks together, because only what is inside each of them is visible
  std::vector<size_t> ends;  // the number of sides before each mask
};

// Replaces the triangles from `firstTriangle` on with their visible parts. Their indices are relative to `firstVertex`.
// Adds vertices, but never removes any. Their colours have to be premultiplied.
void ClipToMask(std::vector<Vertex>& vertices, uint32_t firstVertex, std::vector<uint32_t>& triangles,
                size_t firstTriangle, std::span<const MaskStack::Side> sides);
