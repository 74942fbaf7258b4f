// Base of the styles in which the child drags tiles from a rack into the gaps of a paragraph. A tile in a gap is
// invisible, because the gap shows its word, but it can still be picked up again.
#pragma once

#include "questionstyles/gaps/GapParagraph.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/TileStyle.h"
#include "ui/buttons/CTAButton.h"

class TileRack : public TileStyle {
 public:
  Ref<GapParagraph> paragraph;
  Ref<SceneObject> tileLayer;  // as wide as a row of tiles can be
  Ref<SceneObject> spaceTemplate, tileTemplate, homeTemplate;
  Ref<AnswerBox> answerBox;
  Ref<CTAButton> doneButton;  // disabled while no tile is in a gap
  float rowStep = 100;

  void CheckAnswer();
  int SpaceUnder(const DragTile& tile) const override;

  FIELDS(paragraph, tileLayer, spaceTemplate, tileTemplate, homeTemplate, answerBox, doneButton, rowStep)
  ACTIONS(CheckAnswer)

 protected:
  using Rows = std::vector<std::vector<Ref<DragTile>>>;
  static constexpr float gapDropDistance = 150;

  // Creates the gaps and the tiles. The paragraph must already have its text and font size.
  void Build(const std::vector<std::string>& tileValues);
  virtual Rows ArrangeInRows(const std::vector<Ref<DragTile>>& shuffled) const;
  bool FitsRack(const std::vector<Ref<DragTile>>& row) const;

  virtual std::string Filling(int gap) const = 0;  // returns the gap's filling for GapParagraph::Show
  virtual std::string EmptyGapWord(int gap) const { return ""; }
  virtual bool IsCorrect() const = 0;
  // Returns true if each answer is in its gap, or flying there.
  bool AreAnswersPlaced(const std::vector<std::string>& answers) const;
  virtual void PositionSpaces();

 private:
  void MakeTile(const std::string& value);
  void FitTileToText(SceneObject& tile, Text& label) const;
  void PositionTiles();
  void PositionRow(const std::vector<Ref<DragTile>>& row, float y);
  void UpdateSpace(int gap);
  void UpdateLook(const DragTile& tile);

  void DisplaceTile(DragTile& tile, int space) override { tile.MoveToPosition(space); }
  void OnTilesRearranged() override;
  void OnTileLanded(DragTile&) override { PositionSpaces(); }
};
