#include "RowCheck.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <stdexcept>

#include "engine/values/Chars.h"
#include "tools/content/questions/ProductNames.h"

namespace {

constexpr int maxPromptLength = 150;
constexpr int maxHintLength = 120;

// Created when it's first used, because checks register themselves before main() runs.
std::map<std::string, std::map<CurriculumProduct, RowCheck>>& ChecksByCode() {
  static std::map<std::string, std::map<CurriculumProduct, RowCheck>> checks;
  return checks;
}

std::string GeneralProblem(const CheckedRow& row) {
  const std::string shown = ShownText(row);
  if (shown.empty()) return "the question is missing";
  for (const std::string& prompt : Pieces(shown, '|'))
    if (Chars::Length(prompt) > maxPromptLength)
      return fmt::format("the question is longer than {} characters", maxPromptLength);
  if (Chars::Length(row.hint) > maxHintLength)
    return fmt::format("the hint is longer than {} characters", maxHintLength);
  const std::string texts = shown + row.hint;
  if (texts.find_first_of("#@^") != texts.npos || texts.contains("§"))
    return "# @ ^ and § have a special meaning: only a picture's # is allowed, at the start of the question";
  return row.hint.contains('|') ? "a hint can't contain a bar" : "";
}

}  // namespace

bool AddRowCheck(const std::string& code, const std::string& products, RowCheck check) {
  for (CurriculumProduct product : ProductsNamed(products)) {
    const bool isNew = ChecksByCode()[code].emplace(product, check).second;
    if (!isNew) throw std::logic_error("there are two checks for " + code);
  }
  return true;
}

std::string RowProblem(const CheckedRow& row) {
  const auto checks = ChecksByCode().find(row.type);
  if (checks == ChecksByCode().end())
    return "there is no style called \"" + row.type + "\", or it has no ROW_CHECK yet";
  const auto found = checks->second.find(row.product);
  if (found == checks->second.end()) return "\"" + row.type + "\" cannot be played in " + ProductName(row.product);

  const std::string problem = GeneralProblem(row);
  if (!problem.empty()) return problem;
  const RowCheck check = found->second;
  return check(row);
}

bool HasTwoPrompts(const CheckedRow& row) {
  auto prompts = Pieces(ShownText(row), '|');
  return prompts.size() == 2 && std::ranges::none_of(prompts, IsBlank);
}

std::string FollowUpProblem(const CheckedRow& row) {
  if (!HasTwoPrompts(row)) return "give two prompts, separated by a bar";
  auto answers = Pieces(row.c, '|');
  if (answers.size() < 2 || answers.size() > 4 || std::ranges::count(answers, ""))
    return "give two to four answers, the right one first";
  if (!AllDiffer(answers)) return "two answers are the same";
  const bool isTooEasy = row.inPlacement && answers.size() < minPlacementOptions;
  return isTooEasy ? "too easy to guess for the placement test: give three answers" : "";
}
