#include "questionstyles/typing/QSLcwc.h"

#include <algorithm>

#include "localisation/Terms.h"
#include "questionstyles/parts/keys/TypedAnswer.h"
#include "ui/keys/TypedText.h"

QUESTION_STYLE(QSLcwc, {"lcwc", [](const Question&) { return ThemeWithQuestionText(Terms::questionLCWCType()); }})

void QSLcwc::LoadQuestion(const Question& question) {
  // The keyboard only has a straight apostrophe.
  word = Chars::ReplaceAll(question.question, "’", "'");
  keyboard->maxTextLength = std::max(keyboard->maxTextLength, Chars::Length(word));  // teachers' words can be long
  sliderTab->SetWord(word);
  sliderTab->onTouched = {this, [this] { keyboard->Disable(); }};
  sliderTab->onReleased = {this, [this](bool isCovered) {
                             if (isCovered) keyboard->Enable();
                             else keyboard->Disable();
                           }};
  keyboard->letterExtension = {this, [this] { RemoveOverflowingLetter(); }};
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  keyboard->Disable();
}

// Refuses letters that don't fit, but only once the text is longer than the word. Until then, long text is shown in
// smaller letters.
void QSLcwc::RemoveOverflowingLetter() {
  const Ref<Text> label = keyboard->target;
  const std::string typed = label->GetText();
  const bool isLongerThanWord = Chars::Length(typed) > Chars::Length(word);
  const bool isTooWide = label->PreferredSize().x > maxTextWidth;
  if (isLongerThanWord && isTooWide) label->SetText(TypedText::WithoutLastCharacter(typed));
}

void QSLcwc::CheckAnswer() {
  const std::string typed = keyboard->target->GetText();
  const bool isCorrect = NormaliseAnswer(typed) == NormaliseAnswer(word);
  SubmitTypedAnswer(*this, isCorrect, *keyboard, *answerBox);
}
