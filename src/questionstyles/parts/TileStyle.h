// Base of the styles in which the child drags or taps tiles to move them into spaces:
//
//   class QSOrdering : public TileStyle {
//     void LoadQuestion(…) override { … spaces.push_back(space); AddTile(*tileObject, value); … }
//     void OnTilesRearranged() override { CheckAnswer(); }   // after every move of the child
//   };
//
// Unless the style overrides SpaceUnder, tiles and spaces need an `area`, which is used to tell whether they overlap.
#pragma once

#include <string>
#include <vector>

#include "questionstyles/QuestionStyle.h"
#include "ui/DraggablePiece.h"

class TileStyle;

// When dropped, a tile flies into its space or back home. By default, it ignores touches on the way.
class DragTile : public DraggablePiece {
 public:
  Ref<TileStyle> parent;
  std::string value;
  int index = -1;  // the space this tile is in, or -1 if it's at home

  bool IsAtHome() const { return index < 0; }
  void MoveToPosition(int space);
};

class TileStyle : public QuestionStyle {
 public:
  std::vector<Ref<DragTile>> tiles;
  std::vector<Ref<SceneObject>> spaces;  // in reading order

  // Returns the nearest space that the tile overlaps, or -1.
  virtual int SpaceUnder(const DragTile& tile) const;
  int FirstFreeSpace() const;  // -1 if there's none
  Ref<DragTile> TileIn(int space) const;
  void DropTile(DragTile& tile);
  void TapTile(DragTile& tile);
  bool IsAnyTilePlaced() const;

 protected:
  float reach = 1000;  // how far from a space, in world units, a tile can be dropped

  // Returns the space nearest to a canvas point, or -1 if they're all farther away than `maxDistance`, in units of the
  // spaces' parent.
  int NearestSpace(Vec2 point, float maxDistance) const;
  // Turns the object into a tile, with its current position as its home.
  Ref<DragTile> AddTile(SceneObject& tile, const std::string& value);
  // Called when another tile is dropped on this one. The other tile came from `freedSpace`, or from home if that is -1.
  virtual void DisplaceTile(DragTile& tile, int freedSpace) { tile.MoveToPosition(-1); }
  virtual void OnTileDragged(DragTile& tile) {}
  virtual void OnTileLanded(DragTile& tile) {}
  virtual void OnTilesRearranged() {}
  // Call this whenever all tiles are placed or all spaces are filled. Returns true if some mistakes are left, but fewer
  // than last time. The child is then probably correcting them one by one, so don't mark this as a new answer. If they
  // then stop for three seconds, calls ShowMistake.
  bool WaitForCorrections(int mistakeCount);
  // Marks the answer and shows if it's wrong, unless the child is still correcting it.
  void MarkMistakes(int mistakeCount);
  virtual void ShowMistake() {}

 private:
  int previousMistakeCount = 0;

  std::vector<int> SpaceOfEachTile() const;  // -1 for tiles at home
  void ShowMistakeOnceStopped();
};
