// Checks written arithmetic, such as long division.
#include <algorithm>

#include "RowCheck.h"

namespace operationChecks {

static bool IsPlainNumber(const std::string& text) {
  return !text.empty() && text.find_first_not_of("0123456789.") == text.npos && std::ranges::count(text, '.') <= 1 &&
         text.front() != '.' && text.back() != '.';
}

static size_t Decimals(const std::string& number) {
  return number.contains('.') ? number.size() - number.find('.') - 1 : 0;
}

// Checks the working numbers of a long division. 156 ÷ 12 = 13 has 12|36|36|0: for each step, what is taken away, and
// what is left with the next digit. Their first digits have fixed columns, so shorter numbers need leading zeros. The
// remainder can have one digit less, because it comes without a next digit.
static std::string WorkingProblem(const std::vector<std::string>& numbers) {
  if (numbers.size() % 2 != 0) return "working numbers must come in pairs: what is taken away, and what is left";
  const size_t width = numbers.front().size();
  for (size_t i = 1; i < numbers.size(); ++i) {
    const bool isRemainder = i + 1 == numbers.size();
    const size_t minWidth = isRemainder ? width - 1 : width;
    if (numbers[i].size() < minWidth)
      return "add leading zeros to " + numbers[i] + ", or it will be in the wrong columns";
  }
  return "";
}

// `parts` has the quotient, the working numbers and the remainder.
static std::string DivisionProblem(const std::vector<std::string>& parts, double dividend, double divisor) {
  const double quotient = std::stod(parts.front());
  const double remainder = parts.size() > 1 ? std::stod(parts.back()) : 0;
  if (divisor == 0 || remainder >= divisor || !IsSameAmount(quotient * divisor + remainder, dividend))
    return "the answer doesn't match the division";
  if (remainder > 99) return "the remainder only has room for two digits";
  const bool isLongDivision = parts.size() > 2;
  return isLongDivision ? WorkingProblem({parts.begin() + 1, parts.end()}) : "";
}

static std::string ProductProblem(const std::vector<std::string>& parts, double product) {
  if (!IsSameAmount(std::stod(parts.back()), product)) return "the answer doesn't match the multiplication";
  double sum = 0;
  for (size_t i = 0; i + 1 < parts.size(); ++i) sum += std::stod(parts[i]);
  return parts.size() == 1 || IsSameAmount(sum, product) ? "" : "the partial products don't add up to the product";
}

// "Work out 96 ÷ 4." has a = "24", b = "96", c = "/" and d = "4". In a, the steps of the working can be next to the
// answer.
static std::string OperationProblem(const CheckedRow& row) {
  std::vector<std::string> parts = Pieces(row.a, '|');
  std::erase(parts, "HELP");  // some answers have this mark, which the app ignores
  if (parts.empty() || !std::ranges::all_of(parts, IsPlainNumber) || !IsPlainNumber(row.b) || !IsPlainNumber(row.d))
    return "write a, b and d with only digits and at most one decimal point";
  if (parts.size() > 1 && (row.a + row.b + row.d).contains('.'))
    return "decimals aren't allowed if a has several parts";

  const double first = std::stod(row.b);
  const double second = std::stod(row.d);
  const std::string& sign = row.c;
  if (sign == "/") return DivisionProblem(parts, first, second);
  if (sign == "x" || sign == "*") return ProductProblem(parts, first * second);
  if (sign != "+" && sign != "-") return "the sign in c must be one of + - x * /";

  if (parts.size() > 1) return "an addition or a subtraction can only have one answer";
  const double result = sign == "+" ? first + second : first - second;
  if (!IsSameAmount(std::stod(parts[0]), result)) return "the answer doesn't match the sum";
  if (Decimals(parts[0]) != std::max(Decimals(row.b), Decimals(row.d)))
    return "write the answer with as many decimal places as the number that has most";
  return "";
}

}  // namespace operationChecks

ROW_CHECK("operation", "maths", operationChecks::OperationProblem)
ROW_CHECK("operationusa", "maths", operationChecks::OperationProblem)
