#include "core/Constants.h"
#include "core/helpers/ListQueries.h"
#include "engine/values/culture/Culture.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/falling/FallingTiles.h"
#include "questionstyles/pieces/Entries.h"

namespace {

class PopPlayer : public StylePlayer {
  void AnswerRight() override {
    while (PopNext(true)) continue;
  }
  bool AnswerWrong() override { return PopNext(false); }

  bool IsCorrect(const std::string& value) const {
    if (row.StyleCode() == "npop" || BuildSettings::Instance->productId == Constants::ENGLISH)
      return std::ranges::count(SplitList(row.a, "|"), value) > 0;
    return Culture::Invariant().Upper(value) == Culture::Invariant().Upper(row.question);
  }

  // Waits for the next right or wrong tile, and taps it. Returns false if there's none left.
  bool PopNext(bool right) {
    for (int waits = 0; waits < 1000; ++waits, hand->Settle()) {
      if (!style) return false;
      const auto all = AllShown<FallingTile>();
      const auto wanted = ListQuery::Where(all, [&](const auto& tile) { return IsCorrect(tile->value) == right; });
      if (wanted.empty() && (!all.empty() || right)) return false;
      for (const Ref<FallingTile>& tile : wanted) {
        if (!IsWellInSight(*tile->object)) continue;
        hand->Tap(tile);
        return true;
      }
    }
    throw std::runtime_error("the player waits in vain for a tile");
  }
  bool IsWellInSight(const SceneObject& tile) const { return std::abs(tile.ConvertPointTo(*style, {}).y) < 200; }
};
STYLE_PLAYER(PopPlayer, "npop", "wpop")

}  // namespace
