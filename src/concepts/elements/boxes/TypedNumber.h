// A number as the child types and sees it: "1,234.5" or "1.234,5", and while they are typing, "-", "0." or nothing.
#pragma once

#include <optional>
#include <string>

#include "engine/values/culture/Culture.h"

class TypedNumber {
 public:
  explicit TypedNumber(Culture culture) : culture(std::move(culture)) {}

  // Removes spaces, group separators and leading zeros. Returns nothing if `value` is too long or not a number.
  std::optional<std::string> Normalised(const std::string& value) const;
  std::string Written(const std::string& plain) const;  // with group separators and all of its decimal places
  Decimal Parse(const std::string& shown) const;

  // `key` is a digit, "-" or the decimal separator.
  std::string WithKeyAppended(const std::string& shown, const std::string& key, int maxDigits) const;
  std::string WithoutLastCharacter(const std::string& shown) const;

 private:
  Culture culture;

  std::string WithoutGroupSeparators(const std::string& text) const;
  std::string WithoutGroupSeparatorsAndSign(const std::string& shown) const;
};
