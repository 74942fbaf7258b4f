// Words for drop-downs, for number and fraction boxes, and for tables that contain such boxes.
#include <algorithm>
#include <set>

#include "Amount.h"
#include "ScrollingPage.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

namespace lessons::scrolling {
namespace {

using namespace PageMetrics;

// Returns the task's sentence, with a box in its blank. If the line names a picture, that goes above the sentence.
Block Sentence(const WordLine& line, ScrollingPage& page, const std::string& type, int boxWidth,
               const char* textType = "M: 40px") {
  auto [picture, text] = SplitPicture(line.fields[0]);
  Block sentence{{SentenceWithBox(type, text, boxWidth, page.Look(line, text, textType))}};
  return picture.empty() ? sentence : Stacked(TextBlock("#" + picture, {page.Width()}), sentence, gutter);
}

void CheckDropdown(const CDElement& box) {
  NeedBetween("options", box.dropdownOptions.size(), 2, 6);
  Need(std::set(box.dropdownOptions.begin(), box.dropdownOptions.end()).size() == box.dropdownOptions.size(),
       "two options are the same");
  Need(box.hintContent.empty(), "this task has no hint button, so put the help in a sentence above it");
}

void AddGap(const WordLine& line, ScrollingPage& page) {
  constexpr int letterWidth = 40, aroundTheLetters = 96;
  line.NeedFields(3, 7);
  std::vector<std::string> options;
  int longest = 3;
  for (size_t i = 1; i < line.fields.size(); i++) {
    Need(SplitPicture(line.fields[i]).picture.empty(), "a list of words can't have pictures");
    options.push_back(AsFormula(line.fields[i]));
    longest = std::max(longest, Chars::Length(WithoutBold(line.fields[i])));
  }
  NeedBetween("letters of an option", longest, 1, (page.Width() - 2 * speakerWidth - aroundTheLetters) / letterWidth);
  Block block = Sentence(line, page, "dropdown", longest * letterWidth + aroundTheLetters);
  block.Main().dropdownOptions = options;
  page.AddInput(line, block, CheckDropdown);
}
LESSON_WORD(ScrollingPage, AddGap, "gap: 7 is __ than 5. | greater | less")

void CheckNumberBox(const CDElement& box) {
  Need(!ReadAmount(box.targetValue).isFraction, "to have a fraction typed, use a \"fraction\" task");
  NeedBetween("characters of the answer", box.targetValue.size(), 1, 10);
  NeedBetween("maxValue", box.maxValue, box.targetValue.size(), 10);
}

void SetAnswer(CDElement& box, const std::string& answer) {
  box.targetValue = ReadAmount(answer).text;
  box.maxValue = box.targetValue.size();
}

CDElement NumberBox(const std::string& answer) {
  CDElement box = NewElement("textInput", std::max<int>(160, 40 * answer.size() + 64), answerBoxHeight);
  box.textType = "M: 40px";
  SetAnswer(box, answer);
  return box;
}

void AddNumber(const WordLine& line, ScrollingPage& page) {
  line.NeedFields(2, 2);
  CDElement box = NumberBox(line.fields[1]);
  if (!HasBlank(line.fields[0])) {
    page.Ask(line, 1, 1);
    return page.AddInput(line, {{box}}, CheckNumberBox);
  }
  // A sum without words is as large as the options of a "choice".
  static const Pattern bareSum(R"(^\P{L}{1,22}$)");
  const bool isLarge = page.Width() == pageWidth && bareSum.IsFoundIn(SplitPicture(line.fields[0]).text);
  Block block = isLarge ? Sentence(line, page, "textInputInline", 45 * box.maxValue + 96, "XL: 60px")
                        : Sentence(line, page, "textInputInline", box.width + 32);
  SetAnswer(block.Main(), line.fields[1]);
  page.AddInput(line, block, CheckNumberBox);
}
LESSON_WORD(ScrollingPage, AddNumber, "number: 8 × 4 = __ | 32")

void CheckFractionBox(const CDElement& box) {
  Need(box.tileOptionValues.size() == 3 && box.buttonsActive.size() == 3, "a fraction must have three boxes");
  NeedBetween("the whole number", box.tileOptionValues[0], 0, 9999);
  NeedBetween("the numerator", box.tileOptionValues[1], 1, 9999);
  NeedBetween("the denominator", box.tileOptionValues[2], 1, 9999);
}

CDElement FractionBox(const std::string& answer) {
  auto fraction = ReadFraction(answer);
  Need(fraction.has_value(), "\"" + answer + "\" is not a fraction");
  CDElement box = NewElement("fractionInput", fraction->whole ? 320 : 200, 260);
  box.tileOptionValues = {fraction->whole, fraction->top, fraction->bottom};
  box.buttonsActive = {fraction->whole != 0, true, true};
  return box;
}

void AddFraction(const WordLine& line, ScrollingPage& page) {
  auto fields = page.Ask(line, 1, 2);
  Need(fields.size() == 1 || fields[1] == "=", "only \"=\" may follow the fraction");
  CDElement box = FractionBox(fields[0]);
  box.mixedFractions = fields.size() == 2;
  page.AddInput(line, {{box}}, CheckFractionBox);
}
LESSON_WORD(ScrollingPage, AddFraction, "fraction: How much is left? | 3/4")

// --- Tables

struct Cell {
  int column, row;
  std::string text;
  bool isAsked;
};

std::vector<Cell> ReadCells(const WordLine& line) {
  std::vector<Cell> cells;
  int row = 0;
  size_t columns = 0;
  for (const IndentedLine& below : line.indented) {
    if (below.word == "say" || below.word == "hint") continue;
    auto texts = SplitAt(below.whole);
    if (row > 0 && texts.size() != columns) below.place.Fail("all rows need the same number of cells", "  3 | ?4 | 7");
    columns = texts.size();
    for (size_t column = 0; column < columns; column++) {
      bool isAsked = texts[column].size() > 1 && texts[column].starts_with('?');
      cells.push_back({int(column), row, texts[column].substr(isAsked ? 1 : 0), isAsked});
    }
    row++;
  }
  Need(!cells.empty(), "the rows of a table must be indented below it");
  return cells;
}

// Uses the page's standard cell size, unless that's too small for a finger, a picture or a fraction.
CDElement NewTable(const std::vector<Cell>& cells) {
  int columns = cells.back().column + 1, rows = cells.back().row + 1, needed = 96;
  for (const Cell& cell : cells) {
    if (cell.text.starts_with('#') || HasFraction(cell.text)) needed = std::max(needed, 160);
    if (cell.isAsked && !cell.text.starts_with('[') && ReadFraction(cell.text)) needed = 280;
  }
  int width = std::clamp(960 / columns, 96, 240), height = std::clamp(480 / rows, 48, 120);
  auto isLong = [&](const Cell& cell) { return Chars::Length(WithoutBold(cell.text)) * 22 > width - 24; };
  bool isWider = std::ranges::any_of(cells, isLong);
  CDElement table = NewElement("table", 0, 0);
  if (height < needed || isWider) {
    table.customCellSize = true;
    height = table.customCellHeight = std::max(height, needed);
    width = table.customCellWidth = isWider ? std::clamp((pageWidth - gutter) / columns, 96, 480) : width;
  }
  // Single digits are as close together as in written arithmetic.
  auto isDigit = [](const Cell& cell) { return Chars::Length(WithoutBold(cell.text)) <= 1; };
  table.squareCells = rows > 1 && !table.customCellSize && height <= width && std::ranges::all_of(cells, isDigit);
  if (table.squareCells) width = height;
  table.width = columns * width;
  table.height = rows * height;
  table.numberOfTilesAlongXAxis = columns;
  table.numberOfTilesAlongYAxis = rows;
  table.isFullWidth = table.isFullHeight = true;
  return table;
}

void CheckTable(const CDElement& table) {
  NeedBetween("columns", table.numberOfTilesAlongXAxis, 1, table.isFullWidth ? 10 : 5);
  NeedBetween("rows", table.numberOfTilesAlongYAxis, 1, table.isFullHeight ? 10 : 5);
  Need(table.isStatic || table.height <= 720, "a table to work in must fit the screen: leave out some rows");
}

CDElement CellBox(const std::string& answer) {
  bool isFraction = ReadFraction(answer).has_value();
  CDElement box = isFraction ? FractionBox(answer) : NumberBox(answer);
  (isFraction ? CheckFractionBox : CheckNumberBox)(box);
  return box;
}

void AddTable(const WordLine& line, ScrollingPage& page) {
  constexpr int cellPadding = 12;
  page.Ask(line, 0, 0);
  std::vector<Cell> cells = ReadCells(line);
  bool isPicked = line.word == "pick", isShown = page.IsShown();
  int asked = std::ranges::count_if(cells, &Cell::isAsked);
  Need(!isPicked || asked > 0, "mark the right cells with ?");
  Need(!isPicked || isShown || asked == 1 || page.lesson.product == CurriculumProduct::Maths,
       "several cells can only be right in maths");

  CDElement table = NewTable(cells);
  table.isStatic = asked == 0;
  table.userCanSelectCells = isPicked && !isShown;
  auto isBox = [&](const Cell& cell) { return cell.isAsked && !isPicked && !isShown; };
  std::vector<std::string> texts;
  for (const Cell& cell : cells) {
    if (!isBox(cell) && !cell.text.empty()) texts.push_back(cell.text);
  }
  auto blocks = TileBlocks(texts, table.width / table.numberOfTilesAlongXAxis - 2 * cellPadding,
                           table.height / table.numberOfTilesAlongYAxis - 2 * cellPadding);

  CDLayout layout{.type = "table"};
  auto block = blocks.begin();
  for (const Cell& cell : cells) {
    CDFrame frame{.correct = cell.isAsked && table.userCanSelectCells,
                  .highlighted = cell.isAsked && isShown,
                  .columnIndex = cell.column,
                  .rowIndex = cell.row};
    if (isBox(cell)) frame.elements = {CellBox(cell.text)};
    else if (!cell.text.empty()) frame.elements = (block++)->elements;
    layout.tableCellFrames.push_back(frame);
  }
  page.AddModel(line, table, CheckTable, layout);
}
LESSON_WORD(ScrollingPage, AddTable, "pick: Tap the even numbers. (and indented below it)  3 | ?4 | 7 | ?10")
LESSON_WORD(ScrollingPage, AddTable, "table: Double them. (and indented below it)  4 | ?8")

}  // namespace
}  // namespace lessons::scrolling
