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
  auto fields = page.Ask(line, 1, 2);
  auto fraction = ReadFraction(fields[0]);
  Need(fraction && fraction->whole == 0, "\"" + fields[0] + "\" is not a fraction of one whole");
  std::string shape = fields.size() > 1 ? SmallLetters(fields[1]) : "circle";
  Need(shape == "circle" || shape == "bar", "the shape must be a circle or a bar");

  bool isBar = shape == "bar";
  CDElement diagram = NewElement("fractionDiagram", isBar ? std::min(1000, page.Width() - 8) : 400, isBar ? 200 : 400);
  diagram.imageName = isBar ? "Bar" : "Circle";
  diagram.maxValue = fraction->bottom;
  diagram.twentyFrame = isBar && (fraction->bottom > 20 || (fraction->bottom > 10 && fraction->bottom % 2));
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
  auto found = time.Find(page.Ask(line, 1, 1)[0]);
  Need(found.has_value(), "cannot read the time");
  int hour = std::stoi((*found)[1]), minute = std::stoi((*found)[2]);

  CDElement clock = page.IsShown() ? NewElement("clock", 400, 400) : NewElement("clock", 1000, 520);
  clock.showDecimalPoint = !page.IsShown() && (hour > 12 || (*found)[1].starts_with('0'));  // 24-hour clock
  clock.finalValue = (hour * 60 + minute) % (clock.showDecimalPoint ? 2 * halfDay : halfDay);
  clock.startingValue = page.IsShown() ? clock.finalValue : clock.finalValue == 0 ? 9 * 60 : 0;
  clock.numberOfSteps = minute % 5 ? 1 : 5;
  clock.imageName = minute % 5 ? "KS2" : "KS1";
  clock.showNumericalValues = true;  // shows the buttons for the hours
  clock.showArrow = false;
  page.AddModel(line, clock, CheckClock);
}
LESSON_WORD(ScrollingPage, AddClock, "clock: Show half past three. | 3:30")

void CheckArray(const CDElement& array) {
  NeedBetween("loose counters", array.numberOfUnsortedCounters, 0, 24);
  NeedBetween("rows", array.targetValueYAxis, 1, 6);
  NeedBetween("counters in a row", array.targetValueXAxis, 1, array.numberOfUnsortedCounters ? 6 : 12);
  NeedBetween("rows of the grid", array.numberOfTilesAlongYAxis, array.targetValueYAxis, 6);
  NeedBetween("columns of the grid", array.numberOfTilesAlongXAxis, array.targetValueXAxis,
              array.numberOfUnsortedCounters ? 6 : 12);
}

void AddArray(const WordLine& line, ScrollingPage& page) {
  constexpr int tileSize = 92, pileWidth = 560, pileHeight = 4 * tileSize;
  auto fields = page.Ask(line, 1, 2);
  Need(fields.size() == 1 || SmallLetters(fields[1]) == "loose", "only \"loose\" may follow the size");
  auto [down, across] = ReadPair(Pattern("[×X]").Replace(fields[0], "x"), "x");
  int rows = ReadWhole(down), columns = ReadWhole(across);
  NeedBetween("rows", rows, 1, 6);
  NeedBetween("counters in a row", columns, 1, 12);
  bool isLoose = fields.size() == 2 && !page.IsShown();

  // A grid of just the right size would give the answer away.
  int gridRows = page.IsShown() ? rows : std::min(rows + 1, 6);
  int gridColumns = page.IsShown() ? columns : std::min(columns + 2, isLoose ? 6 : 12);
  CDElement array = NewElement("arrays", gridColumns * tileSize + (isLoose ? pileWidth : 0),
                               std::max(gridRows * tileSize, isLoose ? pileHeight : 0));
  array.numberOfTilesAlongXAxis = gridColumns;
  array.numberOfTilesAlongYAxis = gridRows;
  array.targetValueXAxis = columns;
  array.targetValueYAxis = rows;
  array.numberOfUnsortedCounters = isLoose ? rows * columns : 0;
  array.tileCounterImageName = array.unsortedCounterImageName = redCounter;
  for (int i = 0; page.IsShown() && i < rows * columns; i++)
    array.lockedValueCoordinates += fmt::format("({},{})", i / columns, i % columns);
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
  auto fields = page.Ask(line, page.IsShown() ? 1 : 2, 2);
  auto [start, end] = ReadPair(fields[0], " to ");
  CDElement tiles = NewElement("numberTile", page.IsShown() ? 200 : 1100, 440);
  tiles.finalValue = ReadWhole(end);
  tiles.startingValue = ReadWhole(page.IsShown() ? end : start);
  tiles.maxValue = std::max(4, tiles.finalValue);
  if (!page.IsShown()) {
    for (const std::string& squares : ReadList(fields[1])) tiles.tileOptionValues.push_back(ReadWhole(squares));
  }
  // Tiles are two squares wide, and an odd tile has a single square at the top. If the tile at the start is odd, turn
  // the other odd tiles upside down, so that they fit next to that square.
  for (int squares : tiles.tileOptionValues)
    tiles.tileOptionRotations.push_back(squares % 2 && tiles.startingValue % 2 ? 180 : 0);
  page.AddModel(line, tiles, CheckTiles);
}
LESSON_WORD(ScrollingPage, AddTiles, "tiles: Make 10. | 4 to 10 | 6, 3, 2")

}  // namespace
}  // namespace lessons::scrolling
