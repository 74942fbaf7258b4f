// Words of a paged lesson for tasks with boxes or tiles, which the child taps or joins.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Cells.h"
#include "Tasks.h"
#include "concepts/paged/elements/ElementSizes.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::paged {

namespace {

// --- choice

constexpr float ringWidth = 14;
constexpr float ringWidthBelow = 20;  // wider, because the options have a raised edge there

// Adds the green ring that appears once the child has tapped the right option.
void AddRing(PagedPage& page, const Slot& option, const std::string& tag) {
  const float width = option.width + 2 * ringWidth;
  const float height = option.height + ringWidth + ringWidthBelow;
  page.Add(&ACDPage::boxes, BoxIn({option.x - ringWidth, option.y + ringWidth, width, height}, "green", tag));
}

void AddChoice(const WordLine& line, PagedPage& page) {
  static const char* const borders[] = {"pink", "blue", "purple", "orange"};
  line.NeedFields(3, 5);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  NeedDifferent(AnswersOf(line));
  AddQuestion(line, page);
  const std::string number = page.NextNumber();
  const std::string ringTag = "proof" + number;
  const std::string starTag = AddStar(line, page, number, /*shownTag=*/ringTag);
  const std::string mistakeTag = AddMistake(line, page, number);

  const auto cells = CellsOf(AnswersOf(line), page.fontSize);
  const auto slots = TakeBoxes(page, cells, /*gap=*/48);
  page.Take({0, ringWidthBelow}, /*gapAbove=*/0);  // for the ring

  // In spelling, the options are silent, because the wrong ones sound like the right one.
  const bool areSilent = page.product == CurriculumProduct::Spelling;
  page.targets.boxes.resize(cells.size());
  const std::vector<size_t> order = page.Mixed(cells.size());
  for (size_t i = 0; i < order.size(); ++i) {
    const size_t option = order[i];
    const bool isRight = option == 0;
    const std::string& tag = isRight ? starTag : mistakeTag;
    if (isRight) AddRing(page, slots[i], ringTag);
    page.targets.boxes[option] = page.Add(&ACDPage::boxes, WhiteBoxIn(slots[i], borders[i], tag));

    const Cell& cell = cells[option];
    cell.AddTo(page, slots[i].Inset(cellPadding), {areSilent ? silent : cell.Spoken(), tag});
  }
  page.targets.main = page.targets.boxes[0];
}
LESSON_WORD(PagedPage, AddChoice, "choice: How much is 3 × 4? | 12 | 7 | 34")

// --- join

// Adds a box with a socket, from which the child draws a line to another box. The two boxes with the same `starTag`
// belong together. The socket is at the bottom of a box, so the boxes in the lower row are upside down.
PagedPage::Settable AddBoxToJoin(PagedPage& page, const Slot& slot, const Cell& cell, bool isBelow,
                                 const std::string& starTag, const std::string& mistakeTag) {
  ACDLinking linking{WhiteBoxIn(slot, page.Colour()), starTag, mistakeTag};
  if (isBelow) {
    linking.rotation = 180;
    linking.x += slot.width;
    linking.y -= slot.height;
  }
  const auto added = page.Add(&ACDPage::linkings, linking);
  // Without speech and a tag, the label lets taps through to the box.
  cell.AddTo(page, slot.Inset(cellPadding), {silent, /*tag=*/""});
  return added;
}

// What the upper and the lower boxes show.
struct PairRows {
  Texts upper, lower;
};

PairRows ReadPairs(const Texts& pairs) {
  PairRows rows;
  for (const std::string& pair : pairs) {
    const Texts halves = SplitAt(pair, " = ");
    if (halves.size() != 2) throw std::runtime_error(fmt::format("\"{}\" is not a pair", pair));
    rows.upper.push_back(halves[0]);
    rows.lower.push_back(halves[1]);
  }
  NeedDifferent(rows.upper);
  NeedDifferent(rows.lower);
  return rows;
}

// Returns the column of each pair's lower box. They are never all right below their partners.
std::vector<size_t> MixedColumns(PagedPage& page, size_t count) {
  std::vector<size_t> columns = page.Mixed(count);
  if (std::ranges::is_sorted(columns)) std::ranges::rotate(columns, columns.begin() + 1);
  return columns;
}

// Adds two rows of boxes. The child joins each upper box to its partner in the lower row, such as "tap" to "tape".
void AddJoin(const WordLine& line, PagedPage& page) {
  constexpr float gap = 40;
  line.NeedFields(3, 5);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  const auto [upper, lower] = ReadPairs(AnswersOf(line));
  AddQuestion(line, page);

  const size_t count = upper.size();
  const auto upperCells = CellsOf(upper, page.fontSize);
  const auto lowerCells = CellsOf(lower, page.fontSize);
  const float widest = (pageWidth + gap) / count - gap;
  const Vec2 upperBox = FitBoxes(page, upperCells, widest);
  const Vec2 lowerBox = FitBoxes(page, lowerCells, widest);
  const float width = std::max(upperBox.x, lowerBox.x);
  const auto upperSlots = TakeRow(page, count, {width, upperBox.y}, gap);
  const auto lowerSlots = TakeRow(page, count, {width, lowerBox.y}, gap, /*gapAbove=*/160);
  const std::vector<size_t> lowerColumns = MixedColumns(page, count);

  // Each pair earns a star of its own, but all mistakes have the same hint.
  const std::string mistakeTag = AddMistake(line, page, page.NextNumber());
  for (size_t pair = 0; pair < count; ++pair) {
    const std::string starTag = AddStar(line, page, page.NextNumber());
    const Slot& upperSlot = upperSlots[pair];
    const Slot& lowerSlot = lowerSlots[lowerColumns[pair]];
    auto& boxes = page.targets.boxes;
    boxes.push_back(AddBoxToJoin(page, upperSlot, upperCells[pair], /*isBelow=*/false, starTag, mistakeTag));
    boxes.push_back(AddBoxToJoin(page, lowerSlot, lowerCells[pair], /*isBelow=*/true, starTag, mistakeTag));
  }
  page.targets.main = page.targets.boxes[0];  // what a "set" line without a number changes
}
LESSON_WORD(PagedPage, AddJoin, "join: Add e. | tap = tape | hop = hope")

// --- numbers

// Reads a range such as "1..12", or a list such as "4, 8, 12".
Texts ReadTiles(const std::string& field) {
  static const Pattern range(R"(^(-?\d{1,5}) ?\.\. ?(-?\d{1,5})$)");
  Texts tiles;
  if (const auto ends = range.Find(field)) {
    const int first = std::stoi((*ends)[1]);
    const int last = std::stoi((*ends)[2]);
    for (int number = first; number <= last; ++number) tiles.push_back(std::to_string(number));
    return tiles;
  }

  // The app only recognises a mixed number, such as "1 3/4", if it has an ordinary space.
  for (const std::string& tile : SplitAt(field, ","))
    tiles.push_back(Chars::ReplaceAll(PlainLabel(tile), "\u00A0", " "));
  return tiles;
}

void CheckTiles(const Texts& tiles) {
  if (tiles.empty() || tiles.size() > 30) throw std::runtime_error("there must be 1 to 30 tiles");
  for (const std::string& tile : tiles) {
    const bool isTooLong = Chars::Length(tile) > 5 && !ReadFraction(tile);
    if (tile.empty() || isTooLong) throw std::runtime_error("a tile must have 1 to 5 characters");
  }
  NeedDifferent(tiles);
}

// Returns the width of the tiles. They're square, unless words or long numbers would be too small to read.
float WidthOfTiles(const Texts& tiles) {
  static const Pattern fitsSquare(R"(^-?\d{1,3}$)");
  constexpr float margins = 32;  // on both sides together
  float width = ::paged::tileSide;
  for (const std::string& tile : tiles) {
    if (fitsSquare.IsFoundIn(tile) || ReadFraction(tile)) continue;
    width = std::max(width, std::ceil(SizeOfText(tile, ::paged::tileFontSize).x + margins));
  }
  return width;
}

void AddNumbers(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 3);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  const Texts tiles = ReadTiles(line.fields[1]);
  CheckTiles(tiles);
  const Texts right = ReadTiles(line.fields[2]);
  CheckTiles(right);
  for (const std::string& tile : right) {
    if (!std::ranges::count(tiles, tile)) throw std::runtime_error(fmt::format("{} is not among the tiles", tile));
  }
  AddQuestion(line, page);

