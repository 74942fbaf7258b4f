#include "questionstyles/numbers/QSText.h"

#include <stdexcept>

#include "engine/values/Chars.h"
#include "questionstyles/numbers/ThousandsCommas.h"
#include "questionstyles/parts/keys/TypingCursor.h"

QUESTION_STYLE(QSText, {"text"})

void QSText::LoadQuestion(const Question& question) {
  // In some countries, the comma is the decimal point instead of a thousands separator.
  const std::string number = Chars::ReplaceAll(question.a, ",", numberpad->OtherLocale() ? "." : "");
  const std::optional<Decimal> response = Decimal::Parse(number);
  if (!response || *response < 0) throw std::invalid_argument("the answer cannot be typed");
  correctResponse = *response;

  prependUnits = Chars::IsBlank(question.b);
  units = Chars::Trim(prependUnits ? question.c : question.b);
  const bool isLitres = !prependUnits && (units == "l" || units == "L");
  if (isLitres) units = "ℓ";  // a plain l looks like a 1
  SetUpKeypad();
}

void QSText::TypeKey(const std::string& key) {
  const bool isSecondPoint = (key == "." || key == ",") && typed.contains(key);
  const bool isFull = TypedNumberWithCommas().size() >= maxAnswerLength;
  if (!isSecondPoint && !isFull) SetTypedText(typed + key);
}

void QSText::DeleteLastDigit() {
  if (!typed.empty()) SetTypedText(typed.substr(0, typed.size() - 1));
}

void QSText::SetTypedText(std::string keys) {
  typed = std::move(keys);
  std::string unitBefore, unitAfter;  // the unit only shows while there's a number
  if (!typed.empty()) {
    if (prependUnits) unitBefore = units + " ";
    else unitAfter = " " + units;
  }
  SetAnswerText(unitBefore + TypedNumberWithCommas() + unitAfter);
  answerLabel->object->GetInSubtree<TypingCursor>()->trailingCharacters = Chars::Length(unitAfter);
}

// Adds no commas in countries where a comma is the decimal point.
std::string QSText::TypedNumberWithCommas() {
  return numberpad->OtherLocale() ? typed : numbers::WithThousandsCommas(typed);
}

// A single point isn't a number, so it never equals the answer.
void QSText::CheckAnswer() {
  const std::optional<Decimal> number = Decimal::Parse(typed);  // also accepts a comma as the decimal point
  MarkAnswer(number == correctResponse);
  if (!ShouldShowMistake()) return;
  if (!answerChosen) answerChosen = number ? number->ToString() : typed;
  SetTypedText("");
  answerBox->ShowMistake();
}
