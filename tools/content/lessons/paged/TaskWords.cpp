// Words of a paged lesson that set a task.
#include <fmt/format.h>

#include <cmath>
#include <compare>
#include <optional>
#include <set>
#include <utility>

#include "Cells.h"
#include "concepts/paged/elements/ElementSizes.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::paged {

namespace {

using Texts = std::vector<std::string>;

Texts AnswersOf(const WordLine& line) { return {line.fields.begin() + 1, line.fields.end()}; }

void NeedDifferent(const Texts& texts) {
  if (std::set(texts.begin(), texts.end()).size() < texts.size()) throw std::runtime_error("two of these are the same");
}

// Returns the label for something that can't show pictures or bold text.
std::string PlainLabel(const std::string& written) {
  if (!SplitPicture(written).picture.empty()) throw std::runtime_error("pictures can't be used here, but emoji can");
  return Shown(WithoutBold(written));
}

void AddQuestion(const WordLine& line, PagedPage& page) {
  AddSentence(page, line.fields[0], line.Spoken(line.fields[0]));
}

std::string SpokenBelow(const WordLine& line, std::string_view word) {
  return SpokenLessonText(Chars::Join(line.Below(word), " "));
}

// Adds what happens after a wrong answer. Returns the tag that triggers it.
std::string AddMistake(const WordLine& line, PagedPage& page, const std::string& number) {
  const std::string tag = "incorrect" + number;
  page.AddEvent({.markIncorrect = true, .eventTag = tag, .spokenText = SpokenBelow(line, "hint")});
  return tag;
}

// Adds what happens after a right answer: the child earns a star, and the element with the tag `shownTag` appears, if
// there is one. Returns the tag that triggers this.
std::string AddStar(const WordLine& line, PagedPage& page, const std::string& number,
                    const std::string& shownTag = "") {
  const std::string tag = "star" + number;
  const std::string sounds = SoundsOf(line);
  if (!sounds.empty()) page.AddEvent({.eventTag = tag, .spokenText = sounds});
  const auto event = page.AddEvent(
      {.earnStar = true, .eventTag = tag, .showElementTag = shownTag, .spokenText = SpokenBelow(line, "yes")});
  const bool isFirstOfLine = !page.targets.event;
  if (isFirstOfLine) page.targets.event = event;  // "set event" lines change this one
  return tag;
}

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
  const auto slots = TakeBoxes(page, cells, 48);
  page.Take({0, ringWidthBelow}, /*gapAbove=*/0);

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

// --- gap

// A sentence with a blank. The blank is a wheel, on which the child picks a word. `left` and `right` are next to it. If
// the sentence is too long for that line, the rest of it is on lines of their own, `above` and `below`.
struct GapSentence {
  std::string above, left, right, below;
};

// Returns the words before and after the blank.
std::pair<Texts, Texts> WordsAroundBlank(const std::string& written) {
  const std::string blank = "__";
  const Texts halves = Chars::Split(ReplaceBlanks(WithBoldWordsApart(written), blank), blank);
  if (halves.size() != 2) throw std::runtime_error("the sentence needs one blank");
  return {Chars::Split(Shown(halves[0]), " "), Chars::Split(Shown(halves[1]), " ")};
}

// Tells how good a way to cut a sentence into lines is: less is better, and the first member counts most.
struct CutCost {
  float excess;      // by which the line with the wheel is too long
  float otherLines;  // how many there are
  float widestLine;  // the narrower it is, the more even are the lines
  auto operator<=>(const CutCost&) const = default;
};

// Rates one way to cut a sentence into lines. `wheelWidth` includes the spaces around the wheel.
CutCost CostOf(const GapSentence& sentence, float wheelWidth, float fontSize) {
  const auto width = [&](const std::string& text) { return text.empty() ? 0 : SizeOfText(text, fontSize).x; };
  const float above = width(sentence.above);
  const float below = width(sentence.below);
  const float lineWithWheel = width(sentence.left) + wheelWidth + width(sentence.right);
  return {.excess = std::max(lineWithWheel - textWidth, 0.f),
          .otherLines = std::ceil(above / textWidth) + std::ceil(below / textWidth),
          .widestLine = std::max({above, lineWithWheel, below})};
}

// Tries all ways to cut the sentence. Text that touches the blank stays next to it.
GapSentence CutAroundBlank(const std::string& written, float wheelWidth, float fontSize) {
  const auto [before, after] = WordsAroundBlank(written);
  const auto joined = [](const Texts& words, size_t from, size_t to) {
    return std::string(Chars::Trim(Chars::Join({words.begin() + from, words.begin() + to}, " ")));
  };
  GapSentence best;
  std::optional<CutCost> lowestCost;
  for (size_t leftStart = 0; leftStart < before.size(); ++leftStart) {
    for (size_t rightEnd = 1; rightEnd <= after.size(); ++rightEnd) {
      const GapSentence sentence{.above = joined(before, 0, leftStart),
                                 .left = joined(before, leftStart, before.size()),
                                 .right = joined(after, 0, rightEnd),
                                 .below = joined(after, rightEnd, after.size())};
      const CutCost cost = CostOf(sentence, wheelWidth, fontSize);
      if (lowestCost && *lowestCost <= cost) continue;
      lowestCost = cost;
      best = sentence;
    }
  }
  return best;
}

constexpr float wordSpace = 20;  // between the wheel and the words next to it
constexpr float lineGap = 8;     // between the lines of the sentence

// The text to the left of the wheel, the wheel, and the text to its right.
struct WheelRow {
  Slot left, wheel, right;
};

WheelRow TakeWheelRow(PagedPage& page, const GapSentence& sentence, Vec2 wheel) {
  constexpr float spaceBeforeStop = 4;
  constexpr float raisedBy = 4;  // the wheel's words are above its middle, because it has a raised edge at the bottom
  const Vec2 left = SizeOfText(sentence.left, page.fontSize);
  const Vec2 right = SizeOfText(sentence.right, page.fontSize);
  const bool isStopNext = sentence.right.find_first_of(".,?!") == 0;
  const float spaceAfter = isStopNext ? spaceBeforeStop : wordSpace;
  const float width = left.x + wordSpace + wheel.x + spaceAfter + right.x;
  const Slot row = page.Take({width, wheel.y}, sentence.above.empty() ? usualGapAbove : lineGap);

  const float textTop = row.y - std::round((wheel.y - std::max(left.y, right.y)) / 2) + raisedBy;
  return {.left = {row.x, textTop, left.x},
          .wheel = {row.x + left.x + wordSpace, row.y, wheel.x, wheel.y},
          .right = {row.x + row.width - right.x, textTop, right.x}};
}

// Adds the pieces of a sentence. The first one says the whole sentence, and the others are silent.
class SentencePieces {
 public:
  SentencePieces(PagedPage& page, std::string spoken) : page(page), spoken(std::move(spoken)) {}

