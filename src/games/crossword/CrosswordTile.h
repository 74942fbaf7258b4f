// The cells of the crossword, and the letters that are dragged onto them.
#pragma once

#include "engine/animation/Emitter.h"
#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/text/Text.h"

class Crossword;
class CrosswordTile;

class CrosswordBoardSpace : public Component {
 public:
  Ref<Image> background, border;
  Ref<Text> clueNumber, label;

  bool active = true;  // can accept a tile
  Ref<CrosswordTile> currentCrosswordTile;

  void Hold(const Ref<CrosswordTile>& tile);  // null frees the space

  FIELDS(background, border, clueNumber, label)
};

// A letter in the tray. It can be dragged away from its home, which is the parent object. On the board, the tile is
// invisible, because the cell shows its letter.
class CrosswordTile : public Component,
                      public HandlesPointerDown,
                      public HandlesPointerClick,
                      public HandlesBeginDrag,
                      public HandlesDrag,
                      public HandlesEndDrag {
 public:
  Ref<Text> label;
  Ref<Image> background;
  Ref<Group> look;

  Ref<Crossword> crossword;
  Ref<CrosswordBoardSpace> currentBoardSpace;
  char32_t letter = 0;
  bool interactable = true;  // false while a hint needs other letters
  bool isCorrect = false;    // in the right cell

  Ref<CrosswordBoardSpace> GetClosestBoardSpace() const;  // only looks at free spaces
  void MoveToBoardSpace(const Ref<CrosswordBoardSpace>& space);
  void MoveToInitialPosition();

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(label, background, look)

 private:
  Vec2 dragOffset;

  bool CanMove() const;
  void LeaveBoardSpace();
};
