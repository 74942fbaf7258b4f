#include "questionstyles/puzzles/MazeStyle.h"

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/input/CancelledTouches.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"

COMPONENT(MazeTile)
COMPONENT(MazeStyle)

void MazeTile::SetOnPath(bool isOn) {
  if (isOn == cover->ActiveSelf()) return;
  const float pressed = isOn ? 2 : -2;
  TranslateLocally(*object, pressed, -pressed);
  cover->SetActive(isOn);
}

void MazeTile::SetColours(const Color& text, float pictureOpacity) {
  for (const Ref<TextGraphic>& label : content->GetAllInSubtree<TextGraphic>(true)) label->SetColor(text);
  content->GetInDirectChild<Image>()->SetOpacity(pictureOpacity);
}

// --- Building

void MazeStyle::Build(int columns, int rows, const std::vector<std::string>& pathContents,
                      const std::vector<std::string>& others) {
  across = columns;
  cells->SetColumns(columns);
  allTiles = {startTile};
  size_t nextOnPath = 0, nextOther = 0;
  for (int index = 1; index <= columns * rows; ++index) {
    Ref<MazeTile> tile = Duplicate(tileObject, cells->object.Get());
    tile->object->name = "Tile" + std::to_string(index);
    const bool isOnPath = std::ranges::count(correctPath, index);
    const std::vector<std::string>& contents = isOnPath ? pathContents : others;
    const size_t next = isOnPath ? nextOnPath++ : nextOther++;
    if (next < contents.size()) LoadContent(*tile->content, contents[next]);
    allTiles.push_back(tile);
  }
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

// Places the start and the end next to their cells, and scales everything to fit the board.
void MazeStyle::PlaceStartAndEnd() {
  constexpr float gap = 20, margin = 28;
  const SceneObject &first = *allTiles[1]->object, &last = *allTiles[allTiles.size() - 2]->object;
  const Vec2 aside((first.Width() + startTile->object->Width()) / 2 + gap, 0);
  startTile->object->SetLocalPosition(first.LocalPosition() - aside);
  endTile->object->SetLocalPosition(last.LocalPosition() + aside);

  const Vec2 all = endTile->object->LocalPosition() - startTile->object->LocalPosition() + endTile->object->Size();
  const Vec2 room = answerBox->object->Size() - Vec2(margin, margin) * 2;
  cells->object->SetScale(std::min({1.f, room.x / all.x, room.y / all.y}));
}

// --- Drawing

static Ref<MazeTile> TileOf(const Ref<SceneObject>& touched) {
  return touched ? touched->GetInParents<MazeTile>() : Ref<MazeTile>();
}

// Begins with the cell where the finger went down, because a quick finger has already left it. If that's the start of
// the maze, clears the previous path, which is still there in the placement test.
void MazeStyle::OnBeginDrag(const PointerEvent& event) {
  const Ref<MazeTile> first = TileOf(Input::TopmostObjectAt(event.pressPosition));
  if (first && first->index <= 1) tileStack.clear();
  ExtendOrShortenPath(first);
}
void MazeStyle::OnDrag(const PointerEvent& event) { ExtendOrShortenPath(TileOf(event.hit)); }

bool MazeStyle::IsOnPath(int index) const { return std::ranges::count(tileStack, index); }

void MazeStyle::ExtendOrShortenPath(const Ref<MazeTile>& tile) {
  if (!IsInteractionEnabled()) return;
  if (tile) {
    const int step = tileStack.empty() ? 1 : std::abs(tile->index - tileStack.back());
    if (IsOnPath(tile->index)) tileStack.erase(std::ranges::find(tileStack, tile->index) + 1, tileStack.end());
    else if (step == 1 || step == across) tileStack.push_back(tile->index);
  }
  if (!tileStack.empty()) HighlightPath();
}

void MazeStyle::HighlightPath() {
  const Color black(0, 0, 0, 1);
  for (const Ref<MazeTile>& tile : allTiles) {
    const bool isOn = IsOnPath(tile->index);
    const float opacity = isOn ? 1 : 0.4f;
    tile->SetOnPath(isOn);
    if (tile == startTile || tile == endTile) tile->SetColours(isOn ? black : BrandColor::Grey);
    else tile->SetColours(black.WithAlpha(opacity), opacity);
  }
}

bool MazeStyle::IsCorrect() const {
  for (int index = 1; index < endTile->index; ++index)
    if (IsOnPath(index) != (std::ranges::count(correctPath, index) > 0)) return false;
  return tileStack.front() <= 1;
}

void MazeStyle::OnEndDrag(const PointerEvent& event) {
  if (tileStack.empty() || !IsInteractionEnabled()) return;
  const bool isCorrect = IsCorrect(), isMarked = tileStack.size() > 5 && (isCorrect || !Input::IsCancelled(event));
  if (isMarked) submitStatus = isCorrect ? 1 : -1;
  if (isCorrect || InAssessment()) return;

  if (isMarked) answerBox->ShowMistake();
  tileStack.clear();
  for (const Ref<MazeTile>& tile : allTiles) {
    tile->SetOnPath(false);
    tile->SetColours(BrandColor::Grey);
  }
}
