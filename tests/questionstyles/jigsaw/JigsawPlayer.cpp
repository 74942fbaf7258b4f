#include "questionstyles/StylePlayer.h"
#include "questionstyles/parts/TileStyle.h"

namespace {

class JigsawPlayer : public StylePlayer {
  void AnswerRight() override {
    for (int part = 0; part < Count() && !IsComplete(); ++part) Put(part, part);
  }
  // Swaps the first two pieces.
  bool AnswerWrong() override {
    for (int part = 0; part < Count(); ++part) Put(part, part < 2 ? 1 - part : part);
    return true;
  }

  int Count() const { return row.b == "3" ? 9 : 4; }
  bool IsComplete() const {
    auto isInPlace = [](const Ref<DragTile>& tile) { return tile->value == std::to_string(tile->index); };
    return !style || std::ranges::all_of(AllShown<DragTile>(), isInPlace);
  }
  void Put(int part, int cell) {
    const Ref<SceneObject> piece = Shown("Piece" + std::to_string(part));
    if (piece->Get<DragTile>()->index == cell) return;
    hand->Drag(piece, Shown("Space" + std::to_string(cell))->Position());
    hand->Settle();
  }
};
STYLE_PLAYER(JigsawPlayer, "jigsaw")

}  // namespace
