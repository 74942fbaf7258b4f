// Finds the parts of the screen in which a picture differs from the one before, so that only they are drawn again.
// Each tile of the screen keeps a sum of the triangles that reach into it.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/drawing/Mesh.h"

class ChangedArea {
 public:
  // `seed` stands for what concerns the whole picture: with another one, all of it has changed.
  void Begin(Vec2 size, uint64_t seed);
  void Add(const Vertex& a, const Vertex& b, const Vertex& c, const void* texture);  // in the order of drawing
  std::vector<Rect> End() const;  // a few, in whole pixels; none if nothing has changed

 private:
  static constexpr int tileSide = 32;

  std::vector<Rect> ChangedStretches() const;

  Vec2 size, sizeBefore;
  int columns = 0, rows = 0;
  std::vector<uint64_t> sums, sumsBefore;
};

Rect BothTogether(const Rect& a, const Rect& b);  // an empty first one counts as none
Rect BoxOfTriangle(const Vertex& a, const Vertex& b, const Vertex& c);
