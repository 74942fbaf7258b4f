// A grid of cells through which the child draws a path with a finger. The answer is marked when the finger lifts.
//
// Cells are numbered from 1 at the bottom left, row by row upwards. The start is 0, and the end comes after the last
// cell.
#pragma once

#include "engine/input/Pointer.h"
#include "engine/ui/Groups.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"

class MazeTile : public Component {
 public:
  Ref<SceneObject> cover;  // shown on cells that are on the path
  Ref<SceneObject> content;
  int index = 0;

  void SetOnPath(bool isOn);
  void SetColours(const Color& text, float pictureOpacity = 1);

  FIELDS(cover, content)
};

class MazeStyle : public QuestionStyle, public HandlesBeginDrag, public HandlesDrag, public HandlesEndDrag {
 public:
  Ref<MazeTile> tileObject, startTile, endTile;
  Ref<Grid> cells;
  Ref<AnswerBox> answerBox;

  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(tileObject, startTile, endTile, cells, answerBox)

 protected:
  std::vector<int> correctPath;  // it only leads right and up

  // `contents` has the content of each cell, in the order of their numbers.
  void Build(int columns, const std::vector<std::string>& contents);

 private:
  std::vector<Ref<MazeTile>> allTiles;  // the start, all cells and the end, indexed by cell number
  std::vector<int> tileStack;           // the path drawn so far
  int across = 0;

  void AddCell(const std::string& content);
  void PlaceStartAndEnd();
  void ExtendOrShortenPath(const Ref<MazeTile>& tile);
  void HighlightPath();
  void ClearPath();
  bool CanFollowPath(int index) const;
  bool IsOnPath(int index) const;
  bool IsCorrect() const;
};
