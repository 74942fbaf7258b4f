#include "concepts/elements/counters/CEArrays.h"
#include "concepts/elements/counters/CENumberTile.h"
#include "concepts/elements/counters/CERekenrek.h"
#include "concepts/elements/counters/CETenFrame.h"
#include "concepts/scrolling/TaskPlayer.h"

class ArraysPlayer : public TaskPlayer {
  CEArrays& Arrays() { return *element->object->Get<CEArrays>(); }

  // Finds the first rectangle of the right size that contains all locked tiles, and returns its other tiles.
  std::vector<Ref<StaticTile>> Missing() {
    const CDElement& record = element->record;
    const int columns = record.numberOfTilesAlongXAxis;
    int left = 0, top = 0;
    for (const Ref<StaticTile>& tile : Arrays().staticTiles) {
      if (!tile->locked) continue;
      left = std::max(left, tile->index % columns + 1 - record.targetValueXAxis);
      top = std::max(top, tile->index / columns + 1 - record.targetValueYAxis);
    }
    std::vector<Ref<StaticTile>> tiles;
    for (int y = top; y < top + record.targetValueYAxis; y++) {
      for (int x = left; x < left + record.targetValueXAxis; x++)
        tiles.push_back(Arrays().staticTiles.at(y * columns + x));
    }
    std::erase_if(tiles, [](const Ref<StaticTile>& tile) { return tile->locked; });
    return tiles;
  }

  bool AnswerWrong() override {
    if (Missing().empty()) return false;
    if (Missing().size() > 1) Tap(Missing()[0]);
    Check();
    return true;
  }

  void AnswerRight() override {
    Reset();
    for (const Ref<StaticTile>& tile : Missing()) Tap(tile);
    Check();
  }
};
TASK_PLAYER(ArraysPlayer, "arrays")

class NumberTilePlayer : public TaskPlayer {
  struct Move {
    Ref<NumberTileOption> option;
    Vec2 to;
  };

  CENumberTile& Tiles() { return *element->object->Get<CENumberTile>(); }

  static bool Take(std::vector<Vec2>& free, Vec2 place) {
    return std::erase_if(free, [&](Vec2 cell) { return Distance(cell, place) < 10; });
  }

  // Tries to fill the `missing` squares with the options from `next` on, in every free position.
  bool Fit(size_t next, int missing, const std::vector<Vec2>& free, std::vector<Move>& moves) {
    if (missing == 0) return true;
    if (missing < 0 || next == Tiles().options.size()) return false;
    const SceneObject& tile = *Tiles().options[next]->object;
    for (Vec2 cell : free) {
      const Vec2 way = cell - tile.Child(0)->Position();
      std::vector<Vec2> left = free;
      if (!std::ranges::all_of(tile.Children(),
                               [&](const auto& square) { return Take(left, square->Position() + way); }))
        continue;
      if (!Fit(next + 1, missing - tile.ChildCount(), left, moves)) continue;
      moves.push_back({Tiles().options[next], tile.Position() + way});
      return true;
    }
    return Fit(next + 1, missing, free, moves);
  }

  bool AnswerWrong() override {
    if (element->record.startingValue == element->record.finalValue) return false;
    Check();
    return true;
  }

  void AnswerRight() override {
    Reset();
    std::vector<Vec2> free;
    for (const Ref<SceneObject>& cell : Tiles().tileFramesContainer->object->Children())
      free.push_back(cell->Position());
    for (const Ref<SceneObject>& square : Tiles().activeNumberTilesContainer->Children())
      Take(free, square->Position());
    std::vector<Move> moves;
    Fit(0, element->record.finalValue - element->record.startingValue, free, moves);
    for (const Move& move : moves) app->Drag(move.option->object->Child(0), move.to);
    Check();
  }
};
TASK_PLAYER(NumberTilePlayer, "numberTile")

class BeadsPlayer : public TaskPlayer {
  void Show(int count) {
    const auto& beads = element->object->Get<CERekenrek>()->beads;
    for (int first = 0; first < int(beads.size()); first += 10) {
      const int inRow = std::min<int>(10, beads.size()), wanted = std::clamp(count - first, 0, inRow);
      if (wanted > 0 && !beads[first + wanted - 1]->IsOnLeft()) Tap(beads[first + wanted - 1]);
      if (wanted < inRow && beads[first + wanted]->IsOnLeft()) Tap(beads[first + wanted]);
    }
    Check();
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
  void Show(int count) {
    const CDElement& record = element->record;
    const int start = record.startingCounterQuantityTenFrame + record.surplusCounterQuantityTenFrame;
    const int there = record.finalValue < start ? record.startingCounterQuantityTenFrame : start;
    Reset();
    for (int i = std::min(there, count); i < std::max(there, count); i++)
      Tap(element->object->Get<CETenFrame>()->cells.at(i));
    Check();
  }

  bool AnswerWrong() override {
    const CDElement& record = element->record;
    if (record.finalValue == record.startingCounterQuantityTenFrame + record.surplusCounterQuantityTenFrame)
      return false;
    Show(record.finalValue + (record.finalValue < record.startingCounterQuantityTenFrame ? 1 : -1));
    return true;
  }

  void AnswerRight() override { Show(element->record.finalValue); }
};
TASK_PLAYER(TenFramePlayer, "tenFrame")
