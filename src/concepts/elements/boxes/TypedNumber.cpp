#include "concepts/elements/boxes/TypedNumber.h"

#include <algorithm>

#include "concepts/scrolling/ConceptConstants.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Decimal.h"

static std::string LeadingMinus(const std::string& text) { return text.starts_with('-') ? "-" : ""; }

std::string TypedNumber::WithoutGroupSeparators(const std::string& text) const {
  return Chars::ReplaceAll(text, culture.DecimalSeparator() == "," ? "." : ",", "");
}

std::string TypedNumber::WithoutGroupSeparatorsAndSign(const std::string& shown) const {
  return Chars::ReplaceAll(WithoutGroupSeparators(shown), "-", "");
}

Decimal TypedNumber::Parse(const std::string& shown) const { return Decimal::Parse(WithoutGroupSeparators(shown), 0); }

std::optional<std::string> TypedNumber::Normalised(const std::string& value) const {
  std::string plain = WithoutGroupSeparators(Chars::ReplaceAll(value, " ", ""));
  plain.erase(0, plain.find_first_not_of('0'));  // "007" becomes "7", and "0.5" becomes ".5"
  if (plain.empty()) return "0";

  if (plain.size() > ConceptConstants::maxTextInputDigits) return {};
  const bool isNumber = Decimal::Parse(plain, 0) != 0;  // Parse returns 0 for anything else
  if (!isNumber) return {};
  return plain;
}

std::string TypedNumber::Written(const std::string& plain) const {
  const std::string& point = culture.DecimalSeparator();
  const size_t pointIndex = plain.find(point);
  const size_t decimalPlaces = pointIndex == plain.npos ? 0 : plain.size() - pointIndex - point.size();
  const std::string written = culture.FormatNumber(Decimal::Parse(plain, 0), "n" + std::to_string(decimalPlaces));
  const bool isEndingWithPoint = plain.ends_with(point);  // the child is about to type the decimal places
  return isEndingWithPoint ? written + point : written;
}

std::string TypedNumber::WithKeyAppended(const std::string& shown, const std::string& key, int maxDigits) const {
  const bool isNegative = shown.starts_with('-');
  if (key == "-") return isNegative ? shown.substr(1) : "-" + shown;

  const std::string& point = culture.DecimalSeparator();
  const std::string typed = WithoutGroupSeparatorsAndSign(shown);
  const int digitCount = Chars::ReplaceAll(typed, point, "").size();
  const bool isFull = digitCount >= maxDigits;
  const bool isSecondPoint = key == point && typed.contains(point);
  const bool isSecondZero = key == "0" && typed == "0";
  if (isFull || isSecondPoint || isSecondZero) return shown;
  return LeadingMinus(shown) + Written(typed + key);
}

std::string TypedNumber::WithoutLastCharacter(const std::string& shown) const {
  if (shown.size() <= 1 || shown.contains('?')) return "";
  // Deleting the digit of "-5" leaves "-0", whose 0 the next digit replaces. Another deletion leaves the minus.
  if (shown == "-0") return "-";
  const std::string shortened = shown.substr(0, shown.size() - 1);
  return LeadingMinus(shown) + Written(WithoutGroupSeparatorsAndSign(shortened));  // "1,234" becomes "123"
}
