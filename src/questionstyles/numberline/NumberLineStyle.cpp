#include "questionstyles/numberline/NumberLineStyle.h"

#include <stdexcept>

#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Log.h"

COMPONENT(NumberLineStyle)

std::set<int> NumberLineStyle::ShowNumberLine(const Question& question, bool wantsShortLine) {
  const std::vector<std::string> entries = Chars::Split(question.a, ",");
  bool isShort = wantsShortLine && !ListQuery::Any(entries, [](const auto& entry) { return ParseInt(entry) > 10; });
  layout10->SetActive(isShort);
  layout20->SetActive(!isShort);
  labels = isShort ? labels10 : labels20;

  std::set<int> numbers;
  for (const std::string& entry : entries) {
    int number = ParseInt(entry, -1);
    if (number >= 0 && number < int(labels->ChildCount()) && entry == std::to_string(number)) numbers.insert(number);
    else Log::Warning("Question {}: \"{}\" is not on the number line", question.id, entry);
  }
  if (numbers.empty()) throw std::invalid_argument("none of its numbers are on the line");
  return numbers;
}
