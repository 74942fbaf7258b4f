// A number as the child types and sees it: "1,234.5" or "1.234,5", and while they are typing, "-", "0." or nothing.
#pragma once

#include <optional>
#include <string>

#include "engine/values/culture/Culture.h"

class TypedNumber {
 public:
  explicit TypedNumber(Culture culture) : culture(std::move(culture)) {}

  // Removes spaces, group separators and leading zeros: "1,234.5" becomes "1234.5", and in Spanish, "1.234,5" becomes
  // "1234,5". Returns nothing if `value` is too long or not a number.
  std::optional<std::string> Normalised(const std::string& value) const;
  // Adds group separators, and keeps all decimal places. Like the result of Normalised, `plain` must have the culture's
  // own decimal separator.
  std::string Written(const std::string& plain) const;
  Decimal Parse(const std::string& shown) const;

  // `key` is a digit, "-" or the decimal separator.
  std::string WithKeyAppended(const std::string& shown, const std::string& key, int maxDigits) const;
  std::string WithoutLastCharacter(const std::string& shown) const;

 private:
  Culture culture;

  std::string WithoutGroupSeparators(const std::string& text) const;
  std::string WithoutGroupSeparatorsAndSign(const std::string& shown) const;
};
