#include "questionstyles/sorting/ZoneStyle.h"

#include <utility>

#include "core/helpers/ListQueries.h"
#include "questionstyles/sorting/Spread.h"

Ref<DragTile> ZoneStyle::AddZoneTile(SceneObject& tileObject, const std::string& value) {
  Ref<DragTile> tile = AddTile(tileObject, value);
  tile->onDrop = {this, [this, tile] { Drop(*tile); }};
  tile->onTap = nullptr;
  return tile;
}

// Picking a tile up and putting it back changes nothing, so don't count the same mistake again.
void ZoneStyle::Drop(DragTile& tile) {
  const int cameFrom = std::exchange(tile.index, -1);
  if (int zone = SpaceUnder(tile); zone >= 0 && HasRoomIn(zone)) tile.index = zone;
  UpdateTiles();
  if (tile.index != cameFrom) CheckAnswer();
}

std::vector<Ref<DragTile>> ZoneStyle::TilesIn(int zone) const {
  return ListQuery::OrderBy(ListQuery::Where(tiles, [zone](const Ref<DragTile>& tile) { return tile->index == zone; }),
                            [](const Ref<DragTile>& tile) { return tile->object->SiblingIndex(); });
}

void ZoneStyle::UpdateTiles() {
  for (int zone = -1; zone < std::ssize(spaces); ++zone) {
    const std::vector<Ref<DragTile>> inZone = TilesIn(zone);
    for (int rank = 0; rank < std::ssize(inZone); ++rank) {
      DragTile& tile = *inZone[rank];
      const Vec2 place = tile.IsAtHome() ? *tile.home : PositionInZone(tile, rank, int(inZone.size()));
      if (!tile.IsHeld() && (tile.IsFlying() || Distance(tile.object->LocalPosition(), place) > 0.5f))
        tile.FlyTo(place);
    }
  }
}

Vec2 ZoneStyle::PositionInZone(const DragTile& tile, int rank, int count) const {
  const SceneObject &inside = *spaces[tile.index]->Find("inside"), &layer = *tile.object->Parent();
  const Vec2 room = inside.ConvertDirectionTo(layer, inside.Size()), size = tile.object->Size() * tile.object->Scale();
  return inside.ConvertPointTo(layer, inside.LocalRect().Centre()) + OffsetInZone(rank, count, room, size);
}

Vec2 ZoneStyle::OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const {
  return {OffsetInZoneAlongAxis(rank, count, room.x, tileSize.x), 0};
}
