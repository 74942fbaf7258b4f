// The child sorts tiles into two boxes, by dragging a tile, or by tapping first the tile and then the box.
//
// Question fields: `a` and `b` each have a category with its colour and its values, "Even{blue}|2,4". Or `a` has both
// categories, separated by a bar.
#pragma once

#include "engine/ui/Groups.h"
#include "questionstyles/sorting/ZoneStyle.h"

class QSSorting : public ZoneStyle {
 public:
  Ref<SceneObject> tileObject;   // a template
  Ref<SortingZone> spaceObject;  // a template
  Ref<SceneObject> spaceFields;
  Ref<Grid> tileFields;
  Ref<SceneObject> raycastImage;  // the empty background

  void LoadQuestion(const Question& questionData) override;
  int SpaceUnder(const DragTile& tile) const override;
  void CheckAnswer() override;
  void TileClicked(const Ref<DragTile>& tile);
  void SetSpace(int space);  // moves the selected tile there
  void ResetSelectedTile();  // moves the selected tile home
  // Makes spaces and hyphens non-breaking, so that a calculation isn't split over two lines.
  static std::string ReplaceLineBreakingCharacters(const std::string& input);

  FIELDS(tileObject, spaceObject, spaceFields, tileFields, raycastImage)

 private:
  std::array<std::vector<std::string>, 2> tileValues;  // the values that belong in each box
  Ref<DragTile> selectedTile;
  Color borderColor;
  bool hasGaps = false;  // wrong tiles are flying home

  void AddBox(int index, const std::string& category);
  void MakeTiles(std::vector<std::string> values);
  void SetUpGrid(const std::vector<std::string>& values);
  void SetUpTile(SceneObject& tile, const std::string& value);
  void SetSelected(const Ref<DragTile>& tile, bool selected);
  void PaintTile(SceneObject& tile, bool selected) const;
  size_t TilesInFullBox() const;
  bool HasRoomIn(int zone) const override;
  Vec2 OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const override;
  void OnTileLanded(DragTile& tile) override;
};
