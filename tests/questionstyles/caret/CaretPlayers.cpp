#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/caret/CaretPlace.h"
#include "questionstyles/gaps/GapText.h"

namespace {

class MissingPiecesPlayer : public StylePlayer {
  void AnswerRight() override {
    Press("resetButton");
    const GapText text(row.a);
    int place = 0;
    for (size_t gap = 0; gap < text.gaps.size(); ++gap) {
      place += Chars::Length(text.between[gap]);
      hand->Tap(CaretPlace(*Shown("sentence"), place));
      TypeOnKeyboard(text.gaps[gap]);
      place += Chars::Length(text.gaps[gap]);
    }
    PressDone("Done");
  }
  bool AnswerWrong() override {
    TypeOnKeyboard("q");
    PressDone("Done");
    return true;
  }
};
STYLE_PLAYER(MissingPiecesPlayer, "cursortype")

class DictationPlayer : public StylePlayer {
  void AnswerRight() override { AnswerOnKeyboard(row.a.substr(0, row.a.find('|'))); }
  bool AnswerWrong() override {
    AnswerOnKeyboard("qz");
    return true;
  }
  bool HasKeyboard() const override { return true; }
};
STYLE_PLAYER(DictationPlayer, "dictation")

class NewLinesPlayer : public StylePlayer {
  void AnswerRight() override {
    Press("resetButton");
    const GapText text(row.a);
    int place = 0;
    for (size_t line = 0; line < text.gaps.size(); ++line) {
      place += Chars::Length(Chars::Trim(text.between[line]));
      BreakAt(place++);
    }
    Press("doneButton");
  }
  bool AnswerWrong() override {
    BreakAt(0);
    Press("doneButton");
    return true;
  }

  void BreakAt(int place) {
    hand->Tap(CaretPlace(*Shown("paragraph"), place));
    Press("newLineButton");
    hand->Wait(0.3);
  }
};
STYLE_PLAYER(NewLinesPlayer, "insertnl")

}  // namespace
