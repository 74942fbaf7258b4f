#include "questionstyles/jigsaw/QSJigsaw.h"

#include <algorithm>
#include <numeric>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/ui/Layout.h"

QUESTION_STYLE(QSJigsaw, {"jigsaw"})

void QSJigsaw::LoadQuestion(const Question& question) {
  constexpr Puzzle fourPieces = {.side = 2, .minScale = 0.4f, .homeGap = {-120, -190}};
  constexpr Puzzle ninePieces = {.side = 3, .minScale = 0.35f, .homeGap = {-120, -100}};
  const bool hasPicture = question.a.contains('#');
  if (!hasPicture) throw std::invalid_argument("there is no picture");

  puzzle = question.b == "3" ? ninePieces : fourPieces;
  BuildBoard();
  BuildPieces(question.a);
}

// Draws the lines between the spaces.
void QSJigsaw::DrawLines() {
  for (int i = 1; i < puzzle.side; ++i) {
    const float offsetFromMiddle = CellSize() * (float(i) - float(puzzle.side) / 2);
    Duplicate(*verticalLine, boardLines.Get())->SetLocalPosition({offsetFromMiddle, 0});
    Duplicate(*horizontalLine, boardLines.Get())->SetLocalPosition({0, offsetFromMiddle});
  }
}

void QSJigsaw::BuildBoard() {
  DrawLines();
  board->SetCellSize({CellSize(), CellSize()});
  board->SetColumns(puzzle.side);
  const int cellCount = puzzle.side * puzzle.side;
  for (int i = 0; i < cellCount; ++i) {
    const Ref<SceneObject> space = Duplicate(*spaceObject, board->object.Get());
    space->name = "Space" + std::to_string(i);
    spaces.push_back(space);
  }
}

void QSJigsaw::BuildPieces(const std::string& imageName) {
  homes->SetCellSize({CellSize(), CellSize()});
  homes->SetGap(puzzle.homeGap);
  for (size_t i = 0; i < spaces.size(); ++i) Duplicate(*tileObject, homes->object.Get());
  LayoutNow(*object);
  homes->SetEnabled(false);  // otherwise, the grid would undo the child's moves

  std::vector<int> order(spaces.size());
  std::iota(order.begin(), order.end(), 0);
  Shuffle(order);
  for (size_t i = 0; i < order.size(); ++i) SetUpPiece(*homes->object->Child(i), order[i], imageName);
}

// Shows the part of the picture that belongs in this space.
void QSJigsaw::SetUpPiece(SceneObject& piece, int space, const std::string& imageName) {
  const Ref<SceneObject> mask = piece.Find("Mask");
  piece.name = "Piece" + std::to_string(space);
  piece.SetScale(puzzle.minScale);
  mask->SetSize({CellSize(), CellSize()});
  LoadContent(*mask, imageName);
  mask->Find("Image")->SetLocalPosition(-spaces[space]->LocalPosition());

  const Ref<DragTile> tile = AddTile(piece, std::to_string(space));
  tile->onTap = nullptr;  // a tap can't tell which space is meant
  tile->onBeginDrag = {this, [mask] { mask->Get<Shadow>()->SetEnabled(false); }};
  tile->onDrop = {this, [this, tile] { DropPiece(*tile); }};
  OnTileLanded(*tile);  // it's already at home
}

// --- Moving

void QSJigsaw::DropPiece(DragTile& tile) {
  const bool isPutBack = !tile.IsAtHome() && SpaceUnder(tile) == tile.index;
  // Putting a piece back into its space changes nothing, so don't count the same mistake again.
  if (isPutBack) tile.MoveToPosition(tile.index);
  else DropTile(tile);
  ScaleForPlace(tile, 0.5f);
}

// Pieces grow as they're dragged towards the board.
void QSJigsaw::OnTileDragged(DragTile& tile) {
  // The scale grows evenly from right to left. With four pieces, it's 0.4 at 280 units to the right of the middle, and
  // 1 at 40 units. With nine, it's 0.35 at 245 units, and 1 at 15 units to the left.
  constexpr float growthDistance = 400;  // from a scale of 0 to 1
  const float xOfScale0 = puzzle.minScale * 1100;
  const float x = tile.object->ConvertPointTo(*object, {}).x;
  const float scale = (xOfScale0 - x) / growthDistance;
  Tweens::StopTweensOf(*tile.object);
  tile.object->SetScale(std::clamp(scale, puzzle.minScale, 1.f));
}

void QSJigsaw::ScaleForPlace(DragTile& tile, float seconds) {
  Tweens::ScaleTo(*tile.object, tile.IsAtHome() ? puzzle.minScale : 1, seconds);
}

void QSJigsaw::DisplaceTile(DragTile& tile, int space) {
  Tweens::StopTweensOf(*tile.object);
  tile.MoveToPosition(space);
  ScaleForPlace(tile, 0.3f);
}

// With nine pieces, those at home are so small that they can also be touched a little beyond their edges.
void QSJigsaw::OnTileLanded(DragTile& tile) {
  const float size = std::max(CellSize(), tile.IsAtHome() ? tileObject->Width() : 0);
  tile.object->SetSize({size, size});
  tile.object->Find("Mask")->Get<Shadow>()->SetEnabled(tile.IsAtHome());
}

void QSJigsaw::OnTilesRearranged() {
  const bool isAnyAtHome = std::ranges::any_of(tiles, [](const Ref<DragTile>& tile) { return tile->IsAtHome(); });
  if (isAnyAtHome) return;

  auto isWrong = [](const Ref<DragTile>& tile) { return tile->value != std::to_string(tile->index); };
  MarkMistakes(int(std::ranges::count_if(tiles, isWrong)));
}