  void Add(const std::string& shown, const Slot& slot) {
    if (shown.empty()) return;
    page.Add(&ACDPage::texts, TextIn(slot, shown, page.fontSize, {spoken}));
    spoken = silent;
  }
  void AddLine(const std::string& shown, float gapAbove) {
    if (!shown.empty()) Add(shown, page.Take(SizeOfText(shown, page.fontSize, textWidth), gapAbove));
  }

 private:
  PagedPage& page;
  std::string spoken;
};

Vec2 WheelSizeFor(const Texts& options, int fontSize) {
  float widest = 0;
  for (const std::string& option : options) widest = std::max(widest, SizeOfText(option, fontSize).x);
  return ::paged::WheelSize(widest, fontSize);
}

void AddGap(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 7);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  Texts options;
  for (const std::string& answer : AnswersOf(line)) options.push_back(PlainLabel(answer));
  NeedDifferent(options);

  const auto [picture, text] = SplitPicture(line.fields[0]);
  const Vec2 wheelSize = WheelSizeFor(options, page.fontSize);
  const GapSentence sentence = CutAroundBlank(text, wheelSize.x + 2 * wordSpace, page.fontSize);
  if (!picture.empty()) AddSentence(page, "#" + picture, silent);
  SentencePieces pieces(page, line.Spoken(text));
  pieces.AddLine(sentence.above, usualGapAbove);

