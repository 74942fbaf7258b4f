#include "core/helpers/StringExtensions.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/parts/Entries.h"
#include "questionstyles/parts/TileStyle.h"

namespace {

class ZonePlayer : public StylePlayer {
 protected:
  // Puts each tile into the zone with this index in `zoneNames`. Takes tiles out of the wrong zone first, because the
  // answer is marked whenever a drop leaves no tile outside.
  void Sort(const std::vector<Ref<DragTile>>& tiles, const std::vector<int>& zones,
            const std::array<const char*, 2>& zoneNames) {
    for (size_t i = 0; i < tiles.size(); ++i) {
      const DragTile& tile = *tiles[i];
      const bool isInWrongZone = !tile.IsAtHome() && tile.index != zones[i];
      if (isInWrongZone) Move(tiles[i], {*tile.object->Parent(), *tile.home});
    }
    for (size_t i = 0; i < tiles.size(); ++i) {
      if (tiles[i]->IsAtHome()) Move(tiles[i], Shown(zoneNames.at(zones[i])));
    }
  }

 private:
  void Move(const Ref<DragTile>& tile, const Hand::Target& goal) {
    hand->Drag(tile, goal);
    hand->Settle();
  }
};

class VowelsPlayer : public ZonePlayer {
  void AnswerRight() override { Sort(AllShown<DragTile>(), RightZones(), zoneNames); }
  bool AnswerWrong() override {
    std::vector<int> zones = RightZones();
    zones.at(0) = 1 - zones.at(0);
    Sort(AllShown<DragTile>(), zones, zoneNames);
    return true;
  }

  static constexpr std::array zoneNames = {"vowels", "consonants"};
  std::vector<int> RightZones() const {
    std::vector<int> zones;
    for (const auto& tile : AllShown<DragTile>()) {
      const bool isVowel = Pattern("[aeiouAEIOU]").IsFoundIn(tile->value);
      zones.push_back(isVowel ? 0 : 1);
    }
    return zones;
  }
};
STYLE_PLAYER(VowelsPlayer, "svac")

class CategoriesPlayer : public ZonePlayer {
  void AnswerRight() override { Sort(AllShown<DragTile>(), RightBoxes(), {"box1", "box2"}); }
  // Swaps one tile of each box.
  bool AnswerWrong() override {
    std::vector<int> boxes = RightBoxes();
    const auto inFirstBox = std::ranges::find(boxes, 0);
    const auto inSecondBox = std::ranges::find(boxes, 1);
    const bool hasBothBoxes = inFirstBox != boxes.end() && inSecondBox != boxes.end();
    if (!hasBothBoxes) return false;
    std::iter_swap(inFirstBox, inSecondBox);
    Sort(AllShown<DragTile>(), boxes, {"box1", "box2"});
    return true;
  }

  std::vector<int> RightBoxes() const {
    const std::vector<std::string> firstBox = SplitList(Chars::Split(row.a, "|").at(1), ",");
    std::vector<int> boxes;
    for (const auto& tile : AllShown<DragTile>()) {
      const bool isInFirstBox = std::ranges::count(firstBox, tile->value) > 0;
      boxes.push_back(isInFirstBox ? 0 : 1);
    }
    return boxes;
  }
};
STYLE_PLAYER(CategoriesPlayer, "sorting")

class CounterSharingPlayer : public ZonePlayer {
  void AnswerRight() override { Share(/*rightly=*/true); }
  bool AnswerWrong() override { return Share(/*rightly=*/false); }

  // Shares the counters as evenly as possible. Returns false if no way to share them is right, or wrong.
  bool Share(bool rightly) {
    const std::vector<Ref<DragTile>> counters = AllShown<DragTile>();
    const int count = int(counters.size());
    for (int left : {count / 2, count / 2 + 1, count / 2 - 1}) {
      if (left < 0 || IsRight(left, count - left) != rightly) continue;
      std::vector<int> boxes(count, 1);
      std::fill_n(boxes.begin(), left, 0);
      Sort(counters, boxes, {"leftBox", "rightBox"});
      return true;
    }
    return false;
  }

  // The row has one or two of the signs <, = and >.
  bool IsRight(int left, int right) const {
    if (left < right) return row.b.contains('<');
    if (left > right) return row.b.contains('>');
    return row.b.contains('=');
  }
};
STYLE_PLAYER(CounterSharingPlayer, "sortingcounter")

}  // namespace
