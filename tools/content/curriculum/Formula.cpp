#include "Formula.h"

#include <cmath>
#include <functional>
#include <numeric>
#include <regex>
#include <vector>

#include "tools/content/NumberWords.h"

ExactNumber::ExactNumber(long long t, long long b) : top(t), bottom(b) {
  if (bottom == 0) throw UnsuitableValues("division by zero");
  const long long sign = bottom < 0 ? -1 : 1;
  const long long divisor = sign * std::gcd(top, bottom);
  top /= divisor;
  bottom /= divisor;
}

namespace {

ExactNumber Add(ExactNumber a, ExactNumber b) { return {a.top * b.bottom + b.top * a.bottom, a.bottom * b.bottom}; }
ExactNumber Subtract(ExactNumber a, ExactNumber b) { return Add(a, {-b.top, b.bottom}); }
ExactNumber Multiply(ExactNumber a, ExactNumber b) { return {a.top * b.top, a.bottom * b.bottom}; }
ExactNumber Divide(ExactNumber a, ExactNumber b) { return {a.top * b.bottom, a.bottom * b.top}; }

const ExactNumber& Number(const Value& value) {
  if (auto* number = std::get_if<ExactNumber>(&value)) return *number;
  throw std::runtime_error("\"" + std::get<std::string>(value) + "\" is not a number");
}

long long Whole(const Value& value) {
  if (!Number(value).IsWhole()) throw UnsuitableValues("not a whole number");
  return Number(value).top;
}

long long Divisor(const Value& value) {
  const long long divisor = Whole(value);
  if (divisor == 0) throw UnsuitableValues("division by zero");
  return divisor;
}

// Rounds halves up, as children learn it.
long long RoundTo(long long number, long long step) { return (number + step / 2) / step * step; }

using Arguments = std::vector<Value>;
const std::map<std::string, std::function<Value(const Arguments&)>, std::less<>> functions = {
    {"mod", [](auto& a) { return ExactNumber(Whole(a.at(0)) % Divisor(a.at(1))); }},
    {"div", [](auto& a) { return ExactNumber(Whole(a.at(0)) / Divisor(a.at(1))); }},
    {"gcd", [](auto& a) { return ExactNumber(std::gcd(Whole(a.at(0)), Whole(a.at(1)))); }},
    {"lcm", [](auto& a) { return ExactNumber(std::lcm(Whole(a.at(0)), Whole(a.at(1)))); }},
    {"abs", [](auto& a) { return ExactNumber(std::abs(Number(a.at(0)).top), Number(a.at(0)).bottom); }},
    {"round", [](auto& a) { return ExactNumber(RoundTo(Whole(a.at(0)), Divisor(a.at(1)))); }},
    {"pick", [](auto& a) { return a.at(Whole(a.at(0))); }},
    {"if", [](auto& a) { return Number(a.at(0)) == ExactNumber(0) ? a.at(2) : a.at(1); }},
    {"words", [](auto& a) { return NumberInWords(Whole(a.at(0))); }},
    {"money", [](auto& a) { return MoneyText(Whole(a.at(0))); }},
    {"clock", [](auto& a) { return ClockText(Whole(a.at(0))); }},
    {"timewords", [](auto& a) { return TimeInWords(Whole(a.at(0))); }},
};

// Parses a formula. Comparisons consist of sums, sums of products, and products of single values.
class FormulaReader {
 public:
  FormulaReader(std::string_view text, const Names& names) : text(text), names(names) {}

  Value ReadAll() {
    Value value = ReadComparison();
    SkipBlanks();
    if (at != text.size()) Fail();
    return value;
  }

 private:
  std::string_view text;
  const Names& names;
  size_t at = 0;

  [[noreturn]] void Fail() const { throw std::runtime_error("cannot read the formula \"" + std::string(text) + "\""); }

  void SkipBlanks() {
    while (at < text.size() && text[at] == ' ') ++at;
  }

  bool Take(std::string_view sign) {
    SkipBlanks();
    if (!text.substr(at).starts_with(sign)) return false;
    at += sign.size();
    return true;
  }

