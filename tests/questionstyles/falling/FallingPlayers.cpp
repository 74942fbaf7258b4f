#include "core/Constants.h"
#include "core/helpers/ListQueries.h"
#include "engine/values/culture/Culture.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/falling/FallingTiles.h"
#include "questionstyles/parts/Entries.h"

namespace {

class PopPlayer : public StylePlayer {
  void AnswerRight() override {
    bool hasPopped = true;
    while (hasPopped) hasPopped = PopNext(/*rightTile=*/true);
  }
  bool AnswerWrong() override { return PopNext(/*rightTile=*/false); }

  bool IsCorrect(const std::string& value) const {
    const bool hasListOfAnswers = row.StyleCode() == "npop" || BuildSettings::Instance->productId == Constants::ENGLISH;
    if (hasListOfAnswers) return std::ranges::count(SplitList(row.a, "|"), value) > 0;
    return Culture::Invariant().Upper(value) == Culture::Invariant().Upper(row.question);
  }

  // Waits for the next right or wrong tile, and taps it. Returns false if there's none left.
  bool PopNext(bool rightTile) {
    constexpr int maxWaits = 1000;
    for (int waits = 0; waits < maxWaits; ++waits) {
      if (!style) return false;
      const auto tiles = AllShown<FallingTile>();
      const auto wanted =
          ListQuery::Where(tiles, [&](const auto& tile) { return IsCorrect(tile->value) == rightTile; });
      const bool mayStillCome = tiles.empty() && !rightTile;
      if (wanted.empty() && !mayStillCome) return false;

      const auto reachable =
          std::ranges::find_if(wanted, [&](const auto& tile) { return IsWellInSight(*tile->object); });
      if (reachable != wanted.end()) {
        hand->Tap(*reachable);
        return true;
      }
      hand->Settle();
    }
    throw std::runtime_error("the player waits in vain for a tile");
  }
  bool IsWellInSight(const SceneObject& tile) const { return std::abs(tile.ConvertPointTo(*style, {}).y) < 200; }
};
STYLE_PLAYER(PopPlayer, "npop", "wpop")

}  // namespace
