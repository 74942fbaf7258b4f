#include "questionstyles/parts/TileStyle.h"

#include <algorithm>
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
  Ref<DragTile> tile = object.Add<DragTile>();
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

int TileStyle::SpaceUnder(const DragTile& tile) const {
  int nearest = -1;
  float shortest = reach;
  for (int i = 0; i < std::ssize(spaces); ++i) {
    float distance = Util::GetDistanceBetween(*tile.object, *spaces[i]);
    if (distance >= shortest || !Util::Intersects(*tile.object, *spaces[i])) continue;
    nearest = i;
    shortest = distance;
  }
  return nearest;
}

int TileStyle::NearestSpace(Vec2 point, float maxDistance) const {
  int nearest = -1;
  for (int i = 0; i < std::ssize(spaces); ++i) {
    float distance = Distance(spaces[i]->Parent()->CanvasToLocal(point), spaces[i]->LocalPosition());
    if (distance >= maxDistance) continue;
    nearest = i;
    maxDistance = distance;
  }
  return nearest;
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
  int target = SpaceUnder(tile), cameFrom = tile.index;
  tile.index = -1;
  if (Ref<DragTile> other = target < 0 ? Ref<DragTile>() : TileIn(target)) DisplaceTile(*other, cameFrom);
  tile.MoveToPosition(target);
  OnTilesRearranged();
}

void TileStyle::TapTile(DragTile& tile) {
  tile.MoveToPosition(tile.IsAtHome() ? FirstFreeSpace() : -1);
  OnTilesRearranged();
}

std::vector<int> TileStyle::SpaceOfEachTile() const {
  std::vector<int> filled;
  for (const Ref<DragTile>& tile : tiles) filled.push_back(tile->index);
  return filled;
}

bool TileStyle::IsStillCorrecting(int mistakeCount) {
  constexpr double timeForNextTile = 3;
  const int before = std::exchange(previousMistakeCount, mistakeCount);
  if (mistakeCount == 0 || mistakeCount >= before) return false;
  After(timeForNextTile, this, [this, filled = SpaceOfEachTile()] {
    if (filled == SpaceOfEachTile()) ShowMistake();
  });
  return true;
}