  constexpr float gap = ::paged::tileGap;
  constexpr float height = ::paged::tileSide;
  const float width = WidthOfTiles(tiles);
  const size_t maxColumns = size_t((pageWidth + gap) / (width + gap));
  const size_t rows = (tiles.size() + maxColumns - 1) / maxColumns;
  const size_t columns = (tiles.size() + rows - 1) / rows;  // spreads the tiles evenly
  const Slot slot = page.Take({columns * (width + gap) - gap, rows * (height + gap) - gap});

  const std::string number = page.NextNumber();
  const std::string starTag = AddStar(line, page, number);
  const std::string mistakeTag = AddMistake(line, page, number);
  page.targets.main =
      page.Add(&ACDPage::numberlines, {.x = slot.x,
                                       .y = slot.y,
                                       .tileWidth = int(width),
                                       .correctColor = "yellow",
                                       .preselectColor = "blue",
                                       .correctNumbers = Chars::Join(right, ","),
                                       .overrideNumbers = fmt::format("{}|{}", Chars::Join(tiles, ","), columns),
                                       .rightEventTag = starTag,
                                       .wrongEventTag = mistakeTag});
}
LESSON_WORD(PagedPage, AddNumbers, "numbers: Tap the fours. | 1..12 | 4, 8, 12")

}  // namespace

}  // namespace lessons::paged
