#include "questionstyles/caret/QSCursorType.h"

#include "engine/values/Chars.h"
#include "questionstyles/gaps/GapText.h"

QUESTION_STYLE(QSCursorType, {"cursortype", ProductTheme})

void QSCursorType::LoadQuestion(const Question& question) {
  const GapText text(question.a);
  plainText = Chars::Trim(text.WithoutGaps());
  answer = Chars::Trim(text.Solved());
  if (plainText == answer) throw std::invalid_argument("nothing is missing in the sentence");

  sentence->onEdit = {this, [this] { resetButton->SetInteractable(sentence->GetText() != plainText); }};
  sentence->TakeKeysOf(*keyboard);
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  Reset();
}

void QSCursorType::Reset() { sentence->SetText(plainText, Chars::Length(plainText) - 1); }

void QSCursorType::CheckAnswer() {
  if (Chars::Trim(GapText::AsTyped(sentence->GetText())) != GapText::AsTyped(answer)) {
    submitStatus = -1;
    if (!InAssessment()) answerBox->ShowMistake();
    return;
  }
  keyboard->FadeOutAsCorrect();
  resetButton->SetInteractable(false);
  sentence->Finish();
  submitStatus = 1;
}
