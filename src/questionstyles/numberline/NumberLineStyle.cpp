#include "questionstyles/numberline/NumberLineStyle.h"

#include <stdexcept>

#include "core/helpers/StringExtensions.h"
#include "engine/values/Log.h"

COMPONENT(NumberLineStyle)

std::set<int> NumberLineStyle::ShowNumberLine(const Question& question, bool wantsShortLine) {
  const std::vector<std::string> entries = Chars::Split(question.a, ",");
  const bool needsLongLine =
      std::ranges::any_of(entries, [](const std::string& entry) { return ParseInt(entry) > 10; });
  const bool isShort = wantsShortLine && !needsLongLine;
  layout10->SetActive(isShort);
  layout20->SetActive(!isShort);
  labels = isShort ? labels10 : labels20;

  const std::set<int> numbers = NumbersOnLine(entries, question.id);
  if (numbers.empty()) throw std::invalid_argument("none of its numbers are on the line");
  return numbers;
}

// Logs and leaves out all other entries.
std::set<int> NumberLineStyle::NumbersOnLine(const std::vector<std::string>& entries, int64_t questionId) const {
  std::set<int> numbers;
  for (const std::string& entry : entries) {
    const int number = ParseInt(entry, -1);
    const bool isOnLine = number >= 0 && number < int(labels->ChildCount()) && entry == std::to_string(number);
    if (isOnLine) numbers.insert(number);
    else Log::Warning("Question {}: \"{}\" is not on the number line", questionId, entry);
  }
  return numbers;
}
