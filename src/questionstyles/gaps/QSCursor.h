// The child drags punctuation marks or words into a paragraph that doesn't show where they're missing: every space is a
// gap.
//
// Question fields: `a` is the paragraph, "Yes{/,} it is raining{/.}". A slash means that there's no space on that side.
#pragma once

#include "questionstyles/gaps/GapText.h"
#include "questionstyles/gaps/TileRack.h"

class QSCursor : public TileRack {
 public:
  Ref<SceneObject> cursor;  // marks the gap that the dragged tile would go into

  void LoadQuestion(const Question& questionData) override;
  int SpaceUnder(const DragTile& tile) const override;

  FIELDS(cursor)

 private:
  // What belongs in each gap: a piece with the spaces around it, or just a space.
  std::vector<std::string> correctPieces;
  std::string finalText;  // the answer without spaces

  std::vector<std::string> AddGaps(const GapText& text);
  void AddGap(const std::string& correctPiece);
  void AddWords(const std::string& text);
  bool EndsWithGap() const { return !correctPieces.empty() && paragraph->between.back().empty(); }
  std::string TextWithoutSpaces(const std::vector<std::string>& pieces) const;
  std::string Content(int gap) const;
  std::string Filling(int gap) const override;
  bool IsCorrect() const override;
  void PositionSpaces() override;
  bool IsFreeFor(const DragTile& tile, int gap) const;
  std::optional<int> FreeNeighbourGap(int gap, int side, const DragTile& tile) const;
  void DisplaceTile(DragTile& tile, int freedGap) override;
  void OnTileDragged(DragTile& tile) override;
  void ShowCursorUnder(const DragTile& tile);
  void ForwardToNearestTile(const PointerEvent& event);
};
