// Shared by the boards of letters: cells, directions, and the tiles that a finger slides over.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "engine/objects/SceneObject.h"

namespace wordgames {

struct Cell {
  int row = 0, column = 0;  // from the top left

  Cell Stepped(Cell step, int times = 1) const { return {row + step.row * times, column + step.column * times}; }
  bool IsWithin(int rows, int columns) const { return row >= 0 && row < rows && column >= 0 && column < columns; }
  bool operator==(const Cell&) const = default;
};

inline constexpr std::array<Cell, 8> directions = {
    {{-1, -1}, {-1, 0}, {-1, 1}, {0, -1}, {0, 1}, {1, -1}, {1, 0}, {1, 1}}};

inline bool AreNeighbours(Cell a, Cell b) {
  return std::ranges::any_of(directions, [&](Cell direction) { return a.Stepped(direction) == b; });
}

// Returns the tiles that a finger has crossed between two canvas points, in order. A fast finger can cross several
// tiles between two events. Only the middle of a tile counts, so that a diagonal doesn't touch the tiles next to it.
template <class Tile>
std::vector<Ref<Tile>> TilesAlongLine(const std::vector<Ref<Tile>>& tiles, Vec2 from, Vec2 to) {
  constexpr float stepLength = 8;
  const int steps = int(Distance(from, to) / stepLength) + 1;
  std::vector<Ref<Tile>> crossed;
  for (int step = 1; step <= steps; ++step) {
    const Vec2 finger = Lerp(from, to, float(step) / float(steps));
    for (const Ref<Tile>& tile : tiles) {
      const Vec2 offset = tile->object->CanvasToLocal(finger);
      const float reach = tile->object->Width() * 0.75f / 2;
      const bool isMissed = std::abs(offset.x) > reach || std::abs(offset.y) > reach;
      const bool isStillSameTile = !crossed.empty() && crossed.back() == tile;
      if (!isMissed && !isStillSameTile) crossed.push_back(tile);
    }
  }
  return crossed;
}

}  // namespace wordgames
