#include "engine/text/Text.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/parts/Entries.h"
#include "ui/DraggablePiece.h"

namespace {

class SectionsPlayer : public StylePlayer {
  bool HasKeyboard() const override { return true; }
  void AnswerRight() override { Lay(SplitList(row.a, "|")); }
  bool AnswerWrong() override {
    const std::vector<std::string> right = SplitList(row.a, "|");
    const std::vector<std::string> reversed(right.rbegin(), right.rend());
    const bool isSameText = Chars::Join(reversed, "") == Chars::Join(right, "");
    if (isSameText) return false;
    Lay(reversed);
    return true;
  }

  static bool IsInPool(const DraggablePiece& tile) { return Distance(tile.object->LocalPosition(), *tile.home) < 1; }
  void Lay(const std::vector<std::string>& sections) {
    for (const Ref<DraggablePiece>& tile : AllShown<DraggablePiece>()) {
      if (!IsInPool(*tile)) Move(*tile);
    }
    for (const std::string& section : sections) {
      auto isNextTile = [&](const DraggablePiece& tile) {
        return IsInPool(tile) && tile.object->GetInSubtree<Text>()->GetText() == section;
      };
      Move(*Shown<DraggablePiece>(section, isNextTile));
    }
    Press("done");
  }
  void Move(const DraggablePiece& tile) {
    Press(*tile.object);
    hand->Settle();
  }
};
STYLE_PLAYER(SectionsPlayer, "sectioning")

// The row's first field is shown on "piece1" and "shadow1", the second on "piece2" and "shadow2", and so on.
class ShadowsPlayer : public StylePlayer {
  void AnswerRight() override {
    for (const std::string number : {"1", "2", "3", "4"}) {
      if (IsShown("piece" + number)) Move("piece" + number, "shadow" + number);
    }
  }
  bool AnswerWrong() override {
    if (!IsShown("shadow2") || row.a == row.b) return false;
    Move("piece1", "shadow2");
    return true;
  }

  void Move(const std::string& piece, const std::string& shadow) {
    hand->Drag(Shown(piece), Shown(shadow));
    hand->Settle();
  }
};
STYLE_PLAYER(ShadowsPlayer, "shapesnap")

}  // namespace
