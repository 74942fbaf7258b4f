// Finds the part of the screen in which a picture differs from the one before, so that only that is drawn again.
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
  Rect End() const;  // in whole pixels; without width if nothing has changed

 private:
  static constexpr int tileSide = 32;

  Vec2 size, sizeBefore;
  int columns = 0, rows = 0;
  std::vector<uint64_t> sums, sumsBefore;
};

Rect BoxOfTriangle(const Vertex& a, const Vertex& b, const Vertex& c);
