#include "core/Constants.h"
#include "questionstyles/StylePlayer.h"
#include "ui/keys/Keyboard.h"

namespace {

class TypedWordPlayer : public StylePlayer {
  void AnswerRight() override {
    const bool isSpelling = BuildSettings::Instance->productId == Constants::SPELL;
    AnswerOnKeyboard(isSpelling ? row.question : row.a.substr(0, row.a.find('|')));
  }
  bool AnswerWrong() override {
    AnswerOnKeyboard("zq");
    return true;
  }
  bool HasKeyboard() const override { return true; }
};
STYLE_PLAYER(TypedWordPlayer, "typete")

// The keys only work while the word is covered, and until it has been typed often enough.
class CoveredWordPlayer : public StylePlayer {
  void AnswerRight() override {
    CoverWord();
    for (int times = 0; times < 3 && KeysWork(); ++times) AnswerOnKeyboard(row.question);
  }
  bool AnswerWrong() override {
    CoverWord();
    AnswerOnKeyboard("zq");
    return true;
  }
  bool HasKeyboard() const override { return true; }

  bool KeysWork() const { return style && !style->GetInSubtree<Keyboard>()->IsDisabled(); }
  void CoverWord() {
    if (KeysWork()) return;
    if (ByKeyboard()) hand->PressKey(Key::Right);
    else Press("sliderTab");
  }
};
STYLE_PLAYER(CoveredWordPlayer, "lcwc", "type")

}  // namespace
