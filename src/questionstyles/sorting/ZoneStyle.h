// Base of the styles in which tiles are sorted into zones. Its `spaces` are the zones, and each holds many tiles. A
// zone needs an overlap area and a child "inside", over which its tiles are spread.
#pragma once

#include "questionstyles/parts/TileStyle.h"

class ZoneStyle : public TileStyle {
 public:
  // As they are drawn: the one that was touched last comes last.
  std::vector<Ref<DragTile>> TilesIn(int zone) const;
  void UpdateTiles();              // every tile flies to its place
  virtual void CheckAnswer() = 0;  // after every drop that changes a zone

 protected:
  // Makes the object a tile, which has its home where it stands. A tap does nothing.
  Ref<DragTile> AddZoneTile(SceneObject& tile, const std::string& value);
  bool AreAllPlaced() const { return TilesIn(-1).empty(); }
  // From the middle of the inside. Unless a style knows better: in one row.
  virtual Vec2 OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const;
  virtual bool HasRoomIn(int zone) const { return true; }

 private:
  void Drop(DragTile& tile);
  Vec2 PlaceInZone(const DragTile& tile, int rank, int count) const;
};
