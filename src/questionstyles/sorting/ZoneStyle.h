// Base of the styles in which the child sorts tiles into zones. The zones are the `spaces` of TileStyle, but each can
// hold many tiles. All zones are copies of the template SortingZone.
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "questionstyles/parts/TileStyle.h"

class SortingZone : public Component {
 public:
  Ref<Graphic> topFill;  // behind the caption
  Ref<SceneObject> caption;
  Ref<SceneObject> inside;  // the tiles are spread over this area

  FIELDS(topFill, caption, inside)
};

class ZoneStyle : public TileStyle {
 public:
  // Returns the tiles in drawing order, so the one that was touched last comes last.
  std::vector<Ref<DragTile>> TilesIn(int zone) const;
  void UpdateTiles();              // makes every tile fly to its place
  virtual void CheckAnswer() = 0;  // called after every drop that moves a tile into or out of a zone

 protected:
  // Turns the object into a tile, with its current position as its home. Tapping it does nothing.
  Ref<DragTile> AddZoneTile(SceneObject& tile, const std::string& value);
  bool AreAllTilesPlaced() const { return TilesIn(-1).empty(); }
  // Returns a tile's offset from the centre of the zone's inside. By default, the tiles are in one row.
  virtual Vec2 OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const;
  // The same along one axis. The tiles are next to each other, and only overlap if there isn't enough room.
  static float OffsetInZoneAlongAxis(int rank, int count, float room, float tileSize);
  virtual bool HasRoomIn(int zone) const { return true; }

 private:
  void Drop(DragTile& tile);
  Vec2 PositionInZone(const DragTile& tile, int rank, int count) const;
};
