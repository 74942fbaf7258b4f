// Words for things to count with: ten frames, beads, base-ten blocks and the place-value chart.
#include <algorithm>

#include "Amount.h"
#include "ScrollingPage.h"

namespace lessons::scrolling {
namespace {

void CheckTenFrame(const CDElement& frame) {
  int cells = frame.twentyFrame ? 20 : 10;
  NeedBetween("counters", frame.startingCounterQuantityTenFrame + frame.surplusCounterQuantityTenFrame, 0, cells);
  NeedBetween("counters", frame.finalValue, 0, cells);
}

// How many counters a frame has at first, and in the end.
struct CounterChange {
  int start, end;
};

// Reads a change such as "3 to 7". Without a task, it can also be a single number.
CounterChange ReadCounterChange(const std::string& written, bool isTask) {
  const bool isOneNumber = !isTask && !written.contains(" to ");
  if (isOneNumber) {
    const int counters = ReadWhole(written);
    return {counters, counters};
  }
  const auto [from, to] = ReadPair(written, " to ");
  const CounterChange change{ReadWhole(from), ReadWhole(to)};
  Need(change.start != change.end || !isTask, "there is nothing to add or take away");
  return change;
}

// Shows a change that the child would make in a task. For "3 to 7", adds four yellow counters. For "8 to 5", the page
// crosses out three. But it takes an answer of 0 for none, so "8 to 0" becomes an empty frame.
void ShowChange(CDElement& frame, CounterChange change) {
  frame.surplusCounterQuantityTenFrame = std::max(change.end - change.start, 0);
  if (change.end == 0) frame.startingCounterQuantityTenFrame = 0;
}

void AddTenFrame(const WordLine& line, ScrollingPage& page) {
  constexpr float fingerSized = 1.5f;
  const std::string written = page.Ask(line, 1, 1)[0];
  const bool isTask = !page.IsShown();
  const CounterChange change = ReadCounterChange(written, isTask);

  const bool isTwenty = std::max(change.start, change.end) > 10;
  CDElement frame = NewElement("tenFrame", isTwenty ? 725 : 350, 160);
  const float scaleToFit = float(page.Width()) / frame.width;
  const float scale = isTask ? fingerSized : std::min(scaleToFit, fingerSized);
  frame.scaleX = scale;
  frame.scaleY = scale;
  frame.twentyFrame = isTwenty;
  frame.maxValue = isTwenty ? 20 : 10;
  frame.startingCounterQuantityTenFrame = change.start;
  frame.finalValue = change.end;
  frame.startingCounterImageName = redCounter;
  frame.surplusCounterImageName = yellowCounter;
  if (!isTask) ShowChange(frame, change);
  page.AddModel(line, frame, CheckTenFrame);
}
LESSON_WORD(ScrollingPage, AddTenFrame, "tenframe: Make 7. | 3 to 7")

void CheckBeads(const CDElement& frame) {
  Need(std::ranges::count(std::vector{5, 10, 20, 50}, frame.maxValue), "a frame must have 5, 10, 20 or 50 beads");
  NeedBetween("beads", frame.finalValue, 0, frame.maxValue);
  NeedBetween("startingValue", frame.startingValue, 0, frame.maxValue);
}

void AddBeads(const WordLine& line, ScrollingPage& page) {
  constexpr int rowHeight = 100;
  constexpr int border = 48;
  const auto [counted, all] = ReadPair(page.Ask(line, 1, 1)[0], " of ");
  const int beads = ReadWhole(all);
  const int rows = std::max(1, beads / 10);
  CDElement frame = NewElement("countingFrame", beads == 5 ? 580 : 1100, rows * rowHeight + border);
  frame.maxValue = beads;
  frame.finalValue = ReadWhole(counted);
  frame.startingValue = page.IsShown() ? frame.finalValue : 0;
  const bool isPartOfLayout = beads == 50;  // the app has a layout that contains the large frame
  page.AddModel(line, frame, CheckBeads, {.type = isPartOfLayout ? "countingFrame" : "custom"});
}
LESSON_WORD(ScrollingPage, AddBeads, "beads: Show 7. | 7 of 10")

void CheckBlocks(const CDElement& table) {
  const bool hasHundreds = !table.disableTableColumn;
  const int most = hasHundreds ? 499 : 99;  // there's room for four hundreds
  Need(!table.finalValues.empty(), "there is no answer");
  for (int value : table.finalValues) NeedBetween("blocks", value, 0, most);
  NeedBetween("startingValue", table.startingValue, 0, most);
}

void AddBlocks(const WordLine& line, ScrollingPage& page) {
  int number = ReadWhole(page.Ask(line, 1, 1)[0]);
  CDElement table = NewElement("base10", 1100, 520);
  table.finalValues = {number};
  table.startingValue = page.IsShown() ? number : 0;
  table.buttonsActive = {true, true, true};
  table.disableTableColumn = number < 100;
  table.showNumericalValues = true;
  page.AddModel(line, table, CheckBlocks, {.type = "base10"});
}
LESSON_WORD(ScrollingPage, AddBlocks, "blocks: Build 243. | 243")

// Takes a number in thousandths, and returns how many columns it needs. There's always a column for the ones.
int ColumnsFor(int thousandths) {
  const std::string digits = std::to_string(thousandths);
  const int zerosAtEnd = digits.size() - 1 - digits.find_last_not_of('0');
  const int unusedDecimals = std::min(3, zerosAtEnd);
  return std::max<int>(4, digits.size()) - unusedDecimals;
}

void CheckPlaces(const CDElement& chart) {
  Need(!chart.finalValues.empty(), "there is no answer");
  for (int value : chart.finalValues) {
    NeedBetween("thousandths", value, 1, 99'999'000);
    NeedBetween("columns", ColumnsFor(value), 1, 5);
  }
  NeedBetween("startingValue", chart.startingValue, 0, 99'999'000);
}

void AddPlaces(const WordLine& line, ScrollingPage& page) {
  Amount number = ReadAmount(page.Ask(line, 1, 1)[0]);
  Need(!number.isFraction && number.bottom <= 1000, "the chart only goes down to thousandths");
  Need(number.top > 0 && number.Value() <= 99'999, "the chart can only show numbers above 0 and up to 99,999");
  int thousandths = number.top * (1000 / number.bottom);
  CDElement chart = NewElement("placeValue", 1100, 520);
  chart.finalValues = {thousandths};
  chart.startingValue = page.IsShown() ? thousandths : 0;
  chart.minimumColumns = std::max(2, ColumnsFor(thousandths));
  // In a chart, this field of bar models decides where empty columns are added: on the left for 0.05, on the right for
  // 300.
  chart.wholeLabelsAfterModel = number.Value() < 10;
  chart.showDecimalPoint = thousandths % 1000 != 0;
  chart.showNumericalValues = !chart.showDecimalPoint;
  page.AddModel(line, chart, CheckPlaces, {.type = "placeValue"});
}
LESSON_WORD(ScrollingPage, AddPlaces, "places: Build 30.5. | 30.5")

}  // namespace
}  // namespace lessons::scrolling
