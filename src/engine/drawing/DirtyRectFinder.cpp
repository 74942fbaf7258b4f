#include "engine/drawing/DirtyRectFinder.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numeric>

static constexpr size_t maxAreas = 6, maxAreasToMerge = 48;
// In pixels. Redrawing up to this many that haven't changed is cheaper than having one more area.
static constexpr float smallWaste = 64 * 64, costOfAnArea = 160 * 160;

// Returns how many extra pixels a single rectangle around both would cover.
static float AreaWastedByMerging(const Rect& a, const Rect& b) {
  const Rect both = UnionOf(a, b);
  return both.width * both.height - a.width * a.height - b.width * b.height;
}

static uint64_t CombineHash(uint64_t sum, uint64_t value) { return (std::rotl(sum, 23) ^ value) * 0x9E3779B97F4A7C15u; }

Rect TriangleBounds(const Vertex& a, const Vertex& b, const Vertex& c) {
  const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
  const auto [low, high] = std::minmax({a.position.y, b.position.y, c.position.y});
  return Rect::FromEdges(left, low, right, high);
}

void DirtyRectFinder::Begin(Vec2 newSize, uint64_t seed) {
  sizeBefore = size;
  size = newSize;
  columns = std::max(1, int(std::ceil(size.x / tileSize)));
  rows = std::max(1, int(std::ceil(size.y / tileSize)));
  tileHashes.swap(previousTileHashes);
  tileHashes.assign(size_t(columns) * rows, seed);
}

static uint64_t HashOfTriangle(const Vertex& a, const Vertex& b, const Vertex& c, const void* texture) {
  uint64_t hash = std::bit_cast<uintptr_t>(texture);
  for (const Vertex* corner : {&a, &b, &c}) {
    hash = CombineHash(hash, std::bit_cast<uint64_t>(corner->position));
    hash = CombineHash(hash, std::bit_cast<uint64_t>(corner->uv));
    hash = CombineHash(hash, std::bit_cast<uint32_t>(corner->color));
  }
  return hash;
}

void DirtyRectFinder::Add(const Vertex& a, const Vertex& b, const Vertex& c, const void* texture) {
  // Returns the column or row of the tile at this pixel, or the nearest one if the pixel is off screen.
  auto tileAt = [](float pixel, int count) {
    return pixel > 0 ? int(std::min(pixel / tileSize, float(count - 1))) : 0;
  };
  const Rect bounds = TriangleBounds(a, b, c);
  const int firstColumn = tileAt(bounds.Left(), columns);
  const int lastColumn = tileAt(bounds.Right(), columns);
  const int firstRow = tileAt(bounds.Bottom(), rows);
  const int lastRow = tileAt(bounds.Top(), rows);

  const uint64_t triangleHash = HashOfTriangle(a, b, c, texture);
  for (int row = firstRow; row <= lastRow; ++row) {
    for (int column = firstColumn; column <= lastColumn; ++column) {
      uint64_t& tileHash = tileHashes[row * columns + column];
      tileHash = CombineHash(tileHash, triangleHash);
    }
  }
}

// Adds the area, or extends an earlier one that is close.
static void AddOrMerge(std::vector<Rect>& areas, const Rect& added) {
  auto isNear = [&](const Rect& area) { return AreaWastedByMerging(area, added) < smallWaste; };
  const auto near = std::ranges::find_if(areas, isNear);
  if (near == areas.end()) areas.push_back(added);
  else *near = UnionOf(*near, added);
}

// Returns the changed tiles of each row as rectangles, joined with earlier ones that are close.
std::vector<Rect> DirtyRectFinder::FindDirtySpans() const {
  std::vector<Rect> spans;
  for (int row = 0; row < rows; ++row) {
    auto hasChanged = [&](int column) {
      const int tile = row * columns + column;
      return tileHashes[tile] != previousTileHashes[tile];
    };
    int first = 0;
    while (first < columns) {
      int end = first;  // of the changed tiles that begin here
      while (end < columns && hasChanged(end)) ++end;
      if (end == first) {
        ++first;
        continue;
      }

      const float left = float(first * tileSize);
      const float right = std::min(float(end * tileSize), size.x);
      const float bottom = float(row * tileSize);
      const float top = std::min(float((row + 1) * tileSize), size.y);
      AddOrMerge(spans, Rect::FromEdges(left, bottom, right, top));
      first = end;
    }
  }
  return spans;
}

// Two areas, and how many extra pixels a single rectangle around both would cover.
struct AreaPair {
  size_t first, second;
  float waste;
};

static AreaPair FindCheapestMerge(const std::vector<Rect>& areas) {
  AreaPair cheapest = {0, 1, AreaWastedByMerging(areas[0], areas[1])};
  for (size_t first = 0; first < areas.size(); ++first) {
    for (size_t second = first + 1; second < areas.size(); ++second) {
      const float waste = AreaWastedByMerging(areas[first], areas[second]);
      if (waste < cheapest.waste) cheapest = {first, second, waste};
    }
  }
  return cheapest;
}

// Joins areas until there are at most `maxAreas`, and joining any two of them would waste too many pixels.
std::vector<Rect> DirtyRectFinder::End() const {
  const bool isResized = !(size == sizeBefore);
  if (isResized) return {{0, 0, size.x, size.y}};
  std::vector<Rect> areas = FindDirtySpans();
  // With so many areas, comparing all pairs would take too long.
  if (areas.size() > maxAreasToMerge) return {std::accumulate(areas.begin(), areas.end(), Rect(), UnionOf)};

  while (areas.size() > 1) {
    const AreaPair cheapest = FindCheapestMerge(areas);
    if (areas.size() <= maxAreas && cheapest.waste > costOfAnArea) break;
    areas[cheapest.first] = UnionOf(areas[cheapest.first], areas[cheapest.second]);
    areas.erase(areas.begin() + long(cheapest.second));
  }
  return areas;
}
