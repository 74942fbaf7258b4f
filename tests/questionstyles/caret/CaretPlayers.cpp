#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/caret/CaretPlace.h"
#include "questionstyles/gaps/GapText.h"

namespace {

class MissingPiecesPlayer : public StylePlayer {
  void AnswerRight() override {
    Press("resetButton");
    const GapText text(row.a);
    int charactersBefore = 0;
    for (size_t gap = 0; gap < text.gaps.size(); ++gap) {
      charactersBefore += Chars::Length(text.between[gap]);
      hand->Tap(CaretPlace(*Shown("sentence"), charactersBefore));
      TypeOnKeyboard(text.gaps[gap]);
      charactersBefore += Chars::Length(text.gaps[gap]);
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
    int charactersBefore = 0;
    for (size_t line = 0; line < text.gaps.size(); ++line) {
      charactersBefore += Chars::Length(Chars::Trim(text.between[line]));
      BreakAfter(charactersBefore);
      ++charactersBefore;  // the line break is a character, too
    }
    Press("doneButton");
  }
  bool AnswerWrong() override {
    BreakAfter(0);
    Press("doneButton");
    return true;
  }

  void BreakAfter(int characters) {
    hand->Tap(CaretPlace(*Shown("paragraph"), characters));
    Press("newLineButton");
    hand->Wait(0.3);
  }
};
STYLE_PLAYER(NewLinesPlayer, "insertnl")

}  // namespace
