#include "engine/drawing/ChangedArea.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

static uint64_t MixedSum(uint64_t sum, uint64_t value) { return (std::rotl(sum, 23) ^ value) * 0x9E3779B97F4A7C15u; }

Rect BoxOfTriangle(const Vertex& a, const Vertex& b, const Vertex& c) {
  const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
  const auto [low, high] = std::minmax({a.position.y, b.position.y, c.position.y});
  return Rect::FromEdges(left, low, right, high);
}

void ChangedArea::Begin(Vec2 newSize, uint64_t seed) {
  sizeBefore = std::exchange(size, newSize);
  columns = std::max(1, int(std::ceil(size.x / tileSide)));
  rows = std::max(1, int(std::ceil(size.y / tileSide)));
  sums.swap(sumsBefore);
  sums.assign(size_t(columns) * rows, seed);
}

void ChangedArea::Add(const Vertex& a, const Vertex& b, const Vertex& c, const void* texture) {
  uint64_t sum = std::bit_cast<uintptr_t>(texture);
  for (const Vertex* corner : {&a, &b, &c}) {
    sum = MixedSum(sum, std::bit_cast<uint64_t>(corner->position));
    sum = MixedSum(sum, std::bit_cast<uint64_t>(corner->uv));
    sum = MixedSum(sum, std::bit_cast<uint32_t>(corner->color));
  }
  auto tile = [](float pixel, int count) { return pixel > 0 ? int(std::min(pixel / tileSide, float(count - 1))) : 0; };
  const Rect box = BoxOfTriangle(a, b, c);
  const int left = tile(box.x, columns), right = tile(box.Right(), columns), last = tile(box.Top(), rows);
  for (int row = tile(box.y, rows); row <= last; ++row)
    for (int i = row * columns + left; i <= row * columns + right; ++i) sums[i] = MixedSum(sums[i], sum);
}

Rect ChangedArea::End() const {
  if (!(size == sizeBefore)) return {0, 0, size.x, size.y};
  int left = columns, right = 0, first = rows, last = 0;
  for (int i = 0; i < columns * rows; ++i) {
    if (sums[i] == sumsBefore[i]) continue;
    left = std::min(left, i % columns), right = std::max(right, i % columns + 1);
    first = std::min(first, i / columns), last = i / columns + 1;
  }
  if (right == 0) return {};
  return Rect::FromEdges(float(left * tileSide), float(first * tileSide), std::min(float(right * tileSide), size.x),
                         std::min(float(last * tileSide), size.y));
}
