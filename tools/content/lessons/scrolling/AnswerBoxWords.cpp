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
// `boxType` is the type of the page's element, such as "dropdown", and `textType` the name of a font size.
Block Sentence(const WordLine& line, ScrollingPage& page, const std::string& boxType, int boxWidth,
               const char* textType = "M: 40px") {
  const auto [picture, text] = SplitPicture(line.fields[0]);
  const Block sentence{{SentenceWithBox(boxType, text, boxWidth, page.Look(line, text, textType))}};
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
  constexpr int mostCharacters = 10;
  const int answerLength = box.targetValue.size();
  const int mostToType = box.maxValue;  // how many characters the child can type
  Need(!ReadAmount(box.targetValue).isFraction, "to have a fraction typed, use a \"fraction\" task");
  NeedBetween("characters of the answer", answerLength, 1, mostCharacters);
  NeedBetween("maxValue", mostToType, answerLength, mostCharacters);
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
  const bool isLarge = !page.IsInColumn() && bareSum.IsFoundIn(SplitPicture(question).text);
  Block block = isLarge ? Sentence(line, page, "textInputInline", 45 * box.maxValue + 96, "XL: 60px")
                        : Sentence(line, page, "textInputInline", box.width + 32);
  SetAnswer(block.Main(), answer);
  page.AddInput(line, block, CheckNumberBox);
}
LESSON_WORD(ScrollingPage, AddNumber, "number: 8 × 4 = __ | 32")

// Records have no fields for fractions. So `tileOptionValues` has the whole number, the numerator and the denominator,
// and `buttonsActive` tells which of them the child can type.
void CheckFractionBox(const CDElement& box) {
  Need(box.tileOptionValues.size() == 3 && box.buttonsActive.size() == 3, "a fraction must have three boxes");
  const WrittenFraction answer{box.tileOptionValues[0], box.tileOptionValues[1], box.tileOptionValues[2]};
  NeedBetween("the whole number", answer.whole, 0, 9999);
  NeedBetween("the numerator", answer.top, 1, 9999);
  NeedBetween("the denominator", answer.bottom, 1, 9999);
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
  const bool acceptsEqualFractions = fields.size() == 2;  // "3/4 | =" also accepts 6/8
  Need(!acceptsEqualFractions || fields[1] == "=", "only \"=\" may follow the fraction");
  CDElement box = FractionBox(fields[0]);
  box.mixedFractions = acceptsEqualFractions;  // what this flag means for a box
  page.AddInput(line, {{box}}, CheckFractionBox);
}
LESSON_WORD(ScrollingPage, AddFraction, "fraction: How much is left? | 3/4")

// --- Tables

struct Cell {
  int column, row;
  std::string text;
  bool isAsked;  // marked with "?"
  bool isBox;    // the child types the text

  bool ShowsText() const { return !isBox && !text.empty(); }
};

std::vector<Cell> ReadCells(const WordLine& line, bool areAnswersTyped) {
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
      cells.push_back({.column = int(column),
                       .row = row,
                       .text = isAsked ? text.substr(1) : text,
                       .isAsked = isAsked,
                       .isBox = isAsked && areAnswersTyped});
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
    const bool isFractionBox = cell.isBox && ReadFraction(cell.text);
    if (isTall) height = std::max(height, 160);
    if (isFractionBox) height = 280;
  }
  return height;
}

struct CellSize {
  int width, height;
};

// Returns the size that cells get from CETable::CellWidth and CellHeight.
CellSize StandardCellSize(int columns, int rows) {
  return {.width = std::clamp(960 / columns, 96, 240), .height = std::clamp(480 / rows, 48, 120)};
}

// Uses the standard cell size, unless that's too small.
CDElement NewTable(const std::vector<Cell>& cells) {
  constexpr int letterWidth = 22;
  constexpr int textMargins = 24;
  const int columns = cells.back().column + 1;
  const int rows = cells.back().row + 1;
  int longestText = 0;
  for (const Cell& cell : cells) longestText = std::max(longestText, Chars::Length(WithoutBold(cell.text)));

  auto [width, height] = StandardCellSize(columns, rows);
  const int neededHeight = NeededCellHeight(cells);
  const bool isTooLow = height < neededHeight;
  const bool isTooNarrow = longestText * letterWidth > width - textMargins;
  if (isTooLow) height = neededHeight;
  if (isTooNarrow) width = std::clamp((pageWidth - gutter) / columns, 96, 480);

  CDElement table = NewElement("table", 0, 0);
  table.customCellSize = isTooLow || isTooNarrow;
  if (table.customCellSize) {
    table.customCellHeight = height;
    table.customCellWidth = width;
  }

  // Single digits are as close together as in written arithmetic.
  table.squareCells = rows > 1 && !table.customCellSize && height <= width && longestText <= 1;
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

// Returns what is in each cell: a box, text or nothing.
std::vector<Block> ContentsOfCells(const std::vector<Cell>& cells, const CDElement& table) {
  constexpr int cellPadding = 12;
  const int cellWidth = table.width / table.numberOfTilesAlongXAxis;
  const int cellHeight = table.height / table.numberOfTilesAlongYAxis;
  std::vector<std::string> texts;  // laid out together, so that they get the same font size
  for (const Cell& cell : cells)
    if (cell.ShowsText()) texts.push_back(cell.text);
  const std::vector<Block> textBlocks = TileBlocks(texts, cellWidth - 2 * cellPadding, cellHeight - 2 * cellPadding);

  std::vector<Block> contents;
  auto nextText = textBlocks.begin();
  for (const Cell& cell : cells) {
    if (cell.isBox) contents.push_back({{CellBox(cell.text)}});
    else if (cell.ShowsText()) contents.push_back(*nextText++);
    else contents.push_back({});
  }
  return contents;
}

void AddTable(const WordLine& line, ScrollingPage& page) {
  page.Ask(line, 0, 0);
  const bool isPicked = line.word == "pick";
  const bool isShown = page.IsShown();
  const std::vector<Cell> cells = ReadCells(line, /*areAnswersTyped=*/!isPicked && !isShown);
  const int asked = std::ranges::count_if(cells, &Cell::isAsked);
  Need(!isPicked || asked > 0, "mark the right cells with ?");
  Need(!isPicked || isShown || asked == 1 || page.lesson.product == CurriculumProduct::Maths,
       "several cells can only be right in maths");

  CDElement table = NewTable(cells);
  table.isStatic = asked == 0;
  table.userCanSelectCells = isPicked && !isShown;

  const std::vector<Block> contents = ContentsOfCells(cells, table);
  CDLayout layout{.type = "table"};
  for (size_t i = 0; i < cells.size(); i++) {
    layout.tableCellFrames.push_back({.elements = contents[i].elements,
                                      .correct = cells[i].isAsked && table.userCanSelectCells,
                                      .highlighted = cells[i].isAsked && isShown,
                                      .columnIndex = cells[i].column,
                                      .rowIndex = cells[i].row});
  }
  page.AddModel(line, table, CheckTable, layout);
}
LESSON_WORD(ScrollingPage, AddTable, "pick: Tap the even numbers. (and indented below it)  3 | ?4 | 7 | ?10")
LESSON_WORD(ScrollingPage, AddTable, "table: Double them. (and indented below it)  4 | ?8")

}  // namespace
}  // namespace lessons::scrolling
