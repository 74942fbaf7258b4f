#include "Hints.h"

#include <fmt/format.h>

#include <algorithm>

#include "concepts/scrolling/HintSteps.h"
#include "engine/values/Chars.h"
#include "tools/content/NumberWords.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::scrolling {

namespace {

// Adds a step for the picture and one for the text, as in "#cat Count its legs."
void AddHint(CDElement& task, const std::string& hint, const std::string& kindPrefix = "") {
  const auto add = [&](const char* kind, const std::string& content, const std::string& spoken) {
    task.hintContentTypes.push_back(kindPrefix + kind);
    task.hintContent.push_back(content);
    task.hintContentAudio.push_back(spoken);
  };
  const auto [picture, text] = SplitPicture(hint);
  if (!picture.empty()) add("image", picture, "");
  if (!text.empty()) add("text", AsFormula(text), SpokenLessonText(text));
}

// "-12500.50" becomes "−12,500.50".
std::string WrittenNumber(const std::string& number) {
  if (number.starts_with('-')) return "−" + WrittenNumber(number.substr(1));
  const size_t pointIndex = std::min(number.find('.'), number.size());
  return WithThousandsCommas(number.substr(0, pointIndex)) + number.substr(pointIndex);
}

// Returns what the child has to type, such as "32" or "[3/4]". Returns an empty string if this isn't a box to type in.
std::string TypedAnswer(const CDElement& element) {
  if (element.type.starts_with("textInput")) return WrittenNumber(element.targetValue);
  if (element.type != "fractionInput") return "";
  const std::vector<int>& numbers = element.tileOptionValues;
  const std::string whole = numbers[0] == 0 ? "" : std::to_string(numbers[0]) + " ";
  return fmt::format("[{}{}/{}]", whole, numbers[1], numbers[2]);
}

// Returns the answers in reading order, or an empty string if the task has no boxes.
std::string TypedAnswers(const std::vector<CDFrame>& frames) {
  std::vector<std::string> answers;
  for (const CDFrame& frame : frames)
    for (const CDElement& element : frame.elements) answers.push_back(TypedAnswer(element));
  std::erase(answers, "");

  if (answers.empty()) return "";
  if (answers.size() == 1) return fmt::format("The answer is {}.", answers[0]);
  // With "and" between them, 500 and 5 would sound like 505.
  return fmt::format("The answers are {}.", Chars::Join(answers, ", then "));
}

// Returns a picture of the time. For a 24-hour clock, returns text, because 4:30 and 16:30 have the same picture.
std::string TimeToSet(const CDElement& clock) {
  const int hour = clock.finalValue / 60;
  const int minute = clock.finalValue % 60;
  const bool has24Hours = clock.showDecimalPoint;
  return has24Hours ? fmt::format("The answer is {:02}:{:02}.", hour, minute)
                    : fmt::format("#clock_{}_{}", hour, minute);
}

}  // namespace

void AddHints(const WordLine& line, CDElement& task) {
  for (const std::string& hint : line.Below("hint")) AddHint(task, hint);
}

void AddAnswer(CDElement& task, const std::vector<CDFrame>& frames) {
  const bool isClockToSet = task.type == "clock" && !task.isStatic;
  const std::string answer = isClockToSet ? TimeToSet(task) : TypedAnswers(frames);
  if (answer.empty()) return;
  // Without a hint, there would be no hint button, so the child could never get to the answer.
  if (task.hintContent.empty()) AddHint(task, "Read the part above again.");
  AddHint(task, answer, answerPrefix);
}

}  // namespace lessons::scrolling
