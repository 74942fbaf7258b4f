#include "questionstyles/typing/QSTypeTe.h"

#include <stdexcept>

#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"
#include "questionstyles/parts/keys/TypedAnswer.h"
#include "ui/keys/TypedText.h"

static QuestionTheme TypeTeTheme(const Question& question) {
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) return ProductTheme(question);
  return ProductTheme(Terms::questionTypeTe());
}

QUESTION_STYLE(QSTypeTe, {"typete", TypeTeTheme})

void QSTypeTe::LoadQuestion(const Question& question) {
  defaultWidth = answerBackShadow->object->Width();
  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  if (isSpelling) correctAnswers = {question.question};
  else correctAnswers = Chars::Split(question.a, "|");
  std::erase_if(correctAnswers, [](const std::string& answer) { return Chars::IsBlank(answer); });
  if (correctAnswers.empty()) throw std::invalid_argument("there is no answer");
  SetUpExampleSentence(question.d, question.question);

  keyboard->letterExtension = {this, [this] { UpdateLabel(); }};
  keyboard->backspaceExtension = {this, [this] { UpdateLabel(); }};
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
}

// Only shows the sentence if the word occurs in it exactly once, and if there's room for it.
void QSTypeTe::SetUpExampleSentence(const std::string& sentence, const std::string& word) {
  std::vector<std::string> textAroundWord;
  if (!word.empty()) textAroundWord = Chars::Split(sentence, word);
  const bool hasWordOnce = textAroundWord.size() == 2;
  const bool hasPicture = sentence.contains('#');
  const bool isUsable = hasWordOnce && !hasPicture;
  exampleSentence->SetActive(isUsable);
  if (!isUsable) return;

  exampleSentenceStart->SetText(textAroundWord[0]);
  exampleSentenceEnd->SetText(textAroundWord[1]);
  UpdateLabel();  // sets the width of the gap
  LayoutNow(*exampleSentence);

  constexpr float minScale = 0.7f, margins = 64;
  const float scale = std::min(1.f, (maxWidth->Width() - margins) / exampleSentence->Width());
  const bool isReadable = scale > minScale;
  exampleSentence->SetScale(scale);
  exampleSentence->SetActive(isReadable);
  if (isReadable) answers->SetAnchoredPosition({-190, 0});  // next to the sentence's speaker button
}

// --- Typing

int QSTypeTe::LengthOfLongestAnswer() const {
  int longest = 0;
  for (const std::string& answer : correctAnswers) longest = std::max(longest, Chars::Length(answer));
  return longest;
}

void QSTypeTe::UpdateLabel() {
  FitAnswerInBox();
  visibleAnswer->SetText(hiddenAnswer->GetText());
  visibleAnswer->SetWrap(overflowing);
  exampleAnswer->SetText(hiddenAnswer->GetText());
  cursor->SetActive(visibleAnswer->Layout().Lines().size() < 2);
}

// The box grows with the text. Once it can't grow any more, the text shrinks, and letters that no answer needs are
// refused.
void QSTypeTe::FitAnswerInBox() {
  constexpr float margins = 64;
  constexpr int maxExtraLetters = 10;
  const std::string typed = hiddenAnswer->GetText();
  const float neededWidth = hiddenAnswer->PreferredSize().x + margins;
  const bool fits = neededWidth <= maxWidth->Width();
  if (fits) {
    const float boxWidth = std::max(defaultWidth, neededWidth);
    overflowing = false;
    answerBackShadow->object->SetWidth(boxWidth);
    exampleAnswerBack->object->SetWidth(boxWidth * 0.4f);
    return;
  }

  // The text only starts to shrink if an answer needs so many letters. Once it has shrunk, there's room for a few more.
  const int extraLetters = Chars::Length(typed) - LengthOfLongestAnswer();
  const bool isRefused = overflowing ? extraLetters >= maxExtraLetters : extraLetters > 0;
  if (isRefused) hiddenAnswer->SetText(TypedText::WithoutLastCharacter(typed));
  else overflowing = true;
}

// --- Marking

void QSTypeTe::CheckAnswer() {
  const std::string typed = NormaliseAnswer(hiddenAnswer->GetText());
  const bool isCorrect = std::ranges::count(correctAnswers, typed, NormaliseAnswer) > 0;
  SubmitTypedAnswer(*this, isCorrect, *keyboard, *answerBox);
  if (isCorrect && !InAssessment()) ShowAsCorrect();
}

void QSTypeTe::ShowAsCorrect() {
  cursor->SetActive(false);
  for (const Ref<Graphic>& back : {answerBack, exampleAnswerBack})
    back->SetColor(BrandColor::SetSaturation(BrandColor::Green, 0.1f));
  answerBackShadow->SetColor(BrandColor::Green);
  for (const Ref<Text>& label : {visibleAnswer, exampleAnswer}) label->SetColor(Palette::success);
}
