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
  const std::string& typed = answerLabel->GetText();
  bool isSecondSign = (key == "." || key == ",") && typed.contains(key);
  if (!isSecondSign && typed.size() < 5) SetAnswerText(typed + key);
}

void QSEqn::DeleteLastDigit() {
  std::string typed = answerLabel->GetText();
  if (!typed.empty()) SetAnswerText(Chars::Part(typed, 0, Chars::Length(typed) - 1));
}

void QSEqn::SetAnswerText(const std::string& text) {
  answerLabel->SetText(Chars::Trim(text));
  bool isReady = !answerLabel->GetText().empty();
  doneButton->SetReady(isReady);
  answerAreaBorder->SetColor(isReady ? BrandColor::questionStyleMainColours[colorIndex]
                                     : Color(0.882f, 0.882f, 0.882f));
}

// Anything that isn't a number, such as a single point, becomes NaN, which never equals the answer.
void QSEqn::CheckAnswer() {
  constexpr float none = std::numeric_limits<float>::quiet_NaN();
  bool isCorrect = ParseFloat(answerLabel->GetText(), none) == ParseFloat(Chars::Trim(answer), none);
  submitStatus = isCorrect ? 1 : -1;
  if (isCorrect || InAssessment()) return;
  SetAnswerText("");
  answerBox->ShowMistake();
}
