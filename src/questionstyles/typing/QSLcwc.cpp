#include "questionstyles/typing/QSLcwc.h"

#include <algorithm>

#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "ui/keys/TypedText.h"

QUESTION_STYLE(QSLcwc, {"lcwc", [](const Question&) { return ThemeWithQuestionText(Terms::questionLCWCType()); }})

void QSLcwc::LoadQuestion(const Question& question) {
  word = Chars::ReplaceAll(question.question, "’", "'");
  keyboard->maxTextLength = std::max(keyboard->maxTextLength, Chars::Length(word));  // teachers' words can be long
  sliderTab->SetWord(word);
  sliderTab->onTouched = {this, [this] { keyboard->Disable(); }};
  sliderTab->onReleased = {this, [this](bool isCovered) { isCovered ? keyboard->Enable() : keyboard->Disable(); }};
  keyboard->letterExtension = {this, [this] { RemoveOverflowingLetter(); }};
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  keyboard->Disable();
}

// Refuses letters that don't fit, but only once the text is longer than the word. Until then, long text is shown in
// smaller letters.
void QSLcwc::RemoveOverflowingLetter() {
  const std::string typed = keyboard->target->GetText();
  if (Chars::Length(typed) > Chars::Length(word) && keyboard->target->PreferredSize().x > maxTextWidth)
    keyboard->target->SetText(TypedText::WithoutLastCharacter(typed));
}

void QSLcwc::CheckAnswer() {
  bool isCorrect = QTemplate::NormaliseAnswer(keyboard->target->GetText()) == QTemplate::NormaliseAnswer(word);
  if (InAssessment()) {
    keyboard->Disable();
    submitStatus = isCorrect ? 1 : -1;
  } else if (isCorrect) {
    keyboard->FadeOutAsCorrect();
    submitStatus = 1;
  } else {
    keyboard->ShowConfirmationOverlay({this, [this] { SubmitMistake(); }});
  }
}

void QSLcwc::SubmitMistake() {
  submitStatus = -1;
  answerBox->ShowMistake();
}
