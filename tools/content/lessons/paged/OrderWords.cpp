// The word of a paged lesson for jigsaw pieces, which the child puts in order.
#include <algorithm>
#include <cmath>

#include "Cells.h"
#include "Tasks.h"
#include "concepts/paged/elements/ElementSizes.h"
#include "engine/values/Chars.h"

namespace lessons::paged {

namespace {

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

}  // namespace

}  // namespace lessons::paged
