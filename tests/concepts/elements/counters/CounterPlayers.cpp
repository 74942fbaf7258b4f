#include "concepts/elements/counters/CEArrays.h"
#include "concepts/elements/counters/CENumberTile.h"
#include "concepts/elements/counters/CERekenrek.h"
#include "concepts/elements/counters/CETenFrame.h"
#include "concepts/scrolling/TaskPlayer.h"

class ArraysPlayer : public TaskPlayer {
  CEArrays& Arrays() { return *element->object->Get<CEArrays>(); }

  // Finds the first rectangle of the right size that contains all locked tiles, and returns its other tiles.
  std::vector<Ref<StaticTile>> MissingTiles() {
    const CDElement& record = element->record;
    const int columns = record.numberOfTilesAlongXAxis;
    const int width = record.targetValueXAxis;
    const int height = record.targetValueYAxis;
    int left = 0, top = 0;
    for (const Ref<StaticTile>& tile : Arrays().staticTiles) {
      if (!tile->locked) continue;
      left = std::max(left, tile->index % columns + 1 - width);
      top = std::max(top, tile->index / columns + 1 - height);
    }

    std::vector<Ref<StaticTile>> tiles;
    for (int y = top; y < top + height; y++) {
      for (int x = left; x < left + width; x++) tiles.push_back(Arrays().staticTiles.at(y * columns + x));
    }
    std::erase_if(tiles, [](const Ref<StaticTile>& tile) { return tile->locked; });
    return tiles;
  }

  bool AnswerWrong() override {
    const std::vector<Ref<StaticTile>> missing = MissingTiles();
    if (missing.empty()) return false;
    if (missing.size() > 1) Tap(missing[0]);
    Check();
    return true;
  }

  void AnswerRight() override {
    Reset();
    for (const Ref<StaticTile>& tile : MissingTiles()) Tap(tile);
    Check();
  }
};
TASK_PLAYER(ArraysPlayer, "arrays")

class NumberTilePlayer : public TaskPlayer {
  struct Move {
    Ref<NumberTileOption> option;
    Vec2 to;
  };
  using Cells = std::vector<Vec2>;  // their positions on the canvas

  CENumberTile& Tiles() { return *element->object->Get<CENumberTile>(); }

  // Returns the cells that stay free once the squares cover theirs, or null if a square isn't on a free cell.
  static std::optional<Cells> CoverCells(Cells free, const std::vector<Ref<SceneObject>>& squares, Vec2 offset = {}) {
    for (const Ref<SceneObject>& square : squares) {
      const Vec2 position = square->Position() + offset;
      const size_t covered = std::erase_if(free, [&](Vec2 cell) { return Distance(cell, position) < 10; });
      if (covered == 0) return {};
    }
    return free;
  }

  // Tries to fill the `missing` squares with the options from `next` on, in every free position.
  bool FindMoves(size_t next, int missing, const Cells& free, std::vector<Move>& moves) {
    if (missing == 0) return true;
    if (missing < 0 || next == Tiles().options.size()) return false;

    const SceneObject& tile = *Tiles().options[next]->object;
    for (const Vec2 cell : free) {
      const Vec2 offset = cell - tile.Child(0)->Position();
      const std::optional<Cells> stillFree = CoverCells(free, tile.Children(), offset);
      if (!stillFree) continue;
      const bool canFillTheRest = FindMoves(next + 1, missing - tile.ChildCount(), *stillFree, moves);
      if (!canFillTheRest) continue;
      moves.push_back({Tiles().options[next], tile.Position() + offset});
      return true;
    }
    return FindMoves(next + 1, missing, free, moves);
  }

  bool AnswerWrong() override {
    if (element->record.startingValue == element->record.finalValue) return false;
    Check();
    return true;
  }

  void AnswerRight() override {
    Reset();
    Cells cells;
    for (const Ref<SceneObject>& cell : Tiles().tileFramesContainer->object->Children())
      cells.push_back(cell->Position());
    const Cells free = CoverCells(cells, Tiles().activeNumberTilesContainer->Children()).value();

    std::vector<Move> moves;
    FindMoves(0, element->record.finalValue - element->record.startingValue, free, moves);
    for (const Move& move : moves) app->Drag(move.option->object->Child(0), move.to);
    Check();
  }
};
TASK_PLAYER(NumberTilePlayer, "numberTile")

class BeadsPlayer : public TaskPlayer {
  void Show(int count) {
    const auto& beads = element->object->Get<CERekenrek>()->beads;
    const int beadsPerRow = std::min<int>(10, beads.size());
    for (int first = 0; first < int(beads.size()); first += beadsPerRow) {
      const int wanted = std::clamp(count - first, 0, beadsPerRow);
      // A tapped bead pushes the beads in its way, so one tap is enough in each direction.
      if (wanted > 0) MoveToSide(beads[first + wanted - 1], /*left=*/true);
      if (wanted < beadsPerRow) MoveToSide(beads[first + wanted], /*left=*/false);
    }
    Check();
  }
  void MoveToSide(const Ref<RekenrekBead>& bead, bool left) {
    if (bead->IsOnLeft() != left) Tap(bead);
  }

  bool AnswerWrong() override {
    Show(std::abs(element->record.finalValue - 1));
    app->Wait(0.5);
    return true;
  }

  void AnswerRight() override { Show(element->record.finalValue); }
};
TASK_PLAYER(BeadsPlayer, "countingFrame")

class TenFramePlayer : public TaskPlayer {
  int StartingCount() const {
    return element->record.startingCounterQuantityTenFrame + element->record.surplusCounterQuantityTenFrame;
  }

  void Show(int count) {
    const CDElement& record = element->record;
    const bool takesAway = record.finalValue < StartingCount();
    const int initialValue = takesAway ? record.startingCounterQuantityTenFrame : StartingCount();
    Reset();
    for (int i = std::min(initialValue, count); i < std::max(initialValue, count); i++)
      Tap(element->object->Get<CETenFrame>()->cells.at(i));
    Check();
  }

  bool AnswerWrong() override {
    const CDElement& record = element->record;
    if (record.finalValue == StartingCount()) return false;
    const int error = record.finalValue < record.startingCounterQuantityTenFrame ? 1 : -1;
    Show(record.finalValue + error);
    return true;
  }

  void AnswerRight() override { Show(element->record.finalValue); }
};
TASK_PLAYER(TenFramePlayer, "tenFrame")
