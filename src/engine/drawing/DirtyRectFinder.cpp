#include "engine/drawing/DirtyRectFinder.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numeric>
#include <utility>

static constexpr size_t maxAreas = 6, maxAreasToMerge = 48;
// In pixels. Redrawing up to this many that haven't changed is cheaper than having one more area.
static constexpr float smallWaste = 64 * 64, costOfAnArea = 160 * 160;

// Returns how many extra pixels a single rectangle around both would cover.
static float AreaWastedByMerging(const Rect& a, const Rect& b) {
  const Rect both = UnionOf(a, b);
  return both.width * both.height - a.width * a.height - b.width * b.height;
}

static uint64_t CombineHash(uint64_t sum, uint64_t value) { return (std::rotl(sum, 23) ^ value) * 0x9E3779B97F4A7C15u; }

Rect UnionOf(const Rect& a, const Rect& b) {
  if (a.width <= 0 || a.height <= 0) return b;
  return Rect::FromEdges(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.Right(), b.Right()),
                         std::max(a.Top(), b.Top()));
}

Rect TriangleBounds(const Vertex& a, const Vertex& b, const Vertex& c) {
  const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
  const auto [low, high] = std::minmax({a.position.y, b.position.y, c.position.y});
  return Rect::FromEdges(left, low, right, high);
}

void DirtyRectFinder::Begin(Vec2 newSize, uint64_t seed) {
  sizeBefore = std::exchange(size, newSize);
  columns = std::max(1, int(std::ceil(size.x / tileSize)));
  rows = std::max(1, int(std::ceil(size.y / tileSize)));
  sums.swap(previousTileHashes);
  sums.assign(size_t(columns) * rows, seed);
}

void DirtyRectFinder::Add(const Vertex& a, const Vertex& b, const Vertex& c, const void* texture) {
  uint64_t sum = std::bit_cast<uintptr_t>(texture);
  for (const Vertex* corner : {&a, &b, &c}) {
    sum = CombineHash(sum, std::bit_cast<uint64_t>(corner->position));
    sum = CombineHash(sum, std::bit_cast<uint64_t>(corner->uv));
    sum = CombineHash(sum, std::bit_cast<uint32_t>(corner->color));
  }
  auto tile = [](float pixel, int count) { return pixel > 0 ? int(std::min(pixel / tileSize, float(count - 1))) : 0; };
  const Rect box = TriangleBounds(a, b, c);
  const int left = tile(box.x, columns), right = tile(box.Right(), columns), last = tile(box.Top(), rows);
  for (int row = tile(box.y, rows); row <= last; ++row)
    for (int i = row * columns + left; i <= row * columns + right; ++i) sums[i] = CombineHash(sums[i], sum);
}

// Returns the changed tiles of each row as rectangles, joined with earlier ones that are close.
std::vector<Rect> DirtyRectFinder::FindDirtySpans() const {
  std::vector<Rect> stretches;
  for (int row = 0; row < rows; ++row) {
    auto hasChanged = [&](int column) {
      return sums[row * columns + column] != previousTileHashes[row * columns + column];
    };
    for (int end = 0; end < columns; ++end) {
      const int first = end;
      while (end < columns && hasChanged(end)) ++end;
      if (end == first) continue;
      const Rect stretch =
          Rect::FromEdges(float(first * tileSize), float(row * tileSize), std::min(float(end * tileSize), size.x),
                          std::min(float((row + 1) * tileSize), size.y));
      auto near = std::ranges::find_if(
          stretches, [&](const Rect& each) { return AreaWastedByMerging(each, stretch) < smallWaste; });
      if (near == stretches.end()) stretches.push_back(stretch);
      else *near = UnionOf(*near, stretch);
    }
  }
  return stretches;
}

// Joins areas until there are at most `maxAreas`, and joining any two of them would waste too many pixels.
std::vector<Rect> DirtyRectFinder::End() const {
  if (!(size == sizeBefore)) return {{0, 0, size.x, size.y}};
  std::vector<Rect> areas = FindDirtySpans();
  if (areas.size() > maxAreasToMerge) return {std::accumulate(areas.begin(), areas.end(), Rect(), UnionOf)};
  while (areas.size() > 1) {
    size_t kept = 0, joined = 1;
    for (size_t a = 0; a < areas.size(); ++a)
      for (size_t b = a + 1; b < areas.size(); ++b)
        if (AreaWastedByMerging(areas[a], areas[b]) < AreaWastedByMerging(areas[kept], areas[joined]))
          kept = a, joined = b;
    if (areas.size() <= maxAreas && AreaWastedByMerging(areas[kept], areas[joined]) > costOfAnArea) break;
    areas[kept] = UnionOf(areas[kept], areas[joined]);
    areas.erase(areas.begin() + long(joined));
  }
  return areas;
}
