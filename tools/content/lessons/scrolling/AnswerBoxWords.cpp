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
  const auto [picture, text] = SplitPicture(line.fields[0]);
  const Block sentence{{SentenceWithBox(type, text, boxWidth, page.Look(line, text, textType))}};
  if (picture.empty()) return sentence;
  return Stacked(TextBlock("#" + picture, {page.Width()}), sentence, gutter);
}

void CheckDropdown(const CDElement& box) {
  NeedBetween("options", box.dropdownOptions.size(), 2, 6);
  Need(std::set(box.dropdownOptions.begin(), box.dropdownOptions.end()).size() == box.dropdownOptions.size(),
       "two options are the same");
  Need(box.hintContent.empty(), "this task has no hint button, so put the help in a sentence above it");
}

void AddGap(const WordLine& line, ScrollingPage& page) {
  constexpr int letterWidth = 40;
  constexpr int aroundTheLetters = 96;
  line.NeedFields(3, 7);
  std::vector<std::string> options;
  int longest = 3;
  for (size_t i = 1; i < line.fields.size(); i++) {
    Need(SplitPicture(line.fields[i]).picture.empty(), "a list of words can't have pictures");
    options.push_back(AsFormula(line.fields[i]));
    longest = std::max(longest, Chars::Length(WithoutBold(line.fields[i])));
  }
  const int maxLength = (page.Width() - 2 * speakerWidth - aroundTheLetters) / letterWidth;
  NeedBetween("letters of an option", longest, 1, maxLength);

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
  const std::string& question = line.fields[0];
  const std::string& answer = line.fields[1];
  const CDElement box = NumberBox(answer);
  if (!HasBlank(question)) {
    page.Ask(line, 1, 1);
    return page.AddInput(line, {{box}}, CheckNumberBox);
  }

  // A sum without words is as large as the options of a "choice".
  static const Pattern bareSum(R"(^\P{L}{1,22}$)");
  const bool isLarge = page.Width() == pageWidth && bareSum.IsFoundIn(SplitPicture(question).text);
  Block block = isLarge ? Sentence(line, page, "textInputInline", 45 * box.maxValue + 96, "XL: 60px")
                        : Sentence(line, page, "textInputInline", box.width + 32);
  SetAnswer(block.Main(), answer);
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
  const auto fraction = ReadFraction(answer);
  Need(fraction.has_value(), "\"" + answer + "\" is not a fraction");
  const bool isMixed = fraction->whole != 0;
  CDElement box = NewElement("fractionInput", isMixed ? 320 : 200, 260);
  box.tileOptionValues = {fraction->whole, fraction->top, fraction->bottom};
  box.buttonsActive = {isMixed, true, true};
  return box;
}

void AddFraction(const WordLine& line, ScrollingPage& page) {
  const auto fields = page.Ask(line, 1, 2);
  const bool hasEquals = fields.size() == 2;
  Need(!hasEquals || fields[1] == "=", "only \"=\" may follow the fraction");
  CDElement box = FractionBox(fields[0]);
  box.mixedFractions = hasEquals;
  page.AddInput(line, {{box}}, CheckFractionBox);
}
LESSON_WORD(ScrollingPage, AddFraction, "fraction: How much is left? | 3/4")

// --- Tables

struct Cell {
  int column, row;
  std::string text;
  bool isAsked;
  bool isBox = false;  // the child types the answer

  bool ShowsText() const { return !isBox && !text.empty(); }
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
      const std::string& text = texts[column];
      const bool isAsked = text.size() > 1 && text.starts_with('?');
      cells.push_back({int(column), row, isAsked ? text.substr(1) : text, isAsked});
    }
    row++;
  }
  Need(!cells.empty(), "the rows of a table must be indented below it");
  return cells;
}

// Returns the height that all cells need for a finger, a picture or a fraction.
int NeededCellHeight(const std::vector<Cell>& cells) {
  int height = 96;
  for (const Cell& cell : cells) {
    const bool isTall = cell.text.starts_with('#') || HasFraction(cell.text);
    const bool isTypedFraction = cell.isAsked && !cell.text.starts_with('[') && ReadFraction(cell.text);
    if (isTall) height = std::max(height, 160);
    if (isTypedFraction) height = 280;
  }
  return height;
}