  Value ReadComparison() {
    Value left = ReadSum();
    for (std::string_view sign : {"!=", "<=", ">=", "=", "<", ">"}) {
      if (Take(sign)) return ExactNumber(Holds(left, sign, ReadSum()));
    }
    return left;
  }

  static bool Holds(const Value& left, std::string_view sign, const Value& right) {
    if (sign == "=") return left == right;
    if (sign == "!=") return left != right;
    const ExactNumber a = Number(left);
    const ExactNumber b = Number(right);
    if (sign == "<") return a < b;
    if (sign == ">") return b < a;
    if (sign == "<=") return !(b < a);
    return !(a < b);
  }

  Value ReadSum() {
    Value value = ReadProduct();
    while (true) {
      if (Take("+")) value = Add(Number(value), Number(ReadProduct()));
      else if (Take("-")) value = Subtract(Number(value), Number(ReadProduct()));
      else return value;
    }
  }

  Value ReadProduct() {
    Value value = ReadSingle();
    while (true) {
      if (Take("*")) value = Multiply(Number(value), Number(ReadSingle()));
      else if (Take("/")) value = Divide(Number(value), Number(ReadSingle()));
      else return value;
    }
  }

  Value ReadSingle() {
    if (Take("(")) {
      Value value = ReadComparison();
      if (!Take(")")) Fail();
      return value;
    }
    if (Take("-")) return Subtract(0, Number(ReadSingle()));
    if (Take("\"")) return ReadQuoted();
    SkipBlanks();
    if (at < text.size() && std::isdigit(static_cast<unsigned char>(text[at]))) return ReadDigits();
    return ReadName();
  }

  Value ReadQuoted() {
    size_t end = text.find('"', at);
    if (end == text.npos) Fail();
    std::string_view quoted = text.substr(at, end - at);
    at = end + 1;
    return Fill(quoted, names, Commas::Thousands);
  }

  Value ReadDigits() {
    long long number = 0;
    for (; at < text.size() && std::isdigit(static_cast<unsigned char>(text[at])); ++at)
      number = number * 10 + text[at] - '0';
    return ExactNumber(number);
  }

  Value ReadName() {
    size_t start = at;
    while (at < text.size() && std::isalnum(static_cast<unsigned char>(text[at]))) ++at;
    std::string name(text.substr(start, at - start));
    if (Take("(")) return Call(name);

    const auto found = names.find(name);
    if (found == names.end())
      throw std::runtime_error("there is nothing called \"" + name + "\" in \"" + std::string(text) + "\"");
    return found->second;
  }

  Value Call(const std::string& name) {
    Arguments arguments;
    do arguments.push_back(ReadComparison());
    while (Take(","));
    if (!Take(")")) Fail();

    const auto function = functions.find(name);
    if (function == functions.end()) Fail();
    return function->second(arguments);
  }
};

}  // namespace

Value Evaluate(std::string_view formula, const Names& names) { return FormulaReader(formula, names).ReadAll(); }

ExactNumber EvaluateNumber(std::string_view formula, const Names& names) { return Number(Evaluate(formula, names)); }

long long EvaluateWholeNumber(std::string_view formula, const Names& names) { return Whole(Evaluate(formula, names)); }

static std::string TextOf(const Value& value, Commas commas) {
  if (auto* text = std::get_if<std::string>(&value)) return *text;
  const ExactNumber& number = std::get<ExactNumber>(value);
  return DecimalText(number.top, number.bottom, commas == Commas::Thousands);
}

std::string Fill(std::string_view text, const Names& names, Commas commas) {
  std::string filled;
  while (true) {
    const size_t open = text.find('{');
    filled += text.substr(0, open);
    if (open == text.npos) break;

    const bool isDouble = text.substr(open).starts_with("{{");
    if (isDouble) {
      filled += "{{";
      text.remove_prefix(open + 2);
      continue;
    }

    const size_t close = text.find('}', open);
    if (close == text.npos) throw std::runtime_error("a { has no matching }");
    const std::string_view formula = text.substr(open + 1, close - open - 1);
    filled += TextOf(Evaluate(formula, names), commas);
    text.remove_prefix(close + 1);
  }
  static const std::regex fraction(R"(\[([^\[\]/]+)/([^\[\]/]+)\])");
  return std::regex_replace(filled, fraction, "{{$1/$2}}");
}