  const WheelRow row = TakeWheelRow(page, sentence, wheelSize);
  const std::string number = page.NextNumber();
  pieces.Add(sentence.left, row.left);
  const std::string starTag = AddStar(line, page, number);
  const std::string mistakeTag = AddMistake(line, page, number);
  page.targets.main =
      page.Add(&ACDPage::pickerWheels, {.x = row.wheel.x,
                                        .y = row.wheel.y,
                                        .fontSize = page.fontSize,
                                        .rightEventTag = starTag,
                                        .rightOptions = options[0],
                                        .wrongEventTag = mistakeTag,
                                        .wrongOptions = Chars::Join({options.begin() + 1, options.end()}, "|")});
  pieces.Add(sentence.right, row.right);
  pieces.AddLine(sentence.below, lineGap);
}
LESSON_WORD(PagedPage, AddGap, "gap: I fly my __. | kite | kit")

// --- order

Texts PiecesOf(const Texts& written) {
  Texts labels;
  for (const std::string& piece : written) {
    if (piece.empty() || piece.contains('{')) throw std::runtime_error("a piece is empty, or has a brace in it");
    labels.push_back(PlainLabel(piece));
  }
  return labels;
}

Vec2 SizeOfPiece(const std::string& label) {
  return ::paged::JigsawPieceSize(SizeOfText(label, ::paged::pieceFontSize).x - spareTextWidth);
}

// Returns the pieces in random order, but never with the answer at the beginning.
std::vector<size_t> MixedPieces(PagedPage& page, const Texts& pieces, size_t rightOnes) {
  std::vector<size_t> order = page.Mixed(pieces.size());
  bool beginsWithAnswer = true;
  for (size_t i = 0; i < rightOnes; ++i) {
    const bool looksRight = pieces[order[i]] == pieces[i];  // compares labels, because two pieces can have the same one
    if (!looksRight) beginsWithAnswer = false;
  }
  if (beginsWithAnswer) std::ranges::rotate(order, order.begin() + 1);  // moves the first piece to the end
  return order;
}

// Returns where the pieces are at first, relative to the jigsaw's corner. They are in rows below it, with the pieces
// shared out evenly, so that the last row doesn't have just one.
std::vector<PiecePosition> TakeStartPositions(PagedPage& page, const Texts& pieces, const std::vector<size_t>& order,
                                              const Slot& jigsaw) {
  constexpr float gap = ::paged::pieceTabWidth + 24;
  const auto widthOf = [&](size_t piece) { return SizeOfPiece(pieces[piece]).x + gap; };
  float totalWidth = 0;
  for (size_t piece : order) totalWidth += widthOf(piece);
  const float rowCount = std::ceil(totalWidth / pageWidth);
  const float evenWidth = totalWidth / rowCount;

  std::vector<PiecePosition> positions(pieces.size());
  size_t first = 0;
  while (first < order.size()) {
    size_t end = first + 1;
    float width = widthOf(order[first]);
    while (end < order.size() && width < evenWidth && width + widthOf(order[end]) <= pageWidth) {
      width += widthOf(order[end]);
      ++end;
    }

    const Slot row = page.Take({width, jigsaw.height}, first == 0 ? 56 : 24);
    float x = row.x + gap / 2;
    for (size_t i = first; i < end; ++i) {
      positions[order[i]] = {x - jigsaw.x, row.y - jigsaw.y};
      x += widthOf(order[i]);
    }
    first = end;
  }
  return positions;
}

// A piece that doesn't belong to the answer.
struct Decoy {
  std::string label;
  std::string shape = "";
};

// Gives "im-" the shape of a first piece and "-ant" that of a last one, or the shapes would give the right spelling
// away. The label doesn't show the hyphen.
Decoy ReadDecoy(const std::string& piece) {
  if (piece.size() < 2) return {piece};
  if (piece.starts_with('-')) return {piece.substr(1), "{end}"};
  if (piece.ends_with('-')) return {piece.substr(0, piece.size() - 1), "{start}"};
  return {piece};
}

