// Words of a paged lesson that set a task.
#include <fmt/format.h>

#include <cmath>
#include <optional>
#include <set>
#include <span>
#include <tuple>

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
  page.Take({0, 20}, 0);  // room for the green ring
  page.targets.boxes.resize(cells.size());
  const std::vector<size_t> order = page.Mixed(cells.size());
  for (size_t i = 0; i < order.size(); ++i) {
    const size_t option = order[i];
    const bool isRight = option == 0;
    const std::string& tag = isRight ? starTag : mistakeTag;
    const Slot slot = slots[i];
    if (isRight) {  // once it has been tapped, a green ring appears around it
      const Slot ring{slot.x - 14, slot.y + 14, slot.width + 28, slot.height + 34};
      page.Add(&ACDPage::boxes, BoxIn(ring, "green", ringTag));
    }
    ACDBox box = BoxIn(slot, "white", tag);
    box.borderThickness = 8;
    box.borderColor = borders[i];
    page.targets.boxes[option] = page.Add(&ACDPage::boxes, box);

    // In spelling, the options are silent, because the wrong ones sound like the right one.
    const bool isSilent = page.product == CurriculumProduct::Spelling;
    cells[option].AddTo(page, slot.Inset(cellPadding), {isSilent ? silent : cells[option].Spoken(), tag});
  }
  page.targets.main = page.targets.boxes[0];
}
LESSON_WORD(PagedPage, AddChoice, "choice: How much is 3 × 4? | 12 | 7 | 34")

// --- gap

// A sentence with a blank. `above` and `below` are on lines of their own if the sentence doesn't fit next to the wheel.
struct GapSentence {
  std::string above, left, right, below;
};

// Returns the words before and after the blank.
std::pair<Texts, Texts> WordsAroundBlank(const std::string& written) {
  static const Pattern bold(R"(\*(?=\S)[^*]+(?<=\S)\*)");
  static const Pattern blank("__+");
  // Makes each word bold on its own, so that the sentence can be cut between them.
  const std::string boldWords =
      bold.Replace(written, [](const Pattern::Match& found) { return Chars::ReplaceAll(found.text, " ", "* *"); });
  const Texts halves = blank.Split(boldWords);
  if (halves.size() != 2) throw std::runtime_error("the sentence needs one blank");
  return {Chars::Split(Shown(halves[0]), " "), Chars::Split(Shown(halves[1]), " ")};
}

// Returns a lower cost for fewer lines, and for lines of even length.
std::tuple<float, float, float> CostOf(const GapSentence& sentence, float room, float fontSize) {
  const auto width = [&](const std::string& text) { return text.empty() ? 0 : SizeOfText(text, fontSize).x; };
  const float excess = width(sentence.left) + width(sentence.right) - room;
  const float above = width(sentence.above);
  const float below = width(sentence.below);
  const float otherLines = std::ceil(above / textWidth) + std::ceil(below / textWidth);
  const float widestLine = std::max({above, textWidth + excess, below});
  return {std::max(excess, 0.f), otherLines, widestLine};
}

// Tries all ways to cut the sentence. Text that touches the blank stays next to it.
GapSentence CutAroundBlank(const std::string& written, float room, float fontSize) {
  const auto [before, after] = WordsAroundBlank(written);
  const auto joined = [](const Texts& words, size_t from, size_t to) {
    return std::string(Chars::Trim(Chars::Join({words.begin() + from, words.begin() + to}, " ")));
  };
  GapSentence best;
  std::optional<std::tuple<float, float, float>> lowestCost;
  for (size_t leftStart = 0; leftStart < before.size(); ++leftStart) {
    for (size_t rightEnd = 1; rightEnd <= after.size(); ++rightEnd) {
      const GapSentence sentence{.above = joined(before, 0, leftStart),
                                 .left = joined(before, leftStart, before.size()),
                                 .right = joined(after, 0, rightEnd),
                                 .below = joined(after, rightEnd, after.size())};
      const auto cost = CostOf(sentence, room, fontSize);
      if (lowestCost && *lowestCost <= cost) continue;
      lowestCost = cost;
      best = sentence;
    }
  }
  return best;
}

