#include "questionstyles/caret/QSCursorType.h"

#include <algorithm>

#include "engine/values/Chars.h"
#include "questionstyles/gaps/GapText.h"

QUESTION_STYLE(QSCursorType, {"cursortype", ProductTheme})

void QSCursorType::LoadQuestion(const Question& question) {
  GapText text(question.a);
  plainText = Chars::Trim(text.TextWithoutGaps());
  if (plainText == Chars::Trim(text.SolvedText())) throw std::invalid_argument("the sentence has nothing missing");
  answers = {GapText::NormaliseSentence(text.SolvedText())};
  // Also accept single quotation marks instead of double ones, but not a mixture of the two.
  for (std::string& gap : text.gaps) gap = Chars::ReplaceAll(GapText::NormaliseText(gap), "\"", "'");
  answers.push_back(GapText::NormaliseSentence(text.SolvedText()));

  sentence->onEdit = {this, [this] { resetButton->SetInteractable(sentence->GetText() != plainText); }};
  sentence->ConnectKeyboard(*keyboard);
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  Reset();
}

void QSCursorType::Reset() { sentence->SetText(plainText, Chars::Length(plainText) - 1); }

void QSCursorType::CheckAnswer() {
  if (!std::ranges::count(answers, GapText::NormaliseSentence(sentence->GetText()))) {
    submitStatus = -1;
    if (!InAssessment()) answerBox->ShowMistake();
    return;
  }
  keyboard->FadeOutAsCorrect();
  resetButton->SetInteractable(false);
  sentence->Finish();
  submitStatus = 1;
}
