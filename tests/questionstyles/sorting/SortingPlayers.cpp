#include "core/helpers/StringExtensions.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/parts/TileStyle.h"
#include "questionstyles/pieces/Entries.h"

namespace {

class ZonePlayer : public StylePlayer {
 protected:
  // Takes tiles out of the wrong zone first, because the answer is marked whenever a drop leaves no tile outside.
  void Sort(const std::vector<Ref<DragTile>>& tiles, const std::vector<int>& zones,
            const std::array<const char*, 2>& names) {
    for (size_t i = 0; i < tiles.size(); ++i)
      if (!tiles[i]->IsAtHome() && tiles[i]->index != zones[i])
        Move(tiles[i], {*tiles[i]->object->Parent(), *tiles[i]->home});
    for (size_t i = 0; i < tiles.size(); ++i)
      if (tiles[i]->IsAtHome()) Move(tiles[i], Shown(names.at(zones[i])));
  }

 private:
  void Move(const Ref<DragTile>& tile, const Hand::Target& goal) {
    hand->Drag(tile, goal);
    hand->Settle();
  }
};

class VowelsPlayer : public ZonePlayer {
  void AnswerRight() override { Play(false); }
  bool AnswerWrong() override { return Play(true), true; }

  void Play(bool withMistake) {
    std::vector<int> zones;
    for (const auto& tile : AllShown<DragTile>()) zones.push_back(!Pattern("[aeiouAEIOU]").IsFoundIn(tile->value));
    zones.at(0) ^= int(withMistake);
    Sort(AllShown<DragTile>(), zones, {"vowels", "consonants"});
  }
};
STYLE_PLAYER(VowelsPlayer, "svac")

class CategoriesPlayer : public ZonePlayer {
  void AnswerRight() override { Sort(AllShown<DragTile>(), RightBoxes(), {"box1", "box2"}); }
  bool AnswerWrong() override {
    std::vector<int> boxes = RightBoxes();
    if (!std::ranges::count(boxes, 0) || !std::ranges::count(boxes, 1)) return false;
    std::iter_swap(std::ranges::find(boxes, 0), std::ranges::find(boxes, 1));
    Sort(AllShown<DragTile>(), boxes, {"box1", "box2"});
    return true;
  }

  std::vector<int> RightBoxes() const {
    const std::vector<std::string> first = SplitList(Chars::Split(row.a, "|").at(1), ",");
    std::vector<int> boxes;
    for (const auto& tile : AllShown<DragTile>()) boxes.push_back(!std::ranges::count(first, tile->value));
    return boxes;
  }
};
STYLE_PLAYER(CategoriesPlayer, "sorting")

class CounterSharingPlayer : public ZonePlayer {
  void AnswerRight() override { Share(true); }
  bool AnswerWrong() override { return Share(false); }

  // Shares the counters as evenly as the answer allows.
  bool Share(bool rightly) {
    const std::vector<Ref<DragTile>> counters = AllShown<DragTile>();
    const int count = int(counters.size());
    for (int left : {count / 2, count / 2 + 1, count / 2 - 1}) {
      if (left < 0 || row.b.contains(2 * left < count ? '<' : 2 * left == count ? '=' : '>') != rightly) continue;
      std::vector<int> boxes(count, 1);
      std::fill_n(boxes.begin(), left, 0);
      Sort(counters, boxes, {"leftBox", "rightBox"});
      return true;
    }
    return false;
  }
};
STYLE_PLAYER(CounterSharingPlayer, "sortingcounter")

}  // namespace
