#include "questionstyles/numbers/QSEqn.h"

#include <fmt/format.h>

#include <limits>
#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Random.h"

QUESTION_STYLE(QSEqn, {"eqn"})

// Anything that isn't a number, such as a single point, becomes NaN, which never equals the answer.
static float ReadNumber(const std::string& text) { return ParseFloat(text, std::numeric_limits<float>::quiet_NaN()); }

void QSEqn::LoadQuestion(const Question& question) {
  correctNumber = ReadNumber(Chars::Trim(question.a));
  constexpr float largestNumber = 99'999;  // larger ones could be short, such as 1e+16
  const std::string shortestAnswer = fmt::format("{}", correctNumber);
  const bool fitsIntoBox = correctNumber <= largestNumber && shortestAnswer.size() <= maxLength;
  const bool canBeTyped = fitsIntoBox && correctNumber >= 0;  // the keypad has no minus sign
  if (!canBeTyped) throw std::invalid_argument("the answer cannot be typed");
  SetUpKeypad();
}

void QSEqn::SetUpKeypad() {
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
  const bool isCorrect = ReadNumber(answerLabel->GetText()) == correctNumber;
  MarkAnswer(isCorrect);
  if (isCorrect || InAssessment()) return;
  SetAnswerText("");
  answerBox->ShowMistake();
}
