#include "questionstyles/parts/TileStyle.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "core/Util.h"
#include "engine/tasks/Waits.h"

COMPONENT(DragTile)

void DragTile::MoveToPosition(int space) {
  index = space;
  if (IsAtHome()) FlyHome();
  else FlyTo(*parent->spaces[space]);
}

Ref<DragTile> TileStyle::AddTile(SceneObject& object, const std::string& value) {
  const Ref<DragTile> tile = object.Add<DragTile>();
  tile->parent = this;
  tile->value = value;
  tile->home = object.LocalPosition();
  tile->onDrag = {this, [this, tile] { OnTileDragged(*tile); }};
  tile->onDrop = {this, [this, tile] { DropTile(*tile); }};
  tile->onTap = {this, [this, tile] { TapTile(*tile); }};
  tile->onLanded = {this, [this, tile] { OnTileLanded(*tile); }};
  tiles.push_back(tile);
  return tile;
}

// Returns the index of the space with the shortest distance, or -1 if none is nearer than `maxDistance`.
static int IndexOfNearest(const std::vector<Ref<SceneObject>>& spaces, float maxDistance, const auto& distanceTo) {
  int nearest = -1;
  float shortestDistance = maxDistance;
  for (int i = 0; i < std::ssize(spaces); ++i) {
    const float distance = distanceTo(*spaces[i]);
    if (distance >= shortestDistance) continue;
    shortestDistance = distance;
    nearest = i;
  }
  return nearest;
}

int TileStyle::SpaceUnder(const DragTile& tile) const {
  constexpr float outOfReach = std::numeric_limits<float>::infinity();
  return IndexOfNearest(spaces, reach, [&](const SceneObject& space) {
    const bool overlaps = Util::Intersects(*tile.object, space);
    return overlaps ? Util::GetDistanceBetween(*tile.object, space) : outOfReach;
  });
}

int TileStyle::NearestSpace(Vec2 point, float maxDistance) const {
  return IndexOfNearest(spaces, maxDistance, [&](const SceneObject& space) {
    return Distance(space.Parent()->CanvasToLocal(point), space.LocalPosition());
  });
}

Ref<DragTile> TileStyle::TileIn(int space) const {
  for (const Ref<DragTile>& tile : tiles)
    if (tile->index == space) return tile;
  return {};
}

int TileStyle::FirstFreeSpace() const {
  for (int i = 0; i < std::ssize(spaces); ++i)
    if (!TileIn(i)) return i;
  return -1;
}

bool TileStyle::IsAnyTilePlaced() const {
  return std::ranges::any_of(tiles, [](const Ref<DragTile>& tile) { return !tile->IsAtHome(); });
}

void TileStyle::DropTile(DragTile& tile) {
  const int target = SpaceUnder(tile);
  const int freedSpace = tile.index;
  tile.index = -1;  // so that TileIn only finds other tiles
  if (target >= 0) {
    const Ref<DragTile> otherTile = TileIn(target);
    if (otherTile) DisplaceTile(*otherTile, freedSpace);
  }
  tile.MoveToPosition(target);
  OnTilesRearranged();
}

// Moves the tile into the first free space, or back home.
void TileStyle::TapTile(DragTile& tile) {
  const int target = tile.IsAtHome() ? FirstFreeSpace() : -1;
  tile.MoveToPosition(target);
  OnTilesRearranged();
}

std::vector<int> TileStyle::SpaceOfEachTile() const {
  std::vector<int> tileSpaces;
  for (const Ref<DragTile>& tile : tiles) tileSpaces.push_back(tile->index);
  return tileSpaces;
}

void TileStyle::MarkMistakes(int mistakeCount) {
  const bool isWaiting = WaitForCorrections(mistakeCount);
  if (isWaiting) return;
  MarkAnswer(mistakeCount == 0);
  if (ShouldShowMistake()) ShowMistake();
}

bool TileStyle::WaitForCorrections(int mistakeCount) {
  const bool hasFewerMistakes = mistakeCount < previousMistakeCount;
  previousMistakeCount = mistakeCount;
  if (mistakeCount == 0 || !hasFewerMistakes) return false;
  ShowMistakeOnceStopped();
  return true;
}

void TileStyle::ShowMistakeOnceStopped() {
  constexpr double timeForNextTile = 3;
  After(timeForNextTile, this, [this, oldSpaces = SpaceOfEachTile()] {
    const bool hasMovedTile = SpaceOfEachTile() != oldSpaces;
    if (hasMovedTile) return;

    // A tile keeps its space until it's dropped, so the child may be moving one right now.
    const bool isHoldingTile = std::ranges::any_of(tiles, [](const Ref<DragTile>& tile) { return tile->IsHeld(); });
    if (isHoldingTile) ShowMistakeOnceStopped();
    else ShowMistake();
  });
}
