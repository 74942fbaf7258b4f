// Base of QSAdd and QSAnat, in which the child spells a word by moving letter tiles into a row of spaces. The two only
// differ in their letters, and in what is in the row at the start.
//
// The letters can also be typed on a physical keyboard. Backspace takes the last letter out again.
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/Letters.h"
#include "questionstyles/parts/TileStyle.h"
#include "ui/buttons/CTAButton.h"

class LetterTiles : public TileStyle {
 public:
  Ref<SceneObject> spaceTemplate, tileTemplate, homeTemplate;
  Ref<SceneObject> border;      // around the row of spaces
  Ref<SceneObject> spaceLayer;  // the spaces; its origin is the middle of the row
  Ref<SceneObject> tileLayer;   // the tiles, and the placeholders where they start
  Ref<AnswerBox> answerBox;
  Ref<CTAButton> doneButton;  // disabled at the start, and while the row is empty
  float maxRowWidth = 0, maxTilesWidth = 0;

  void DoneButtonPressed();
  void Update() override;

  FIELDS(spaceTemplate, tileTemplate, homeTemplate, border, spaceLayer, tileLayer, answerBox, doneButton, maxRowWidth,
         maxTilesWidth)
  ACTIONS(DoneButtonPressed)

 protected:
  using Letters = std::vector<std::string>;
  static constexpr int maxTilesInOneRow = 5;
  Letters answer;

  void MakeTilesAndSpaces(Letters letters, int spaceCount);  // in random order
  static void UpdateShadow(DragTile& tile);                  // only tiles at home have a shadow

 private:
  float MakeTiles(const Letters& letters, Vec2 size);
  void MakeTile(const std::string& letter, Vec2 position, Vec2 size);
  void MakeSpaces(int count, Vec2 size, float scale);
  void EnlargeToFit(float tileScale, float widthOfTiles);
  bool IsCorrect() const;

  void DisplaceTile(DragTile& tile, int space) override { tile.MoveToPosition(space); }  // the two tiles swap places
  void OnTileDragged(DragTile& tile) override;
  void OnTileLanded(DragTile& tile) override;
  void OnTilesRearranged() override { doneButton->SetInteractable(IsAnyTilePlaced()); }

  void TypeLetter(const std::string& letter);
  void RemoveLastLetter();
};
