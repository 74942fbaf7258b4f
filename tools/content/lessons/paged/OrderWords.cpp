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

constexpr float pieceGap = ::paged::pieceTabWidth + 24;

float WidthWithGap(const std::string& piece) { return SizeOfPiece(piece).x + pieceGap; }

struct PieceRow {
  std::vector<size_t> pieces;
  float width = 0;  // with a gap for each piece
};

// Splits the pieces into rows that fit on the page. Shares them out evenly, so that the last row doesn't have just one.
std::vector<PieceRow> SplitIntoRows(const Texts& pieces, const std::vector<size_t>& order) {
  float totalWidth = 0;
  for (size_t piece : order) totalWidth += WidthWithGap(pieces[piece]);
  const float rowCount = std::ceil(totalWidth / pageWidth);
  const float evenWidth = totalWidth / rowCount;

  std::vector<PieceRow> rows;
  for (size_t piece : order) {
    const float width = WidthWithGap(pieces[piece]);
    const bool needsNewRow = rows.empty() || rows.back().width >= evenWidth || rows.back().width + width > pageWidth;
    if (needsNewRow) rows.emplace_back();
    rows.back().pieces.push_back(piece);
    rows.back().width += width;
  }
  return rows;
}

// Returns where the pieces are at first, relative to the jigsaw's corner. They are in rows below it.
std::vector<PiecePosition> TakeStartPositions(PagedPage& page, const Texts& pieces, const std::vector<size_t>& order,
                                              const Slot& jigsaw) {
  constexpr float gapBelowJigsaw = 56;
  constexpr float gapBetweenRows = 24;
  std::vector<PiecePosition> positions(pieces.size());
  float gapAbove = gapBelowJigsaw;
  for (const PieceRow& row : SplitIntoRows(pieces, order)) {
    const Slot slot = page.Take({row.width, jigsaw.height}, gapAbove);
    gapAbove = gapBetweenRows;

    float x = slot.x + pieceGap / 2;
    for (size_t piece : row.pieces) {
      positions[piece] = {x - jigsaw.x, slot.y - jigsaw.y};
      x += WidthWithGap(pieces[piece]);
    }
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
  const Slot jigsaw = page.Take(size, /*gapAbove=*/44);

  Texts pieces = right;
  Texts decoysInRecord;
  for (const Decoy& decoy : decoys) {
    pieces.push_back(decoy.label);
    decoysInRecord.push_back(decoy.label + decoy.shape);
  }

  const std::vector<size_t> order = MixedPieces(page, pieces, right.size());
  const auto positions = TakeStartPositions(page, pieces, order, jigsaw);
  const auto firstDecoy = positions.begin() + right.size();

  const std::string number = page.NextNumber();
  const std::string starTag = AddStar(line, page, number);
  const std::string mistakeTag = AddMistake(line, page, number);
  page.targets.main = page.Add(&ACDPage::jigsaws, {.jigsawPositions = {positions.begin(), firstDecoy},
                                                   .wrongJigsawPositions = {firstDecoy, positions.end()},
                                                   .x = jigsaw.x,
                                                   .y = jigsaw.y,
                                                   .jigsaws = Chars::Join(right, "|"),
                                                   .rightEventTag = starTag,
                                                   .wrongEventTag = mistakeTag,
                                                   .wrongJigsaws = Chars::Join(decoysInRecord, "|"),
                                                   .color = page.Colour()});
}
LESSON_WORD(PagedPage, AddOrder, "order: Build it. | The | cat | sat.")

}  // namespace

}  // namespace lessons::paged
