#include "questionstyles/puzzles/MazeStyle.h"

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"

COMPONENT(MazeTile)
COMPONENT(MazeStyle)

void MazeTile::SetOnPath(bool isOn) {
  const bool wasOn = cover->ActiveSelf();
  if (isOn == wasOn) return;
  const float shift = isOn ? 2 : -2;  // cells on the path look pressed
  TranslateLocally(*object, shift, -shift);
  cover->SetActive(isOn);
}

void MazeTile::SetColours(const Color& text, float pictureOpacity) {
  for (const Ref<TextGraphic>& label : content->GetAllInSubtree<TextGraphic>(true)) label->SetColor(text);
  content->GetInDirectChild<Image>()->SetOpacity(pictureOpacity);
}

// --- Building

void MazeStyle::Build(int columns, const std::vector<std::string>& contents) {
  across = columns;
  cells->SetColumns(columns);
  allTiles = {startTile};  // number 0
  for (const std::string& content : contents) AddCell(content);
  allTiles.push_back(endTile);
  LoadContent(*startTile->content, Terms::labelStart());
  LoadContent(*endTile->content, Terms::labelEnd());
  for (int index = 0; index < std::ssize(allTiles); ++index) {
    allTiles[index]->index = index;
    allTiles[index]->SetColours(BrandColor::Grey);
  }

  LayoutNow(*object);
  cells->SetEnabled(false);  // otherwise, the grid would undo the small shifts of pressed cells
  PlaceStartAndEnd();
  Util::SetFontSizeToSmallestInChildren(*cells->object);
}

void MazeStyle::AddCell(const std::string& content) {
  const Ref<MazeTile> tile = Duplicate(tileObject, cells->object.Get());
  tile->object->name = "Tile" + std::to_string(allTiles.size());
  LoadContent(*tile->content, content);
  allTiles.push_back(tile);
}

// Places the start and the end next to their cells, and scales everything to fit the board.
void MazeStyle::PlaceStartAndEnd() {
  constexpr float gap = 20, margin = 28;
  SceneObject& start = *startTile->object;
  SceneObject& end = *endTile->object;
  const SceneObject& firstCell = *allTiles[1]->object;
  const SceneObject& lastCell = *allTiles[allTiles.size() - 2]->object;

  const Vec2 offset((firstCell.Width() + start.Width()) / 2 + gap, 0);
  start.SetLocalPosition(firstCell.LocalPosition() - offset);
  end.SetLocalPosition(lastCell.LocalPosition() + offset);

  const Vec2 needed = end.LocalPosition() - start.LocalPosition() + end.Size();
  const Vec2 available = answerBox->object->Size() - Vec2(margin, margin) * 2;
  cells->object->SetScale(std::min({1.f, available.x / needed.x, available.y / needed.y}));
}

// --- Drawing

static Ref<MazeTile> TileOf(const Ref<SceneObject>& touched) {
  return touched ? touched->GetInParents<MazeTile>() : Ref<MazeTile>();
}

// Begins with the cell where the finger went down, because a quick finger has already left it. If that's the start of
// the maze, clears the previous path, which is still there in the placement test.
void MazeStyle::OnBeginDrag(const PointerEvent& event) {
  constexpr int firstCell = 1;
  const Ref<MazeTile> pressedTile = TileOf(Input::TopmostObjectAt(event.pressPosition));
  const bool isAtStart = pressedTile && pressedTile->index <= firstCell;
  if (isAtStart) tileStack.clear();
  ExtendOrShortenPath(pressedTile);
}
void MazeStyle::OnDrag(const PointerEvent& event) { ExtendOrShortenPath(TileOf(event.hit)); }

bool MazeStyle::IsOnPath(int index) const { return std::ranges::count(tileStack, index); }

// Adds the tile if it's next to the end of the path. If it's already on the path, the path ends there again.
void MazeStyle::ExtendOrShortenPath(const Ref<MazeTile>& tile) {
  if (!IsInteractionEnabled()) return;
  if (tile && IsOnPath(tile->index)) {
    const auto newEnd = std::ranges::find(tileStack, tile->index);
    tileStack.erase(newEnd + 1, tileStack.end());
  } else if (tile && CanFollowPath(tile->index)) {
    tileStack.push_back(tile->index);
  }
  if (!tileStack.empty()) HighlightPath();
}

// Only compares numbers, so the last cell of a row and the first cell of the next one count as neighbours, too. That
// does no harm, because no correct path has both.
bool MazeStyle::CanFollowPath(int index) const {
  if (tileStack.empty()) return true;
  const int step = std::abs(index - tileStack.back());
  return step == 1 || step == across;
}

void MazeStyle::HighlightPath() {
  const Color black(0, 0, 0, 1);
  for (const Ref<MazeTile>& tile : allTiles) {
    const bool isOn = IsOnPath(tile->index);
    const bool isStartOrEnd = tile == startTile || tile == endTile;
    const float opacity = isOn ? 1 : 0.4f;
    tile->SetOnPath(isOn);
    if (isStartOrEnd) tile->SetColours(isOn ? black : BrandColor::Grey);
    else tile->SetColours(black.WithAlpha(opacity), opacity);
  }
}

// The path may begin at the start or at the first cell, and may also leave out the end.
bool MazeStyle::IsCorrect() const {
  constexpr int firstCell = 1;
  for (int index = firstCell; index < endTile->index; ++index) {
    const bool belongsOnPath = std::ranges::count(correctPath, index) > 0;
    if (IsOnPath(index) != belongsOnPath) return false;
  }
  return tileStack.front() <= firstCell;
}

// Doesn't count unfinished paths and cancelled touches as mistakes.
void MazeStyle::OnEndDrag(const PointerEvent& event) {
  constexpr size_t minPathLength = 6;  // no correct path is shorter
  if (tileStack.empty() || !IsInteractionEnabled()) return;
  const bool isCorrect = IsCorrect();
  const bool isLongEnough = tileStack.size() >= minPathLength;
  const bool isMarked = isLongEnough && (isCorrect || !event.isCancelled);
  if (isMarked) MarkAnswer(isCorrect);
  const bool pathStays = isCorrect || InAssessment();
  if (pathStays) return;

  if (isMarked) answerBox->ShowMistake();
  ClearPath();
}

void MazeStyle::ClearPath() {
  tileStack.clear();
  for (const Ref<MazeTile>& tile : allTiles) {
    tile->SetOnPath(false);
    tile->SetColours(BrandColor::Grey);
  }
}
