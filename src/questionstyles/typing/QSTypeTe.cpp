#include "questionstyles/typing/QSTypeTe.h"

#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"
#include "questionstyles/QTemplate.h"
#include "ui/keys/TypedText.h"

QUESTION_STYLE(QSTypeTe, {"typete", [](const Question& question) {
                            return BuildSettings::IsCurrentProduct(Constants::SPELL)
                                       ? ProductTheme(Terms::questionTypeTe())
                                       : ProductTheme(question);
                          }})

void QSTypeTe::LoadQuestion(const Question& question) {
  defaultWidth = answerBackShadow->object->Width();
  correctAnswers = BuildSettings::IsCurrentProduct(Constants::SPELL) ? std::vector{question.question}
                                                                     : Chars::Split(question.a, "|");
  std::erase_if(correctAnswers, [](const std::string& answer) { return Chars::IsBlank(answer); });
  SetUpExampleSentence(question.d, question.question);

  keyboard->letterExtension = keyboard->backspaceExtension = {this, [this] { UpdateLabel(); }};
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
}

// Only shows the sentence if the word occurs in it exactly once, and if there's room for it.
void QSTypeTe::SetUpExampleSentence(const std::string& sentence, const std::string& word) {
  std::vector<std::string> parts = word.empty() ? std::vector<std::string>() : Chars::Split(sentence, word);
  bool hasGap = parts.size() == 2 && !sentence.contains('#');
  exampleSentence->SetActive(hasGap);
  if (!hasGap) return;
  exampleSentenceStart->SetText(parts[0]);
  exampleSentenceEnd->SetText(parts[1]);
  UpdateLabel();
  LayoutNow(*exampleSentence);
  constexpr float smallest = 0.7f;
  const float scale = std::min(1.f, (maxWidth->Width() - 64) / exampleSentence->Width());
  exampleSentence->SetScale(scale);
  exampleSentence->SetActive(scale > smallest);
  if (exampleSentence->ActiveSelf()) answers->SetAnchoredPosition({-190, 0});  // next to the sentence's speaker button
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
  constexpr float room = 64;
  const std::string typed = hiddenAnswer->GetText();
  const int length = Chars::Length(typed), longest = LengthOfLongestAnswer();
  const float width = hiddenAnswer->PreferredSize().x + room;
  if (width <= maxWidth->Width()) {
    overflowing = false;
    const float boxWidth = std::max(defaultWidth, width);
    answerBackShadow->object->SetWidth(boxWidth);
    exampleAnswerBack->object->SetWidth(boxWidth * 0.4f);
  } else if ((!overflowing && length > longest) || length >= longest + 10) {
    hiddenAnswer->SetText(TypedText::WithoutLastCharacter(typed));
  } else {
    overflowing = true;
  }
}

// --- Marking

void QSTypeTe::CheckAnswer() {
  std::string typed = QTemplate::NormaliseAnswer(hiddenAnswer->GetText());
  bool isCorrect =
      Some(correctAnswers, [&](const std::string& answer, int) { return QTemplate::NormaliseAnswer(answer) == typed; });
  if (InAssessment()) {
    keyboard->Disable();
    submitStatus = isCorrect ? 1 : -1;
  } else if (isCorrect) {
    ShowAsCorrect();
    submitStatus = 1;
  } else {
    keyboard->ShowConfirmationOverlay({this, [this] { SubmitMistake(); }});
  }
}

void QSTypeTe::ShowAsCorrect() {
  keyboard->FadeOutAsCorrect();
  cursor->SetActive(false);
  for (const Ref<Graphic>& back : {answerBack, exampleAnswerBack})
    back->SetColor(BrandColor::SetSaturation(BrandColor::Green, 0.1f));
  answerBackShadow->SetColor(BrandColor::Green);
  for (const Ref<Text>& label : {visibleAnswer, exampleAnswer}) label->SetColor(Palette::success);
}

void QSTypeTe::SubmitMistake() {
  submitStatus = -1;
  answerBox->ShowMistake();
}
