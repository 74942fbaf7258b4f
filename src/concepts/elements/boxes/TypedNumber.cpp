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
  plain.erase(0, plain.find_first_not_of('0'));
  if (plain.empty()) return "0";
  if (plain.size() > ConceptConstants::maxTextInputDigits || Decimal::Parse(plain, 0) == 0) return {};
  return plain;
}

std::string TypedNumber::Written(const std::string& plain) const {
  const std::string& point = culture.DecimalSeparator();
  const size_t at = plain.find(point), places = at == plain.npos ? 0 : plain.size() - at - point.size();
  return culture.FormatNumber(Decimal::Parse(plain, 0), "n" + std::to_string(places)) +
         (plain.ends_with(point) ? point : "");
}

std::string TypedNumber::WithKeyAppended(const std::string& shown, const std::string& key, int maxDigits) const {
  if (key == "-") return shown.starts_with('-') ? shown.substr(1) : "-" + shown;
  const std::string bare = WithoutGroupSeparatorsAndSign(shown), &point = culture.DecimalSeparator();
  const int digits = Chars::ReplaceAll(bare, point, "").size();
  if (digits >= maxDigits || (key == point && bare.contains(point)) || (key == "0" && bare == "0")) return shown;
  return LeadingMinus(shown) + Written(bare + key);
}

std::string TypedNumber::WithoutLastCharacter(const std::string& shown) const {
  if (shown.size() <= 1 || shown.contains('?')) return "";
  if (shown == "-0") return "-";
  return LeadingMinus(shown) + Written(WithoutGroupSeparatorsAndSign(shown.substr(0, shown.size() - 1)));
}