void AddGap(const WordLine& line, PagedPage& page) {
  constexpr float space = 20;
  line.NeedFields(3, 7);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  Texts options;
  float widestOption = 0;
  for (const std::string& answer : AnswersOf(line)) {
    options.push_back(PlainLabel(answer));
    widestOption = std::max(widestOption, SizeOfText(options.back(), page.fontSize).x);
  }
  NeedDifferent(options);

  const Vec2 wheel = ::paged::WheelSize(widestOption, page.fontSize);
  const auto [picture, text] = SplitPicture(line.fields[0]);
  const GapSentence parts = CutAroundBlank(text, textWidth - wheel.x - 2 * space, page.fontSize);
  if (!picture.empty()) AddSentence(page, "#" + picture, silent);

  std::string spoken = line.Spoken(text);  // read aloud with the first piece of the sentence
  const auto add = [&](const std::string& shown, const Slot& slot) {
    if (shown.empty()) return;
    page.Add(&ACDPage::texts, TextIn(slot, shown, page.fontSize, {spoken}));
    spoken = silent;
  };
  if (!parts.above.empty()) add(parts.above, page.Take(SizeOfText(parts.above, page.fontSize, textWidth)));

  const Vec2 left = SizeOfText(parts.left, page.fontSize);
  const Vec2 right = SizeOfText(parts.right, page.fontSize);
  const bool isStopNext = parts.right.find_first_of(".,?!") == 0;
  const float spaceAfter = isStopNext ? 4 : space;
  const float gapAbove = parts.above.empty() ? 32 : 8;
  const Slot row = page.Take({left.x + space + wheel.x + spaceAfter + right.x, wheel.y}, gapAbove);
  const float textTop = row.y - std::round((wheel.y - std::max(left.y, right.y)) / 2) + 4;
  const std::string number = page.NextNumber();
  add(parts.left, {row.x, textTop, left.x});
  const std::string starTag = AddStar(line, page, number);
  const std::string mistakeTag = AddMistake(line, page, number);
  page.targets.main =
      page.Add(&ACDPage::pickerWheels, {.x = row.x + left.x + space,
                                        .y = row.y,
                                        .fontSize = page.fontSize,
                                        .rightEventTag = starTag,
                                        .rightOptions = options[0],
                                        .wrongEventTag = mistakeTag,
                                        .wrongOptions = Chars::Join({options.begin() + 1, options.end()}, "|")});
  add(parts.right, {row.x + row.width - right.x, textTop, right.x});
  if (!parts.below.empty()) add(parts.below, page.Take(SizeOfText(parts.below, page.fontSize, textWidth), 8));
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
  return ::paged::JigsawPieceSize(SizeOfText(label, ::paged::pieceFontSize).x - 2);
}

// Returns the pieces in random order, but never with the answer at the beginning.
std::vector<size_t> MixedPieces(PagedPage& page, const Texts& pieces, size_t rightOnes) {
  std::vector<size_t> order = page.Mixed(pieces.size());
  const auto label = [&](size_t piece) { return pieces[piece]; };
  const bool beginsWithAnswer =
      std::ranges::equal(std::span(order).first(rightOnes), std::span(pieces).first(rightOnes), {}, label);
  if (beginsWithAnswer) std::ranges::rotate(order, order.begin() + 1);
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

void AddOrder(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 11);
  line.AllowBelow({"say", "yes", "hint", "sound", "wrong"});
  const Texts right = PiecesOf(AnswersOf(line));
  const Texts wrong = line.Below("wrong");
  Texts decoyLabels;
  Texts decoyNames;  // with their shapes
  if (!wrong.empty()) {
    for (const std::string& piece : PiecesOf(SplitAt(Chars::Join(wrong, "|")))) {
      const Decoy decoy = ReadDecoy(piece);
      decoyLabels.push_back(decoy.label);
      decoyNames.push_back(decoy.label + decoy.shape);
    }
  }
  if (std::ranges::find_first_of(decoyLabels, right) != decoyLabels.end())
    throw std::runtime_error("a wrong piece looks like a right one");
  AddQuestion(line, page);

  Vec2 size{0, SizeOfPiece("").y};
  for (const std::string& piece : right) size.x += SizeOfPiece(piece).x;
  const Slot slot = page.Take(size, 44);
  Texts pieces = right;
  pieces.insert(pieces.end(), decoyLabels.begin(), decoyLabels.end());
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
                                                   .wrongJigsaws = Chars::Join(decoyNames, "|"),
                                                   .color = page.Tint("{}")});
}
LESSON_WORD(PagedPage, AddOrder, "order: Build it. | The | cat | sat.")

// --- join

// The socket is at the bottom of a box, so the boxes in the lower row are upside down. The label has no speech and no
// tag, so that a tap on it reaches the box.
PagedPage::Settable AddLinking(PagedPage& page, const Slot& slot, const Cell& cell, bool isBelow,
                               const std::string& starTag, const std::string& mistakeTag) {
  ACDLinking linking{BoxIn(slot, "white"), starTag, mistakeTag};
  linking.borderThickness = 8;
  linking.borderColor = page.Tint("{}");
  if (isBelow) {
    linking.rotation = 180;
    linking.x += slot.width;
    linking.y -= slot.height;
  }
  const auto added = page.Add(&ACDPage::linkings, linking);
  cell.AddTo(page, slot.Inset(cellPadding), {});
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

// Returns the place of each pair's lower box. They are never all right below their partners.
std::vector<size_t> MixedPartners(PagedPage& page, size_t count) {
  std::vector<size_t> places = page.Mixed(count);
  if (std::ranges::is_sorted(places)) std::ranges::rotate(places, places.begin() + 1);
  return places;
}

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
  const Vec2 upperBox = BoxSize(page, upperCells, widest);
  const Vec2 lowerBox = BoxSize(page, lowerCells, widest);
  const float width = std::max(upperBox.x, lowerBox.x);
  const auto upperSlots = TakeRow(page, count, {width, upperBox.y}, gap);
  const auto lowerSlots = TakeRow(page, count, {width, lowerBox.y}, gap, /*gapAbove=*/160);
  const std::vector<size_t> partners = MixedPartners(page, count);

  const std::string mistakeTag = AddMistake(line, page, page.NextNumber());
  for (size_t i = 0; i < count; ++i) {
    const std::string starTag = AddStar(line, page, page.NextNumber());
    const Slot& lowerSlot = lowerSlots[partners[i]];
    page.targets.boxes.push_back(
        AddLinking(page, upperSlots[i], upperCells[i], /*isBelow=*/false, starTag, mistakeTag));
    page.targets.boxes.push_back(AddLinking(page, lowerSlot, lowerCells[i], /*isBelow=*/true, starTag, mistakeTag));
  }
  page.targets.main = page.targets.boxes[0];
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
