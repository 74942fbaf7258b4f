// The child drags marks or words into a paragraph that does not show where they are missing: every blank is a gap.
//
// Texts: `a` is the paragraph, "Yes{/,} it is raining{/.}". A slash means that there is no blank on that side.
#pragma once

#include "questionstyles/gaps/TileRack.h"

class QSCursor : public TileRack {
 public:
  Ref<SceneObject> cursor;  // stands in the gap that the held tile would go into

  void LoadQuestion(const Question& questionData) override;
  int SpaceUnder(const DragTile& tile) const override;

  FIELDS(cursor)

 private:
  std::vector<std::string> idealValues;  // for each gap its piece with the blanks around it, or one blank
  std::string finalText;                 // the answer without blanks

  std::string Content(int gap) const;
  std::string Filling(int gap) const override;
  bool IsRight() const override;
  void PositionSpaces() override;
  int RoomBeside(int gap, int side, const DragTile& tile) const;
  void MakeRoom(DragTile& tile, int space) override;
  void OnDragged(DragTile& tile) override;
  void GiveToNearestTile(const PointerEvent& event);
};