// Uses the page's standard cell size, unless that's too small.
CDElement NewTable(const std::vector<Cell>& cells) {
  const int columns = cells.back().column + 1;
  const int rows = cells.back().row + 1;
  int width = std::clamp(960 / columns, 96, 240);
  int height = std::clamp(480 / rows, 48, 120);

  const int neededHeight = NeededCellHeight(cells);
  const auto lengthOf = [](const Cell& cell) { return Chars::Length(WithoutBold(cell.text)); };
  const auto isTooLong = [&](const Cell& cell) { return lengthOf(cell) * 22 > width - 24; };
  const bool needsWidth = std::ranges::any_of(cells, isTooLong);
  CDElement table = NewElement("table", 0, 0);
  if (height < neededHeight || needsWidth) {
    height = std::max(height, neededHeight);
    if (needsWidth) width = std::clamp((pageWidth - gutter) / columns, 96, 480);
    table.customCellSize = true;
    table.customCellHeight = height;
    table.customCellWidth = width;
  }

  // Single digits are as close together as in written arithmetic.
  const bool hasOnlyDigits = std::ranges::all_of(cells, [&](const Cell& cell) { return lengthOf(cell) <= 1; });
  table.squareCells = rows > 1 && !table.customCellSize && height <= width && hasOnlyDigits;
  if (table.squareCells) width = height;

  table.width = columns * width;
  table.height = rows * height;
  table.numberOfTilesAlongXAxis = columns;
  table.numberOfTilesAlongYAxis = rows;
  table.isFullWidth = true;
  table.isFullHeight = true;
  return table;
}

void CheckTable(const CDElement& table) {
  NeedBetween("columns", table.numberOfTilesAlongXAxis, 1, table.isFullWidth ? 10 : 5);
  NeedBetween("rows", table.numberOfTilesAlongYAxis, 1, table.isFullHeight ? 10 : 5);
  Need(table.isStatic || table.height <= 720, "a table to work in must fit the screen: leave out some rows");
}

CDElement CellBox(const std::string& answer) {
  const bool isFraction = ReadFraction(answer).has_value();
  const CDElement box = isFraction ? FractionBox(answer) : NumberBox(answer);
  if (isFraction) CheckFractionBox(box);
  else CheckNumberBox(box);
  return box;
}

// Returns a block for each cell that shows text.
std::vector<Block> TextsOfCells(const std::vector<Cell>& cells, const CDElement& table) {
  constexpr int cellPadding = 12;
  const int cellWidth = table.width / table.numberOfTilesAlongXAxis;
  const int cellHeight = table.height / table.numberOfTilesAlongYAxis;
  std::vector<std::string> texts;
  for (const Cell& cell : cells)
    if (cell.ShowsText()) texts.push_back(cell.text);
  return TileBlocks(texts, cellWidth - 2 * cellPadding, cellHeight - 2 * cellPadding);
}

void AddTable(const WordLine& line, ScrollingPage& page) {
  page.Ask(line, 0, 0);
  std::vector<Cell> cells = ReadCells(line);
  const bool isPicked = line.word == "pick";
  const bool isShown = page.IsShown();
  const int asked = std::ranges::count_if(cells, &Cell::isAsked);
  Need(!isPicked || asked > 0, "mark the right cells with ?");
  Need(!isPicked || isShown || asked == 1 || page.lesson.product == CurriculumProduct::Maths,
       "several cells can only be right in maths");

  CDElement table = NewTable(cells);
  table.isStatic = asked == 0;
  table.userCanSelectCells = isPicked && !isShown;
  for (Cell& cell : cells) cell.isBox = cell.isAsked && !isPicked && !isShown;

  const std::vector<Block> texts = TextsOfCells(cells, table);
  auto nextText = texts.begin();
  CDLayout layout{.type = "table"};
  for (const Cell& cell : cells) {
    CDFrame frame{.correct = cell.isAsked && table.userCanSelectCells,
                  .highlighted = cell.isAsked && isShown,
                  .columnIndex = cell.column,
                  .rowIndex = cell.row};
    if (cell.isBox) frame.elements = {CellBox(cell.text)};
    if (cell.ShowsText()) {
      frame.elements = nextText->elements;
      ++nextText;
    }
    layout.tableCellFrames.push_back(frame);
  }
  page.AddModel(line, table, CheckTable, layout);
}
LESSON_WORD(ScrollingPage, AddTable, "pick: Tap the even numbers. (and indented below it)  3 | ?4 | 7 | ?10")
LESSON_WORD(ScrollingPage, AddTable, "table: Double them. (and indented below it)  4 | ?8")

}  // namespace
}  // namespace lessons::scrolling
