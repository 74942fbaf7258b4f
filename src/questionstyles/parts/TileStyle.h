// Base of the styles in which tiles belong into spaces. The child drags a tile there, or taps it:
//
//   class QSOrdering : public TileStyle {
//     void LoadQuestion(…) override { … spaces.push_back(space); AddTile(*tileObject, value); … }
//     void OnMoved() override { CheckAnswer(); }   // after every move of the child
//   };
//
// Tiles and spaces need an overlap area.
#pragma once

#include <string>
#include <vector>

#include "questionstyles/QuestionStyle.h"
#include "ui/DraggedPiece.h"

class TileStyle;

// Flies into its space, or home, when it is let go. On its way it takes no touch.
class DragTile : public DraggedPiece {
 public:
  Ref<TileStyle> parent;
  std::string value;
  int index = -1;  // the space that it lies in; -1: it is at home

  bool IsAtHome() const { return index < 0; }
  void MoveToPosition(int space);
};

class TileStyle : public QuestionStyle {
 public:
  std::vector<Ref<DragTile>> tiles;
  std::vector<Ref<SceneObject>> spaces;  // from left to right

  // The nearest space below the tile, or -1.
  virtual int SpaceUnder(const DragTile& tile) const;
  int FirstFreeSpace() const;  // -1: none
  Ref<DragTile> TileIn(int space) const;
  void DropTile(DragTile& tile);
  void TapTile(DragTile& tile);
  bool IsAnyPlaced() const;

 protected:
  float reach = 1000;  // how far from a space, in world units, a tile can be dropped

  // Nearer than `within` to a point of the canvas, in the units of the spaces' parent; or -1.
  int NearestSpace(Vec2 point, float within) const;
  // Makes the object a tile, which has its home where it stands.
  Ref<DragTile> AddTile(SceneObject& tile, const std::string& value);
  // Another tile was dropped on this one. It came from `space`, or from home.
  virtual void MakeRoom(DragTile& tile, int space) { tile.MoveToPosition(-1); }
  virtual void OnDragged(DragTile& tile) {}
  virtual void OnLanded(DragTile& tile) {}
  virtual void OnMoved() {}
  // Asked whenever every tile or space is filled. Who mends a mistake does so tile by tile: with fewer mistakes than
  // the last time, but some left, it is no new answer. Only a child who stops there is shown that some are left.
  bool IsMending(int mistakes);
  virtual void ShowMistake() {}

 private:
  int mistakesBefore = 0;

  std::vector<int> FilledSpaces() const;  // by tile
};
