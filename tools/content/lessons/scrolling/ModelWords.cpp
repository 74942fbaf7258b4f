// Words for fraction diagrams, clocks, arrays and number tiles.
#include <fmt/format.h>

#include <algorithm>
#include <bitset>

#include "Amount.h"
#include "ScrollingPage.h"
#include "engine/values/Pattern.h"

namespace lessons::scrolling {
namespace {

void CheckDiagram(const CDElement& diagram) {
  bool isBar = diagram.imageName == "Bar";
  int inARow = diagram.twentyFrame ? 20 : 10;
  Need(isBar || diagram.imageName == "Circle", "the shape must be a circle or a bar");
  NeedBetween("parts", diagram.maxValue, 2, isBar ? 2 * inARow : 16);
  Need(!isBar || diagram.maxValue <= inARow || diagram.maxValue % 2 == 0,
       "a bar with two rows needs an even number of parts");
  NeedBetween("shaded parts", diagram.finalValue, 0, diagram.maxValue);
  NeedBetween("startingValue", diagram.startingValue, 0, diagram.finalValue);
}

void AddShade(const WordLine& line, ScrollingPage& page) {
  const auto fields = page.Ask(line, 1, 2);
  const auto fraction = ReadFraction(fields[0]);
  Need(fraction && fraction->whole == 0, "\"" + fields[0] + "\" is not a fraction of one whole");
  const std::string shape = fields.size() > 1 ? SmallLetters(fields[1]) : "circle";
  Need(shape == "circle" || shape == "bar", "the shape must be a circle or a bar");

  const bool isBar = shape == "bar";
  const int parts = fraction->bottom;
  const bool fitsRowsOfTen = parts <= 10 || (parts <= 20 && parts % 2 == 0);  // one row, or two equal ones
  CDElement diagram = isBar ? NewElement("fractionDiagram", std::min(1000, page.Width() - 8), 200)
                            : NewElement("fractionDiagram", 400, 400);
  diagram.imageName = isBar ? "Bar" : "Circle";
  diagram.maxValue = parts;
  diagram.twentyFrame = isBar && !fitsRowsOfTen;  // gives the bar rows of up to 20 parts
  diagram.finalValue = fraction->top;
  diagram.startingValue = page.IsShown() ? fraction->top : 0;
  diagram.textType = "None";
  diagram.userFillColor = CDColor::From(Color::Hex(0xFDB912));
  page.AddModel(line, diagram, CheckDiagram);
}
LESSON_WORD(ScrollingPage, AddShade, "shade: Shade [3/8]. | 3/8 | circle")

void CheckClock(const CDElement& clock) {
  NeedBetween("numberOfSteps", clock.numberOfSteps, 1, 60);
  Need(clock.isStatic || clock.finalValue % clock.numberOfSteps == 0, "the clock's steps can't reach this time");
}

void AddClock(const WordLine& line, ScrollingPage& page) {
  static const Pattern time("^([01]?[0-9]|2[0-3]):([0-5][0-9])$");
  constexpr int halfDay = 12 * 60;
  const auto found = time.Find(page.Ask(line, 1, 1)[0]);
  Need(found.has_value(), "cannot read the time");
  const std::string hourText = (*found)[1];
  const int hour = std::stoi(hourText);
  const int minute = std::stoi((*found)[2]);
  // Only a clock with a digital readout can tell 15:00 from 3:00. The clock of a "show clock" line has no readout.
  const bool isTask = !page.IsShown();
  const bool isWrittenAs24Hours = hour > 12 || hourText.starts_with('0');
  const bool hasReadout = isWrittenAs24Hours && isTask;
  const int minutesOnClock = hasReadout ? 2 * halfDay : halfDay;
  const int target = (hour * 60 + minute) % minutesOnClock;
  const int otherTime = target == 0 ? 9 * 60 : 0;
  const bool hasSingleMinutes = minute % 5 != 0;

  CDElement clock = isTask ? NewElement("clock", 1000, 520) : NewElement("clock", 400, 400);
  clock.showDecimalPoint = hasReadout;
  clock.finalValue = target;
  clock.startingValue = isTask ? otherTime : target;
  clock.numberOfSteps = hasSingleMinutes ? 1 : 5;
  clock.imageName = hasSingleMinutes ? "KS2" : "KS1";  // only the dial "KS2" has a mark for each minute
  clock.showNumericalValues = true;                    // shows the buttons for the hours
  clock.showArrow = false;
  page.AddModel(line, clock, CheckClock);
}
LESSON_WORD(ScrollingPage, AddClock, "clock: Show half past three. | 3:30")

// A pile of loose counters is next to the grid, so there's less room for columns.
int MaxColumns(bool hasLooseCounters) { return hasLooseCounters ? 6 : 12; }

void CheckArray(const CDElement& array) {
  const int maxColumns = MaxColumns(array.numberOfUnsortedCounters != 0);
  NeedBetween("loose counters", array.numberOfUnsortedCounters, 0, 24);
  NeedBetween("rows", array.targetValueYAxis, 1, 6);
  NeedBetween("counters in a row", array.targetValueXAxis, 1, maxColumns);
  NeedBetween("rows of the grid", array.numberOfTilesAlongYAxis, array.targetValueYAxis, 6);
  NeedBetween("columns of the grid", array.numberOfTilesAlongXAxis, array.targetValueXAxis, maxColumns);
}

void AddArray(const WordLine& line, ScrollingPage& page) {
  constexpr int tileSize = 92;
  const auto fields = page.Ask(line, 1, 2);
  Need(fields.size() == 1 || SmallLetters(fields[1]) == "loose", "only \"loose\" may follow the size");
  const auto [down, across] = ReadPair(Pattern("[×X]").Replace(fields[0], "x"), "x");
  const int rows = ReadWhole(down);
  const int columns = ReadWhole(across);
  NeedBetween("rows", rows, 1, 6);
  NeedBetween("counters in a row", columns, 1, 12);

  // In a task, a grid of just the right size would give the answer away. A "show array" line shows a full grid.
  const bool isTask = !page.IsShown();
  const bool isLoose = fields.size() == 2 && isTask;
  const int gridRows = isTask ? std::min(rows + 1, 6) : rows;
  const int gridColumns = isTask ? std::min(columns + 2, MaxColumns(isLoose)) : columns;
  const int pileWidth = isLoose ? 560 : 0;
  const int pileHeight = isLoose ? 4 * tileSize : 0;
  CDElement array = NewElement("arrays", gridColumns * tileSize + pileWidth, std::max(gridRows * tileSize, pileHeight));
  array.numberOfTilesAlongXAxis = gridColumns;
  array.numberOfTilesAlongYAxis = gridRows;
  array.targetValueXAxis = columns;
  array.targetValueYAxis = rows;
  array.numberOfUnsortedCounters = isLoose ? rows * columns : 0;
  array.tileCounterImageName = redCounter;
  array.unsortedCounterImageName = redCounter;
  if (!isTask) {
    for (int i = 0; i < rows * columns; i++)
      array.lockedValueCoordinates += fmt::format("({},{})", i / columns, i % columns);
  }
  page.AddModel(line, array, CheckArray);
}
LESSON_WORD(ScrollingPage, AddArray, "array: Make 3 rows of 8. | 3 x 8")

void CheckTiles(const CDElement& tiles) {
  NeedBetween("squares of the grid", tiles.maxValue, 4, 10);
  NeedBetween("squares to fill", tiles.finalValue, 1, tiles.maxValue);
  NeedBetween("squares at the start", tiles.startingValue, 0, tiles.finalValue);
  NeedBetween("tiles", tiles.tileOptionValues.size(), tiles.isStatic ? 0 : 1, 6);
  std::bitset<11> totals;
  totals[tiles.startingValue] = true;
  for (int squares : tiles.tileOptionValues) {
    NeedBetween("squares of a tile", squares, 1, 10);
    totals |= totals << squares;
  }
  Need(totals[tiles.finalValue], "these tiles can't make the number");
}

void AddTiles(const WordLine& line, ScrollingPage& page) {
  const bool isTask = !page.IsShown();  // a "show tiles" line only shows the filled squares
  auto fields = page.Ask(line, isTask ? 2 : 1, 2);
  auto [start, end] = ReadPair(fields[0], " to ");
  CDElement tiles = NewElement("numberTile", isTask ? 1100 : 200, 440);
  tiles.finalValue = ReadWhole(end);
  tiles.startingValue = isTask ? ReadWhole(start) : tiles.finalValue;
  tiles.maxValue = std::max(4, tiles.finalValue);
  if (isTask) {
    for (const std::string& squares : ReadList(fields[1])) tiles.tileOptionValues.push_back(ReadWhole(squares));
  }

  // Tiles are two squares wide, and an odd tile has a single square at the top. If the tile at the start is odd, turn
  // the other odd tiles upside down, so that they fit next to that square.
  const bool isStartOdd = tiles.startingValue % 2 != 0;
  for (int squares : tiles.tileOptionValues) {
    const bool isOdd = squares % 2 != 0;
    tiles.tileOptionRotations.push_back(isOdd && isStartOdd ? 180 : 0);
  }
  page.AddModel(line, tiles, CheckTiles);
}
LESSON_WORD(ScrollingPage, AddTiles, "tiles: Make 10. | 4 to 10 | 6, 3, 2")

}  // namespace
}  // namespace lessons::scrolling
