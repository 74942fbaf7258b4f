// Words for number lines: one to point at, and one to hop along.
#include <algorithm>
#include <cmath>
#include <set>

#include "Amount.h"
#include "ScrollingPage.h"
#include "engine/values/Pattern.h"

namespace lessons::scrolling {
namespace {

// Returns the number of steps between two numbers, or null if it isn't whole.
std::optional<int> StepsBetween(const Amount& from, const Amount& to, const Amount& step) {
  const double steps = (to.Value() - from.Value()) / step.Value();
  const double rounded = std::round(steps);
  if (std::abs(steps) > 1e6 || std::abs(steps - rounded) > 1e-6) return {};
  return int(rounded);
}

// Returns which label on the line has this value, counting from 1.
int LabelOf(const CDElement& line, const std::string& value) {
  auto steps = StepsBetween(ReadAmount(line.firstValue), ReadAmount(value), ReadAmount(line.step));
  Need(steps && *steps >= 0 && *steps < line.numberOfSteps, value + " is not a mark on the line");
  return *steps + 1;
}

// Makes a number line from a range such as "0..10" or "0..2 by 1/4".
CDElement NewLine(const std::string& type, const std::string& range, const std::string& target, int height) {
  const auto [ends, by] = range.contains(" by ") ? ReadPair(range, " by ") : std::pair(range, std::string("1"));
  const auto [from, to] = ReadPair(ends, "..");
  const Amount first = ReadAmount(from);
  const Amount step = ReadAmount(by);
  const Amount answer = ReadAmount(target);
  Need(step.top != 0, "the step cannot be 0");
  auto steps = StepsBetween(first, ReadAmount(to), step);
  Need(steps && *steps > 0, "the steps don't lead from " + from + " to exactly " + to);

  CDElement line = NewElement(type, 1150, height);
  line.firstValue = first.text;
  line.step = step.text;
  line.numberOfSteps = *steps + 1;  // despite its name, this field counts the labels
  line.minTargetValue = answer.text;
  line.maxTargetValue = answer.text;
  line.showFractions = first.isFraction || step.isFraction;
  const bool isImproper = answer.isFraction && !answer.text.contains(' ') && std::abs(answer.top) >= answer.bottom;
  line.mixedFractions = line.showFractions && !isImproper;

  // Long labels are written vertically, so they need room below the line.
  const bool hasLongLabels = !line.showFractions && std::max({from.size(), to.size(), by.size()}) > 2;
  if (hasLongLabels) line.height += 130;
  return line;
}

// Returns about the width that CENumberLine::BuildLabels gives to the line.
float WidthOnPage(const CDElement& line) {
  constexpr float roomForLineEnds = 64;
  const int labels = line.numberOfSteps;
  const float labelWidth = line.mixedFractions ? 56 : 45;
  const float gap = std::max(2.5f, 60.f - 3 * labels);
  return (labels + 1) * (labelWidth + gap) + roomForLineEnds;
}

// Scales the line up if there's room on the page, because its labels are small.
void Enlarge(CDElement& line) {
  constexpr float maxScale = 1.4f;
  const float scaleToFit = std::floor(20 * PageMetrics::pageWidth / WidthOnPage(line)) / 20;  // in steps of 0.05
  line.scaleX = std::clamp(scaleToFit, 1.f, maxScale);
  line.scaleY = line.scaleX;
  line.width /= line.scaleX;
}

// Refuses answers that CENumberLine::ParseTarget would take for 0.
void CheckTarget(const CDElement& line, const std::string& target) {
  static const Pattern threeDigits("[0-9]{3}");
  if (line.showFractions) {
    Need(!threeDigits.IsFoundIn(target),
         "on a line with fractions, the answer can have at most two digits in each part");
  } else {
    const size_t digits = target.size() - std::ranges::count(target, '.');
    Need(digits <= 7, "the answer has more than seven digits");
  }
}

void CheckLine(const CDElement& line) {
  const int labels = line.numberOfSteps;  // despite its name, this field counts the labels
  NeedBetween("labels on a line", labels, 2, 21);
  NeedBetween("startingPosition", line.startingPosition, 0, labels);
  CheckTarget(line, line.minTargetValue);
  CheckTarget(line, line.maxTargetValue);
}

void AddLine(const WordLine& written, ScrollingPage& page) {
  const auto fields = page.Ask(written, 2, 2);
  CDElement line = NewLine("labelNumberLine", fields[0], fields[1], 250);
  const int target = LabelOf(line, fields[1]);
  const int otherEnd = target == 1 ? line.numberOfSteps : 1;
  line.startingPosition = page.IsShown() ? target : otherEnd;
  Enlarge(line);
  page.AddModel(written, line, CheckLine);
}
LESSON_WORD(ScrollingPage, AddLine, "line: Find 7. | 0..10 | 7")

// Returns the length of each hop, in steps of the line.
std::vector<int> StepsOfHops(const CDElement& line) {
  const Amount zero;
  std::vector<int> stepsOfHops;
  for (const std::string& hop : line.hops) {
    const auto steps = StepsBetween(zero, ReadAmount(hop), ReadAmount(line.step));
    Need(steps.has_value(), "a hop of " + hop + " does not end on a mark");
    Need(*steps != 0, "a hop of " + hop + " leads nowhere");
    stepsOfHops.push_back(*steps);
  }
  return stepsOfHops;
}

bool HopsReachTarget(const CDElement& line) {
  const std::vector<int> hops = StepsOfHops(line);
  std::set<int> reached = {line.startingPosition};
  for (int round = 0; round < line.numberOfSteps; round++) {  // no mark needs more hops than there are marks
    for (int from : std::set(reached)) {
      for (int steps : hops) {
        const int to = from + steps;
        const bool isOnLine = to >= 1 && to <= line.numberOfSteps;
        if (isOnLine) reached.insert(to);
      }
    }
  }
  return reached.contains(LabelOf(line, line.minTargetValue));
}

void CheckHops(const CDElement& line) {
  CheckLine(line);
  if (line.freeformHops || line.isStatic) return;
  NeedBetween("hops", line.hops.size(), 1, 4);
  Need(HopsReachTarget(line), "these hops never reach " + line.minTargetValue);
}

void AddHops(const WordLine& written, ScrollingPage& page) {
  const auto fields = page.Ask(written, 2, 3);
  const auto [startText, endText] = ReadPair(fields[1], " to ");
  CDElement line = NewLine("hopNumberLine", fields[0], endText, 410);
  const int start = LabelOf(line, startText);
  const int end = LabelOf(line, endText);
  Need(start != end, "the hops end where they begin");

  const bool hasHops = fields.size() == 3;
  line.startingPosition = start;
  line.freeformHops = !hasHops && !page.IsShown();
  if (hasHops) {
    for (const std::string& hop : ReadList(fields[2])) line.hops.push_back(ReadAmount(hop).text);
  }
  Enlarge(line);
  // The room below the line is for hops back, so if the line is only shown and its hops go forwards, remove that room.
  if (page.IsShown() && end > start) line.height -= 160;
  page.AddModel(written, line, CheckHops, {.type = "layoutHopNumberLine"});
}
LESSON_WORD(ScrollingPage, AddHops, "hops: Add 4. | 0..10 | 3 to 7 | +2, -1")

}  // namespace
}  // namespace lessons::scrolling
