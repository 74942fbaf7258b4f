#include "questionstyles/sorting/ZoneStyle.h"

#include <algorithm>
#include <utility>

#include "core/helpers/ListQueries.h"

COMPONENT(SortingZone)

Ref<DragTile> ZoneStyle::AddZoneTile(SceneObject& tileObject, const std::string& value) {
  Ref<DragTile> tile = AddTile(tileObject, value);
  tile->onDrop = {this, [this, tile] { Drop(*tile); }};
  tile->onTap = nullptr;
  return tile;
}

void ZoneStyle::Drop(DragTile& tile) {
  const int previousZone = tile.index;
  tile.index = -1;  // so that the tile doesn't take up room in its old zone
  const int zone = SpaceUnder(tile);
  if (zone >= 0 && HasRoomIn(zone)) tile.index = zone;
  UpdateTiles();
  // Picking a tile up and putting it back changes nothing, so don't count the same mistake again.
  if (tile.index != previousZone) CheckAnswer();
}

std::vector<Ref<DragTile>> ZoneStyle::TilesIn(int zone) const {
  auto isInZone = [zone](const Ref<DragTile>& tile) { return tile->index == zone; };
  auto drawingOrder = [](const Ref<DragTile>& tile) { return tile->object->SiblingIndex(); };
  return ListQuery::OrderBy(ListQuery::Where(tiles, isInZone), drawingOrder);
}

static void FlyIfElsewhere(DragTile& tile, Vec2 target) {
  const bool isElsewhere = tile.IsFlying() || Distance(tile.object->LocalPosition(), target) > 0.5f;
  if (isElsewhere && !tile.IsHeld()) tile.FlyTo(target);
}

void ZoneStyle::UpdateTiles() {
  constexpr int home = -1;
  for (const Ref<DragTile>& tile : TilesIn(home)) FlyIfElsewhere(*tile, *tile->home);
  for (int zone = 0; zone < std::ssize(spaces); ++zone) {
    const std::vector<Ref<DragTile>> zoneTiles = TilesIn(zone);
    const int count = int(zoneTiles.size());
    for (int rank = 0; rank < count; ++rank) {
      DragTile& tile = *zoneTiles[rank];
      FlyIfElsewhere(tile, PositionInZone(tile, rank, count));
    }
  }
}

Vec2 ZoneStyle::PositionInZone(const DragTile& tile, int rank, int count) const {
  const SceneObject& inside = *spaces[tile.index]->Get<SortingZone>()->inside;
  const SceneObject& tileLayer = *tile.object->Parent();
  const Vec2 centre = inside.ConvertPointTo(tileLayer, inside.LocalRect().Centre());
  const Vec2 room = inside.ConvertDirectionTo(tileLayer, inside.Size());
  const Vec2 tileSize = tile.object->Size() * tile.object->Scale();
  return centre + OffsetInZone(rank, count, room, tileSize);
}

Vec2 ZoneStyle::OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const {
  return {OffsetInZoneAlongAxis(rank, count, room.x, tileSize.x), 0};
}

float ZoneStyle::OffsetInZoneAlongAxis(int rank, int count, float room, float tileSize) {
  if (count < 2) return 0;
  const float distance = std::clamp((room - tileSize) / float(count - 1), 0.f, tileSize + 8);
  return (float(rank) - float(count - 1) / 2) * distance;
}
