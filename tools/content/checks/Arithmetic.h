// Works out sums as a child reads them, so that checks and tests don't have to trust the rules that made the sums.
#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

// Reads sums such as "6 × (3 + 4²) − {{1/2}}". Returns null for any other string.
class ArithmeticReader {
 public:
  static std::optional<double> Read(const std::string& text) {
    ArithmeticReader reader{text};
    const auto value = reader.Sum();
    const bool isAllRead = reader.at == text.size();
    return isAllRead ? value : std::nullopt;
  }

 private:
  explicit ArithmeticReader(const std::string& text) : text(text) {}

  const std::string& text;
  size_t at = 0;

  size_t AfterBlanks(size_t from) const { return std::min(text.find_first_not_of(' ', from), text.size()); }

  bool Take(const std::string& sign) {
    const size_t start = AfterBlanks(at);
    if (text.compare(start, sign.size(), sign) != 0) return false;
    at = AfterBlanks(start + sign.size());
    return true;
  }

  std::optional<double> Sum() {
    auto value = Product();
    while (value) {
      if (Take("+")) value = Joined(value, Product(), [](double a, double b) { return a + b; });
      else if (Take("−")) value = Joined(value, Product(), [](double a, double b) { return a - b; });
      else break;
    }
    return value;
  }

  std::optional<double> Product() {
    auto value = Single();
    while (value) {
      if (Take("×")) value = Joined(value, Single(), [](double a, double b) { return a * b; });
      else if (Take("÷")) value = Joined(value, Single(), [](double a, double b) { return a / b; });
      else break;
    }
    return value;
  }

  template <class Join>
  static std::optional<double> Joined(std::optional<double> a, std::optional<double> b, Join join) {
    return a && b ? std::optional(join(*a, *b)) : std::nullopt;
  }

  std::optional<double> Single() {
    std::optional<double> value;
    if (Take("(")) {
      value = Sum();
      if (!Take(")")) return {};
    } else if (Take("−")) {
      value = Single();
      if (value) value = -*value;
    } else {
      value = Number();
      if (text.compare(at, 2, "{{") == 0) value = value.value_or(0) + Stacked().value_or(NAN);
    }
    if (value && Take("²")) value = *value * *value;
    if (value && Take("³")) value = *value * *value * *value;
    return value;
  }

  std::optional<double> Number() {
    std::string digits;
    const auto isPartOfNumber = [](char letter) {
      return (letter >= '0' && letter <= '9') || letter == '.' || letter == ',';
    };
    for (; at < text.size() && isPartOfNumber(text[at]); ++at)
      if (text[at] != ',') digits += text[at];
    at = AfterBlanks(at);
    if (digits.empty() || digits == ".") return {};
    return std::stod(digits);
  }

  std::optional<double> Stacked() {
    at += 2;
    auto top = Number();
    if (!Take("/")) return {};
    auto bottom = Number();
    return Take("}}") ? Joined(top, bottom, [](double a, double b) { return a / b; }) : std::nullopt;
  }
};
