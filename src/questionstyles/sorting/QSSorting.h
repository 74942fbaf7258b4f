// The child sorts tiles into two boxes: by dragging, or by a tap on a tile and then on a box.
//
// Texts: `a` and `b` are a category each, "Even{blue}|2,4"; or both stand in `a`, one after the other.
#pragma once

#include "questionstyles/sorting/ZoneStyle.h"

class QSSorting : public ZoneStyle {
 public:
  Ref<SceneObject> spaceObject, tileObject;  // one of each, to copy
  Ref<SceneObject> raycastImage;             // the empty ground

  void LoadQuestion(const Question& questionData) override;
  int SpaceUnder(const DragTile& tile) const override;
  void CheckAnswer() override;
  void TileClicked(const Ref<DragTile>& tile);
  void SetSpace(int space);  // the selected tile goes there
  void ResetSelectedTile();  // it goes home
  // So that a sum is not broken over two lines.
  static std::string ReplaceLineBreakingCharacters(const std::string& input);

  FIELDS(spaceObject, tileObject, raycastImage)

 private:
  std::array<std::vector<std::string>, 2> tileValues;  // by box
  Ref<DragTile> selectedTile;
  Color borderColor;
  bool hasGaps = false;  // wrong tiles are on their way home

  void AddBox(int index, const std::string& category);
  void MakeTiles(std::vector<std::string> values);
  void SetUpTile(SceneObject& tile, const std::string& value);
  void SetSelected(const Ref<DragTile>& tile, bool selected);
  bool HasRoomIn(int zone) const override;
  Vec2 OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const override;
  void OnLanded(DragTile& tile) override;
};
