// Makes mistakes by tapping, and gives the right answers by dragging.
#include "concepts/elements/tiles/CLJoining.h"
#include "concepts/elements/tiles/CLOrdering.h"
#include "concepts/elements/tiles/CLSorting.h"
#include "concepts/scrolling/TaskPlayer.h"

class OrderingPlayer : public TaskPlayer {
  Ref<OrderingSocket> SocketOf(const Frame& tile) {
    return layout->object->Get<CLOrdering>()->targetSockets.at(tile.record.order - 1);
  }

  std::vector<Ref<Frame>> Movable() {
    std::vector<Ref<Frame>> tiles = layout->frames;
    std::erase_if(tiles, [](const Ref<Frame>& tile) { return tile->record.lockInPosition; });
    return tiles;
  }

  bool AnswerWrong() override {
    std::vector<Ref<Frame>> tiles = Movable();
    if (tiles.size() < 2) return false;
    for (size_t i = 0; i < tiles.size(); i++) {
      Tap(tiles[i]);
      Tap(SocketOf(*tiles[i < 2 ? 1 - i : i]));
    }
    Check();
    return true;
  }

  void AnswerRight() override {
    for (const Ref<Frame>& tile : Movable()) {
      if (tile->object->IsInSubtreeOf(*SocketOf(*tile)->object)) continue;
      app->Drag(tile, SocketOf(*tile));
      app->Settle();
    }
    Check();
  }
};
TASK_PLAYER(OrderingPlayer, "ordering")

class JoiningPlayer : public TaskPlayer {
  int Pairs() { return layout->frames.size() / 2; }
  Ref<Frame> PartnerOf(int i) { return layout->frames.at(Pairs() + std::stoi(layout->frames[i]->record.target) - 1); }

  bool AnswerWrong() override {
    for (int i = 0; i < Pairs(); i++) {
      Tap(layout->frames[i]);
      Tap(PartnerOf(i < 2 ? 1 - i : i));
    }
    Check();
    return true;
  }

  void AnswerRight() override {
    for (int i = 0; i < Pairs(); i++) {
      if (!layout->frames[i]->object->Get<CFJoining>()->correct) app->Drag(layout->frames[i], PartnerOf(i));
    }
    Check();
  }
};
TASK_PLAYER(JoiningPlayer, "joining")

class SortingPlayer : public TaskPlayer {
  CLSorting& Sorting() { return *layout->object->Get<CLSorting>(); }

  // Taps each box near its top right corner, where there's neither a tile nor a speaker button.
  bool AnswerWrong() override {
    int mistakes = 0;
    for (const Ref<CFSortingTile>& tile : Sorting().OptionTiles) {
      if (tile->record.startInCategory) continue;
      int category = tile->record.categorySelected;
      if (mistakes == 0) {
        int other = (category + 1) % Sorting().AnswerTiles.size();
        auto isOfOther = [&](const auto& each) { return each->record.categorySelected == other; };
        mistakes = std::ranges::count_if(Sorting().OptionTiles, isOfOther) < Sorting().AnswerTiles[other]->MaxTiles();
        if (mistakes) category = other;
      }
      const SceneObject& box = *Sorting().AnswerTiles.at(category)->object;
      Tap(tile);
      Tap({box, {box.LocalRect().Right() - 24, box.LocalRect().Top() - 32}});
    }
    if (mistakes) Check();
    return mistakes;
  }

  void AnswerRight() override {
    for (const Ref<CFSortingTile>& tile : Sorting().OptionTiles) {
      if (tile->object->GetInParents<SortingBox>()) continue;
      Ref<SortingBox> box = Sorting().AnswerTiles.at(tile->record.categorySelected);
      app->Press(tile);
      app->MoveTo(box);
      app->MoveTo(box);  // its middle has moved, because the box has made room for the tile
      app->Release();
      app->Settle();
    }
    Check();
  }
};
TASK_PLAYER(SortingPlayer, "sorting")
