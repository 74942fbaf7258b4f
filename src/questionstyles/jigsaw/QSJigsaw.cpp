#include "questionstyles/jigsaw/QSJigsaw.h"

#include <algorithm>
#include <numeric>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Layout.h"

QUESTION_STYLE(QSJigsaw, {"jigsaw"})

void QSJigsaw::LoadQuestion(const Question& question) {
  if (!question.a.contains('#')) throw std::invalid_argument("there is no picture");
  puzzle = question.b == "3" ? Puzzle{3, 0.35f, {-120, -100}} : Puzzle{2, 0.4f, {-120, -190}};
  BuildBoard();
  BuildPieces(question.a);
}

void QSJigsaw::BuildBoard() {
  const float cell = CellSize();
  Ref<SceneObject> lines = object->Find("Layout/DotLayout"), board = object->Find("Layout/Spaces");
  for (int i = 1; i < puzzle.side; ++i) {
    const float place = cell * (float(i) - float(puzzle.side) / 2);
    Duplicate(*verticalLine, lines.Get())->SetLocalPosition({place, 0});
    Duplicate(*horizontalLine, lines.Get())->SetLocalPosition({0, place});
  }
  board->Get<Grid>()->SetCellSize({cell, cell});
  board->Get<Grid>()->SetColumns(puzzle.side);
  for (int i = 0; i < puzzle.side * puzzle.side; ++i) {
    spaces.push_back(Duplicate(*spaceObject, board.Get()));
    spaces.back()->name = "Space" + std::to_string(i);
  }
}

void QSJigsaw::BuildPieces(const std::string& imageName) {
  const Vec2 cell(CellSize(), CellSize());
  Ref<SceneObject> homes = object->Find("Layout/Tiles");
  homes->Get<Grid>()->SetCellSize(cell);
  homes->Get<Grid>()->SetGap(puzzle.homeGap);
  for (size_t i = 0; i < spaces.size(); ++i) Duplicate(*tileObject, homes.Get());
  LayoutNow(*object);
  homes->Get<Grid>()->SetEnabled(false);  // otherwise, the grid would undo the child's moves

  std::vector<int> order(spaces.size());
  std::iota(order.begin(), order.end(), 0);
  for (int part : Shuffle(order)) {
    Ref<SceneObject> piece = homes->Child(tiles.size()), mask = piece->Find("Mask");
    piece->name = "Piece" + std::to_string(part);
    piece->SetScale(puzzle.minScale);
    mask->SetSize(cell);
    LoadContent(*mask, imageName);
    mask->Find("Image")->SetLocalPosition(-spaces[part]->LocalPosition());

    Ref<DragTile> tile = AddTile(*piece, std::to_string(part));
    tile->onTap = nullptr;
    tile->onBeginDrag = {this, [mask] { mask->Get<Shadow>()->SetEnabled(false); }};
    tile->onDrop = {this, [this, tile] {
                      // Putting a piece back into its space changes nothing, so don't count the same mistake again.
                      if (!tile->IsAtHome() && SpaceUnder(*tile) == tile->index) tile->MoveToPosition(tile->index);
                      else DropTile(*tile);
                      ScaleForPlace(*tile, 0.5f);
                    }};
    OnTileLanded(*tile);
  }
}

// --- Moving

// Pieces grow as they're dragged towards the board.
void QSJigsaw::OnTileDragged(DragTile& tile) {
  const float rightOfMiddle = tile.object->ConvertPointTo(*object, {}).x;
  Tweens::StopTweensOf(*tile.object);
  tile.object->SetScale(std::clamp((puzzle.minScale * 1100 - rightOfMiddle) / 400, puzzle.minScale, 1.f));
}

void QSJigsaw::ScaleForPlace(DragTile& tile, float seconds) {
  Tweens::ScaleTo(*tile.object, tile.IsAtHome() ? puzzle.minScale : 1, seconds);
}

void QSJigsaw::DisplaceTile(DragTile& tile, int space) {
  Tweens::StopTweensOf(*tile.object);
  tile.MoveToPosition(space);
  ScaleForPlace(tile, 0.3f);
}

// Pieces are small at home, so they can also be touched a little beyond their edges.
void QSJigsaw::OnTileLanded(DragTile& tile) {
  const float size = std::max(CellSize(), tile.IsAtHome() ? tileObject->Width() : 0);
  tile.object->SetSize({size, size});
  tile.object->Find("Mask")->Get<Shadow>()->SetEnabled(tile.IsAtHome());
}

void QSJigsaw::OnTilesRearranged() {
  if (Some(tiles, [](const Ref<DragTile>& tile, int) { return tile->IsAtHome(); })) return;
  const int mistakes = int(std::ranges::count_if(
      tiles, [](const Ref<DragTile>& tile) { return tile->value != std::to_string(tile->index); }));
  if (IsStillCorrecting(mistakes)) return;
  submitStatus = mistakes == 0 ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) ShowMistake();
}
