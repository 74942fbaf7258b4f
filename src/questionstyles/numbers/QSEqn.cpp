#include "questionstyles/numbers/QSEqn.h"

#include <limits>

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Random.h"

QUESTION_STYLE(QSEqn, {"eqn"})

void QSEqn::LoadQuestion(const Question& question) {
  answer = question.a;
  colorIndex = Random::Whole(0, int(BrandColor::questionStyleBackgroundColours.size()));
  const Color& mainColour = BrandColor::questionStyleMainColours[colorIndex];
  ExerciseManager()->background->SetColor(BrandColor::questionStyleBackgroundColours[colorIndex]);
  numberpad->object->Get<Graphic>()->SetColor(mainColour);
  doneButton->SetMainColour(mainColour);

  numberpad->numberOverride = {this, [this](const std::string& key) { TypeKey(key); }};
  numberpad->backspaceOverride = {this, [this] { DeleteLastDigit(); }};
  numberpad->doneButton = doneButton->button;
  doneButton->button->onClick.Add(this, [this] { CheckAnswer(); });
  SetAnswerText("");
}

void QSEqn::TypeKey(const std::string& key) {
  constexpr size_t maxLength = 5;
  const std::string& typed = answerLabel->GetText();
  const bool isSecondPoint = (key == "." || key == ",") && typed.contains(key);
  if (!isSecondPoint && typed.size() < maxLength) SetAnswerText(typed + key);
}

void QSEqn::DeleteLastDigit() {
  std::string typed = answerLabel->GetText();
  if (!typed.empty()) SetAnswerText(Chars::Part(typed, 0, Chars::Length(typed) - 1));
}

void QSEqn::SetAnswerText(const std::string& text) {
  answerLabel->SetText(Chars::Trim(text));
  const bool isReady = !answerLabel->GetText().empty();
  const Color readyColour = BrandColor::questionStyleMainColours[colorIndex];
  const Color emptyColour(0.882f, 0.882f, 0.882f);
  doneButton->SetReady(isReady);
  answerAreaBorder->SetColor(isReady ? readyColour : emptyColour);
}

void QSEqn::CheckAnswer() {
  // Anything that isn't a number, such as a single point, becomes NaN, which never equals the answer.
  constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();
  const float typedNumber = ParseFloat(answerLabel->GetText(), notANumber);
  const float correctNumber = ParseFloat(Chars::Trim(answer), notANumber);
  const bool isCorrect = typedNumber == correctNumber;

  MarkAnswer(isCorrect);
  if (isCorrect || InAssessment()) return;
  SetAnswerText("");
  answerBox->ShowMistake();
}
