// Finds the parts of the screen that have changed since the last frame, so that only they are redrawn. Each tile of the
// screen keeps a hash of the triangles that overlap it.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/Mesh.h"

class DirtyRectFinder {
 public:
  // `seed` is a hash of everything that affects the whole screen. If it changes, all of the screen counts as changed.
  void Begin(Vec2 size, uint64_t seed);
  void Add(const Vertex& a, const Vertex& b, const Vertex& c, const void* texture);  // call in drawing order
  std::vector<Rect> End() const;  // a few rectangles in whole pixels, or none if nothing has changed

 private:
  static constexpr int tileSize = 32;

  std::vector<Rect> FindDirtySpans() const;

  Vec2 size, sizeBefore;
  int columns = 0, rows = 0;
  std::vector<uint64_t> tileHashes, previousTileHashes;
};

Rect TriangleBounds(const Vertex& a, const Vertex& b, const Vertex& c);
