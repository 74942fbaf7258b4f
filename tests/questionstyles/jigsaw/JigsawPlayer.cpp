#include "questionstyles/StylePlayer.h"
#include "questionstyles/parts/TileStyle.h"

namespace {

class JigsawPlayer : public StylePlayer {
  void AnswerRight() override {
    for (int piece = 0; piece < Count() && !IsComplete(); ++piece) Put(piece, piece);
  }
  // Swaps the first two pieces.
  bool AnswerWrong() override {
    Put(0, 1);
    Put(1, 0);
    for (int piece = 2; piece < Count(); ++piece) Put(piece, piece);
    return true;
  }

  int Count() const { return row.b == "3" ? 9 : 4; }  // three rows of three, or two of two
  bool IsComplete() const {
    auto isInPlace = [](const Ref<DragTile>& tile) { return tile->value == std::to_string(tile->index); };
    return !style || std::ranges::all_of(AllShown<DragTile>(), isInPlace);
  }
  void Put(int number, int cell) {
    const Ref<SceneObject> piece = Shown("Piece" + std::to_string(number));
    if (piece->Get<DragTile>()->index == cell) return;
    hand->Drag(piece, Shown("Space" + std::to_string(cell))->Position());
    hand->Settle();
  }
};
STYLE_PLAYER(JigsawPlayer, "jigsaw")

}  // namespace
