#include "questionstyles/caret/QSCursorType.h"

#include <algorithm>

#include "engine/values/Chars.h"
#include "questionstyles/gaps/GapText.h"
#include "questionstyles/parts/keys/TypedAnswer.h"

QUESTION_STYLE(QSCursorType, {"cursortype", ProductTheme})

// Returns the completed sentence, and the same with single quotation marks instead of double ones. A mixture of the two
// isn't accepted.
static std::vector<std::string> AcceptedSentences(const GapText& text) {
  GapText withSingleMarks = text;
  for (std::string& gap : withSingleMarks.gaps) gap = Chars::ReplaceAll(NormaliseText(gap), "\"", "'");
  return {NormaliseSentence(text.SolvedText()), NormaliseSentence(withSingleMarks.SolvedText())};
}

void QSCursorType::LoadQuestion(const Question& question) {
  const GapText text(question.a);
  plainText = Chars::Trim(text.TextWithoutGaps());
  if (plainText == Chars::Trim(text.SolvedText())) throw std::invalid_argument("the sentence has nothing missing");
  answers = AcceptedSentences(text);

  sentence->onEdit = {this, [this] { resetButton->SetInteractable(sentence->GetText() != plainText); }};
  sentence->ConnectKeyboard(*keyboard);
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  Reset();
}

void QSCursorType::Reset() { sentence->SetText(plainText, Chars::Length(plainText)); }

void QSCursorType::CheckAnswer() {
  const std::string typed = NormaliseSentence(sentence->GetText());
  const bool isCorrect = std::ranges::count(answers, typed) > 0;
  if (!isCorrect) {
    MarkAnswer(false);
    if (!InAssessment()) answerBox->ShowMistake();
    return;
  }

  keyboard->FadeOutAsCorrect();
  resetButton->SetInteractable(false);
  sentence->Finish();
  MarkAnswer(true);
}
