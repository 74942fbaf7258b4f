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

// AddMistake and AddStar return the tag that triggers their event.
std::string AddMistake(const WordLine& line, PagedPage& page, const std::string& number) {
  page.AddEvent({.markIncorrect = true, .eventTag = "incorrect" + number, .spokenText = SpokenBelow(line, "hint")});
  return "incorrect" + number;
}

std::string AddStar(const WordLine& line, PagedPage& page, const std::string& number, const std::string& shows = "") {
  const std::string tag = "star" + number;
  if (!SoundsOf(line).empty()) page.AddEvent({.eventTag = tag, .spokenText = SoundsOf(line)});
  const auto event = page.AddEvent(
      {.earnStar = true, .eventTag = tag, .showElementTag = shows, .spokenText = SpokenBelow(line, "yes")});
  if (!page.targets.event) page.targets.event = event;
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
  const std::string right = AddStar(line, page, number, "proof" + number), wrong = AddMistake(line, page, number);

  const auto cells = CellsOf(AnswersOf(line), page.fontSize);
  const auto slots = TakeBoxes(page, cells, 48);
  page.Take({0, 20}, 0);  // room for the green ring
  page.targets.boxes.resize(cells.size());
  size_t place = 0;
  for (size_t option : page.Mixed(cells.size())) {
    const Slot slot = slots[place];
    const std::string tag = option == 0 ? right : wrong;
    // A green ring appears around the right option.
    if (option == 0)
      page.Add(&ACDPage::boxes,
               BoxIn({slot.x - 14, slot.y + 14, slot.width + 28, slot.height + 34}, "green", "proof" + number));
    ACDBox box = BoxIn(slot, "white", tag);
    box.borderThickness = 8;
    box.borderColor = borders[place++];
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

GapSentence CutAroundBlank(const std::string& written, float room, float fontSize) {
  static const Pattern bold(R"(\*(?=\S)[^*]+(?<=\S)\*)"), blank("__+");
  const Texts halves = blank.Split(bold.Replace(written, [](const Pattern::Match& found) {
    return Chars::ReplaceAll(found.text, " ", "* *");  // makes each word bold on its own, so that we can split there
  }));
  if (halves.size() != 2) throw std::runtime_error("the sentence needs one blank");
  const Texts before = Chars::Split(Shown(halves[0]), " "), after = Chars::Split(Shown(halves[1]), " ");
  auto joined = [](const Texts& words, size_t from, size_t to) {
    return std::string(Chars::Trim(Chars::Join({words.begin() + from, words.begin() + to}, " ")));
  };
  auto width = [&](const std::string& text) { return text.empty() ? 0 : SizeOfText(text, fontSize).x; };

  // Use as few lines as possible, and make them as even as possible. Text that touches the blank stays next to it.
  GapSentence best;
  std::optional<std::tuple<float, float, float>> lowestCost;
  for (size_t up = 0; up < before.size(); ++up) {
    for (size_t kept = 1; kept <= after.size(); ++kept) {
      const GapSentence cut{joined(before, 0, up), joined(before, up, before.size()), joined(after, 0, kept),
                            joined(after, kept, after.size())};
      const float excess = width(cut.left) + width(cut.right) - room, above = width(cut.above),
                  below = width(cut.below);
      const std::tuple cost(std::max(excess, 0.f), std::ceil(above / textWidth) + std::ceil(below / textWidth),
                            std::max({above, textWidth + excess, below}));
      if (lowestCost && *lowestCost <= cost) continue;
      lowestCost = cost;
      best = cut;
    }
  }
  return best;
}

void AddGap(const WordLine& line, PagedPage& page) {
  constexpr float space = 20;
  line.NeedFields(3, 7);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  Texts options = AnswersOf(line);
  float widest = 0;
  for (std::string& option : options)
    widest = std::max(widest, SizeOfText(option = PlainLabel(option), page.fontSize).x);
  NeedDifferent(options);
  const Vec2 wheel = ::paged::WheelSize(widest, page.fontSize);
  const auto [picture, text] = SplitPicture(line.fields[0]);
  const GapSentence parts = CutAroundBlank(text, textWidth - wheel.x - 2 * space, page.fontSize);
  if (!picture.empty()) AddSentence(page, "#" + picture, silent);

  std::string spoken = line.Spoken(text);  // read aloud with the first piece of the sentence
  auto add = [&](const std::string& shown, const Slot& slot) {
    if (!shown.empty()) page.Add(&ACDPage::texts, TextIn(slot, shown, page.fontSize, {std::exchange(spoken, silent)}));
  };
  if (!parts.above.empty()) add(parts.above, page.Take(SizeOfText(parts.above, page.fontSize, textWidth)));
  const Vec2 left = SizeOfText(parts.left, page.fontSize), right = SizeOfText(parts.right, page.fontSize);
  const float spaceAfter = parts.right.find_first_of(".,?!") == 0 ? 4 : space;
  const Slot row = page.Take({left.x + space + wheel.x + spaceAfter + right.x, wheel.y}, parts.above.empty() ? 32 : 8);
  const float textTop = row.y - std::round((wheel.y - std::max(left.y, right.y)) / 2) + 4;
  const std::string number = page.NextNumber();
  add(parts.left, {row.x, textTop, left.x});
  page.targets.main =
      page.Add(&ACDPage::pickerWheels, {.x = row.x + left.x + space,
                                        .y = row.y,
                                        .fontSize = page.fontSize,
                                        .rightEventTag = AddStar(line, page, number),
                                        .rightOptions = options[0],
                                        .wrongEventTag = AddMistake(line, page, number),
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
  auto label = [&](size_t piece) { return pieces[piece]; };
  if (std::ranges::equal(std::span(order).first(rightOnes), std::span(pieces).first(rightOnes), {}, label))
    std::ranges::rotate(order, order.begin() + 1);
  return order;
}

// Returns where the pieces are at first, relative to the jigsaw's corner. They are in rows below it, with the pieces
// shared out evenly, so that the last row doesn't have just one.
std::vector<PiecePosition> TakeStartPlaces(PagedPage& page, const Texts& pieces, const std::vector<size_t>& order,
                                           const Slot& jigsaw) {
  constexpr float gap = ::paged::pieceTabWidth + 24;
  auto room = [&](size_t piece) { return SizeOfPiece(pieces[piece]).x + gap; };
  float all = 0;
  for (size_t piece : order) all += room(piece);
  const float share = all / std::ceil(all / pageWidth);

  std::vector<PiecePosition> places(pieces.size());
  for (size_t first = 0, end = 0; first < order.size(); first = end) {
    float width = 0;
    while (end < order.size() && (end == first || (width < share && width + room(order[end]) <= pageWidth)))
      width += room(order[end++]);
    const Slot row = page.Take({width, jigsaw.height}, first == 0 ? 56 : 24);
    float x = row.x + gap / 2;
    for (size_t i = first; i < end; ++i) {
      places[order[i]] = {x - jigsaw.x, row.y - jigsaw.y};
      x += room(order[i]);
    }
  }
  return places;
}

// Gives "im-" the shape of a first piece and "-ant" that of a last one, or the shapes would give the right spelling
// away. Removes the hyphen from the label, and returns the piece's name for the record.
std::string ShapeDecoy(std::string& label) {
  if (label.size() < 2) return label;
  if (label.starts_with('-')) return label.erase(0, 1) + "{end}";
  if (label.ends_with('-')) return label.erase(label.size() - 1) + "{start}";
  return label;
}

void AddOrder(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 11);
  line.AllowBelow({"say", "yes", "hint", "sound", "wrong"});
  const Texts right = PiecesOf(AnswersOf(line));
  Texts decoys = line.Below("wrong").empty() ? Texts() : PiecesOf(SplitAt(Chars::Join(line.Below("wrong"), "|")));
  Texts shapedDecoys;
  for (std::string& decoy : decoys) shapedDecoys.push_back(ShapeDecoy(decoy));
  if (std::ranges::find_first_of(decoys, right) != decoys.end())
    throw std::runtime_error("a wrong piece looks like a right one");
  AddQuestion(line, page);

  Vec2 size{0, SizeOfPiece("").y};
  for (const std::string& piece : right) size.x += SizeOfPiece(piece).x;
  const Slot slot = page.Take(size, 44);
  Texts pieces = right;
  pieces.insert(pieces.end(), decoys.begin(), decoys.end());
  const auto places = TakeStartPlaces(page, pieces, MixedPieces(page, pieces, right.size()), slot);
  const std::string number = page.NextNumber();
  page.targets.main =
      page.Add(&ACDPage::jigsaws, {.jigsawPositions = {places.begin(), places.begin() + right.size()},
                                   .wrongJigsawPositions = {places.begin() + right.size(), places.end()},
                                   .x = slot.x,
                                   .y = slot.y,
                                   .jigsaws = Chars::Join(right, "|"),
                                   .rightEventTag = AddStar(line, page, number),
                                   .wrongEventTag = AddMistake(line, page, number),
                                   .wrongJigsaws = Chars::Join(shapedDecoys, "|"),
                                   .color = page.Tint("{}")});
}
LESSON_WORD(PagedPage, AddOrder, "order: Build it. | The | cat | sat.")

// --- join

// The socket is at the bottom of a box, so the boxes in the lower row are upside down. The label has no speech and no
// tag, so that a tap on it reaches the box.
PagedPage::Settable AddLinking(PagedPage& page, const Slot& slot, const Cell& cell, bool isBelow,
                               const std::string& right, const std::string& wrong) {
  ACDLinking linking{BoxIn(slot, "white"), right, wrong};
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

void AddJoin(const WordLine& line, PagedPage& page) {
  constexpr float gap = 40;
  line.NeedFields(3, 5);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  Texts upper, lower;
  for (const std::string& pair : AnswersOf(line)) {
    const Texts halves = SplitAt(pair, " = ");
    if (halves.size() != 2) throw std::runtime_error(fmt::format("\"{}\" is not a pair", pair));
    upper.push_back(halves[0]);
    lower.push_back(halves[1]);
  }
  NeedDifferent(upper);
  NeedDifferent(lower);
  AddQuestion(line, page);

  const size_t count = upper.size();
  const auto above = CellsOf(upper, page.fontSize), below = CellsOf(lower, page.fontSize);
  const float widest = (pageWidth + gap) / count - gap;
  const Vec2 upperBox = BoxSize(page, above, widest), lowerBox = BoxSize(page, below, widest);
  const float width = std::max(upperBox.x, lowerBox.x);
  const auto upperSlots = TakeRow(page, count, {width, upperBox.y}, gap),
             lowerSlots = TakeRow(page, count, {width, lowerBox.y}, gap, 160);
  std::vector<size_t> partnerPlace = page.Mixed(count);
  if (std::ranges::is_sorted(partnerPlace)) std::ranges::rotate(partnerPlace, partnerPlace.begin() + 1);

  const std::string wrong = AddMistake(line, page, page.NextNumber());
  for (size_t i = 0; i < count; ++i) {
    const std::string right = AddStar(line, page, page.NextNumber());
    page.targets.boxes.push_back(AddLinking(page, upperSlots[i], above[i], false, right, wrong));
    page.targets.boxes.push_back(AddLinking(page, lowerSlots[partnerPlace[i]], below[i], true, right, wrong));
  }
  page.targets.main = page.targets.boxes[0];
}
LESSON_WORD(PagedPage, AddJoin, "join: Add e. | tap = tape | hop = hope")

// --- numbers

Texts TilesOf(const std::string& field) {
  static const Pattern range(R"(^(-?\d{1,5}) ?\.\. ?(-?\d{1,5})$)");
  Texts tiles;
  if (const auto ends = range.Find(field)) {
    for (int n = std::stoi((*ends)[1]); n <= std::stoi((*ends)[2]); ++n) tiles.push_back(std::to_string(n));
  } else {
    for (const std::string& tile : SplitAt(field, ","))
      tiles.push_back(Chars::ReplaceAll(PlainLabel(tile), "\u00A0", " "));
  }
  if (tiles.empty() || tiles.size() > 30) throw std::runtime_error("there must be 1 to 30 tiles");
  for (const std::string& tile : tiles) {
    if (tile.empty() || (Chars::Length(tile) > 5 && !ReadFraction(tile)))
      throw std::runtime_error("a tile must have 1 to 5 characters");
  }
  NeedDifferent(tiles);
  return tiles;
}

// Returns the width of the tiles. They're square, unless words or long numbers would be too small to read.
float WidthOfTiles(const Texts& tiles) {
  static const Pattern fitsSquare(R"(^-?\d{1,3}$)");
  float width = ::paged::tileSide;
  for (const std::string& tile : tiles) {
    if (!fitsSquare.Find(tile) && !ReadFraction(tile))
      width = std::max(width, std::ceil(SizeOfText(tile, ::paged::tileFontSize).x + 32));
  }
  return width;
}

void AddNumbers(const WordLine& line, PagedPage& page) {
  line.NeedFields(3, 3);
  line.AllowBelow({"say", "yes", "hint", "sound"});
  const Texts tiles = TilesOf(line.fields[1]), right = TilesOf(line.fields[2]);
  for (const std::string& tile : right) {
    if (!std::ranges::count(tiles, tile)) throw std::runtime_error(fmt::format("{} is not among the tiles", tile));
  }
  AddQuestion(line, page);

  constexpr float gap = ::paged::tileGap, height = ::paged::tileSide;
  const float width = WidthOfTiles(tiles);
  const size_t inRow = size_t((pageWidth + gap) / (width + gap));
  const size_t rows = (tiles.size() + inRow - 1) / inRow, columns = (tiles.size() + rows - 1) / rows;
  const Slot slot = page.Take({columns * (width + gap) - gap, rows * (height + gap) - gap});
  const std::string number = page.NextNumber();
  page.targets.main =
      page.Add(&ACDPage::numberlines, {.x = slot.x,
                                       .y = slot.y,
                                       .tileWidth = int(width),
                                       .correctColor = "yellow",
                                       .preselectColor = "blue",
                                       .correctNumbers = Chars::Join(right, ","),
                                       .overrideNumbers = fmt::format("{}|{}", Chars::Join(tiles, ","), columns),
                                       .rightEventTag = AddStar(line, page, number),
                                       .wrongEventTag = AddMistake(line, page, number)});
}
LESSON_WORD(PagedPage, AddNumbers, "numbers: Tap the fours. | 1..12 | 4, 8, 12")

}  // namespace

}  // namespace lessons::paged
