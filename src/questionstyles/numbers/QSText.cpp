#include "questionstyles/numbers/QSText.h"

#include <stdexcept>

#include "engine/values/Chars.h"
#include "questionstyles/parts/keys/TypingCursor.h"

QUESTION_STYLE(QSText, {"text"})

void QSText::LoadQuestion(const Question& question) {
  const auto number = Decimal::Parse(Chars::ReplaceAll(question.a, ",", numberpad->OtherLocale() ? "." : ""));
  if (!number || *number < 0) throw std::invalid_argument("the answer cannot be typed");
  correctResponse = *number;

  prependUnits = Chars::IsBlank(question.b);
  units = Chars::Trim(prependUnits ? question.c : question.b);
  if (!prependUnits && (units == "l" || units == "L")) units = "ℓ";  // a plain l looks like a 1
  QSEqn::LoadQuestion(question);
}

void QSText::TypeKey(const std::string& key) {
  const bool isSecondSign = (key == "." || key == ",") && typed.contains(key);
  if (!isSecondSign && TypedNumberWithCommas().size() < maxAnswerLength) SetTypedText(typed + key);
}

void QSText::DeleteLastDigit() {
  if (!typed.empty()) SetTypedText(typed.substr(0, typed.size() - 1));
}

void QSText::SetTypedText(std::string keys) {
  typed = std::move(keys);
  if (typed.empty()) SetAnswerText("");
  else SetAnswerText(prependUnits ? units + " " + TypedNumberWithCommas() : TypedNumberWithCommas() + " " + units);
  const bool isUnitBehind = !typed.empty() && !prependUnits;
  answerLabel->object->GetInSubtree<TypingCursor>()->trailingCharacters = isUnitBehind ? Chars::Length(units) + 1 : 0;
}

std::string QSText::TypedNumberWithCommas() {
  if (numberpad->OtherLocale()) return typed;
  std::string number = typed;
  for (int place = int(std::min(typed.find('.'), typed.size())) - 3; place > 0; place -= 3) number.insert(place, ",");
  return number;
}

// A single point isn't a number, so it never equals the answer.
void QSText::CheckAnswer() {
  const std::optional<Decimal> value = Decimal::Parse(typed);
  submitStatus = value == correctResponse ? 1 : -1;
  if (submitStatus == 1 || InAssessment()) return;
  if (!answerChosen) answerChosen = value ? value->ToString() : typed;
  SetTypedText("");
  answerBox->ShowMistake();
}
