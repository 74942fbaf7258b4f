// A word is spelled with letter tiles in a row of spaces. What QSAdd and QSAnat have in common: they only differ in
// their letters, and in what stands in the row at the beginning.
//
// With a real keyboard the child types the letters; Backspace takes the last one out again.
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/TileStyle.h"
#include "ui/buttons/CTAButton.h"

class LetterTiles : public TileStyle {
 public:
  Ref<SceneObject> spaceTemplate, tileTemplate, homeTemplate;
  Ref<SceneObject> border;      // around the row of spaces
  Ref<SceneObject> spaceLayer;  // the middle of the row
  Ref<SceneObject> tileLayer;   // the tiles and their homes
  Ref<AnswerBox> answerBox;
  Ref<CTAButton> doneButton;  // off until a letter has been put in
  float widestRow = 0, widestTiles = 0;

  void DoneButtonPressed();
  void Update() override;

  FIELDS(spaceTemplate, tileTemplate, homeTemplate, border, spaceLayer, tileLayer, answerBox, doneButton, widestRow,
         widestTiles)
  ACTIONS(DoneButtonPressed)

 protected:
  using Letters = std::vector<std::string>;
  Letters answer;

  static Letters LettersOf(const std::string& word);
  static void AddRandomLetters(Letters& letters);
  void MakeTiles(Letters letters, int spaceCount);  // in changing order
  static void ShowLoose(DragTile& tile);            // at home it casts a shadow

 private:
  void MakeTile(const std::string& letter, Vec2 place, Vec2 size);
  void MakeSpace(Vec2 place, Vec2 size, float scale);
  void FitToSheet(float tileScale, float widthOfTiles);
  bool IsRight() const;

  void MakeRoom(DragTile& tile, int space) override { tile.MoveToPosition(space); }  // the two change places
  void OnDragged(DragTile& tile) override;
  void OnLanded(DragTile& tile) override;
  void OnMoved() override { doneButton->SetInteractable(IsAnyPlaced()); }

  void TypeLetter(const std::string& letter);
  void TakeLastOut();
};
