// Makes mistakes by tapping, and gives the right answers by dragging.
#include "concepts/elements/tiles/CLJoining.h"
#include "concepts/elements/tiles/CLOrdering.h"
#include "concepts/elements/tiles/CLSorting.h"
#include "concepts/scrolling/TaskPlayer.h"

static size_t WithFirstTwoSwapped(size_t index) { return index < 2 ? 1 - index : index; }

class OrderingPlayer : public TaskPlayer {
  Ref<OrderingSocket> SocketOf(const Frame& tile) {
    return layout->object->Get<CLOrdering>()->targetSockets.at(tile.record.order - 1);
  }

  std::vector<Ref<Frame>> MovableTiles() {
    std::vector<Ref<Frame>> tiles = layout->frames;
    std::erase_if(tiles, [](const Ref<Frame>& tile) { return tile->record.lockInPosition; });
    return tiles;
  }

  bool AnswerWrong() override {
    std::vector<Ref<Frame>> tiles = MovableTiles();
    if (tiles.size() < 2) return false;
    for (size_t i = 0; i < tiles.size(); i++) {
      Tap(tiles[i]);
      Tap(SocketOf(*tiles[WithFirstTwoSwapped(i)]));
    }
    Check();
    return true;
  }

  void AnswerRight() override {
    for (const Ref<Frame>& tile : MovableTiles()) {
      if (tile->object->IsInSubtreeOf(*SocketOf(*tile)->object)) continue;
      app->Drag(tile, SocketOf(*tile));
      app->Settle();
    }
    Check();
  }
};
TASK_PLAYER(OrderingPlayer, "ordering")

class JoiningPlayer : public TaskPlayer {
  // The tiles of the left column come first. Each has the number of its partner in the right column.
  size_t PairCount() { return layout->frames.size() / 2; }
  Ref<Frame> PartnerOf(size_t leftTile) {
    const int number = std::stoi(layout->frames[leftTile]->record.target);
    return layout->frames.at(PairCount() + number - 1);
  }

  bool AnswerWrong() override {
    for (size_t i = 0; i < PairCount(); i++) {
      Tap(layout->frames[i]);
      Tap(PartnerOf(WithFirstTwoSwapped(i)));
    }
    Check();
    return true;
  }

  void AnswerRight() override {
    for (size_t i = 0; i < PairCount(); i++) {
      const bool isSolved = layout->frames[i]->object->Get<CFJoining>()->correct;
      if (!isSolved) app->Drag(layout->frames[i], PartnerOf(i));
    }
    Check();
  }
};
TASK_PLAYER(JoiningPlayer, "joining")

class SortingPlayer : public TaskPlayer {
  CLSorting& Sorting() { return *layout->object->Get<CLSorting>(); }

  // Returns true if the box can take one more tile than belongs there.
  bool HasRoomForMistake(int category) {
    auto belongsThere = [&](const Ref<CFSortingTile>& tile) { return tile->record.categorySelected == category; };
    const auto rightTiles = std::ranges::count_if(Sorting().OptionTiles, belongsThere);
    return rightTiles < Sorting().AnswerTiles[category]->MaxTiles();
  }

  bool AnswerWrong() override {
    bool hasMistake = false;
    for (const Ref<CFSortingTile>& tile : Sorting().OptionTiles) {
      if (tile->record.startInCategory) continue;
      int category = tile->record.categorySelected;
      const int wrongCategory = (category + 1) % Sorting().AnswerTiles.size();
      if (!hasMistake && HasRoomForMistake(wrongCategory)) {
        category = wrongCategory;
        hasMistake = true;
      }

      // Near a box's top right corner, there's neither a tile nor a speaker button.
      const SceneObject& box = *Sorting().AnswerTiles.at(category)->object;
      const Vec2 freeCorner = {box.LocalRect().Right() - 24, box.LocalRect().Top() - 32};
      Tap(tile);
      Tap({box, freeCorner});
    }
    if (hasMistake) Check();
    return hasMistake;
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