std::vector<Decoy> ReadDecoys(const WordLine& line, const Texts& rightPieces) {
  std::vector<Decoy> decoys;
  for (const std::string& list : line.Below("wrong")) {
    for (const std::string& piece : PiecesOf(SplitAt(list))) decoys.push_back(ReadDecoy(piece));
  }
  for (const Decoy& decoy : decoys) {
    if (std::ranges::count(rightPieces, decoy.label)) throw std::runtime_error("a wrong piece looks like a right one");
  }
  return decoys;
}

void AddOrder(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 11);
  line.AllowBelow({"say", "yes", "hint", "sound", "wrong"});
  const Texts right = PiecesOf(AnswersOf(line));
  const std::vector<Decoy> decoys = ReadDecoys(line, right);
  AddQuestion(line, page);

  Vec2 size{0, SizeOfPiece("").y};
  for (const std::string& piece : right) size.x += SizeOfPiece(piece).x;
  const Slot slot = page.Take(size, /*gapAbove=*/44);

  Texts pieces = right;
  Texts decoysInRecord;
  for (const Decoy& decoy : decoys) {
    pieces.push_back(decoy.label);
    decoysInRecord.push_back(decoy.label + decoy.shape);
  }
  const std::vector<size_t> order = MixedPieces(page, pieces, right.size());
  const auto positions = TakeStartPositions(page, pieces, order, slot);
  const auto firstDecoy = positions.begin() + right.size();

  const std::string number = page.NextNumber();
  const std::string starTag = AddStar(line, page, number);
  const std::string mistakeTag = AddMistake(line, page, number);
  page.targets.main = page.Add(&ACDPage::jigsaws, {.jigsawPositions = {positions.begin(), firstDecoy},
                                                   .wrongJigsawPositions = {firstDecoy, positions.end()},
                                                   .x = slot.x,
                                                   .y = slot.y,
                                                   .jigsaws = Chars::Join(right, "|"),
                                                   .rightEventTag = starTag,
                                                   .wrongEventTag = mistakeTag,
                                                   .wrongJigsaws = Chars::Join(decoysInRecord, "|"),
                                                   .color = page.Colour()});
}
LESSON_WORD(PagedPage, AddOrder, "order: Build it. | The | cat | sat.")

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

Texts TilesOf(const std::string& field) {
  static const Pattern range(R"(^(-?\d{1,5}) ?\.\. ?(-?\d{1,5})$)");
  Texts tiles;
  if (const auto ends = range.Find(field)) {
    const int first = std::stoi((*ends)[1]);
    const int last = std::stoi((*ends)[2]);
    for (int number = first; number <= last; ++number) tiles.push_back(std::to_string(number));
  } else {
    // The app only recognises a mixed number, such as "1 3/4", if it has an ordinary space.
    for (const std::string& tile : SplitAt(field, ","))
      tiles.push_back(Chars::ReplaceAll(PlainLabel(tile), "\u00A0", " "));
  }
  if (tiles.empty() || tiles.size() > 30) throw std::runtime_error("there must be 1 to 30 tiles");
  for (const std::string& tile : tiles) {
    const bool isTooLong = Chars::Length(tile) > 5 && !ReadFraction(tile);
    if (tile.empty() || isTooLong) throw std::runtime_error("a tile must have 1 to 5 characters");
  }
  NeedDifferent(tiles);
  return tiles;
}

// Returns the width of the tiles. They're square, unless words or long numbers would be too small to read.
float WidthOfTiles(const Texts& tiles) {
  static const Pattern fitsSquare(R"(^-?\d{1,3}$)");
  float width = ::paged::tileSide;
  for (const std::string& tile : tiles) {
    if (fitsSquare.IsFoundIn(tile) || ReadFraction(tile)) continue;
    width = std::max(width, std::ceil(SizeOfText(tile, ::paged::tileFontSize).x + 32));
  }
  return width;
}

void AddNumbers(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 3);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  const Texts tiles = TilesOf(line.fields[1]);
  const Texts right = TilesOf(line.fields[2]);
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
