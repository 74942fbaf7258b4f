#include "questionstyles/numberline/QSNLSectioning.h"

#include <cmath>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "questionstyles/parts/ReadingOrder.h"

QUESTION_STYLE(QSNLSectioning, {"nlsectioning"})

namespace NumberLinePieces {
constexpr int minNumbers = 3, maxNumbers = 7, targetSegments = 5;
constexpr float numberWidth = 67, gap = 80, rowSlack = 30;

struct Piece {
  int firstNumber, count;
};
}  // namespace NumberLinePieces

// Returns a random piece other than the first. If it's full, returns the next one that isn't.
static int PieceToExtend(const std::vector<int>& sizes) {
  const int count = int(sizes.size());
  int piece = Random::Whole(1, count);  // 1 to count - 1
  while (sizes[piece] == NumberLinePieces::maxNumbers) piece = (piece + 1) % count;
  return piece;
}

std::vector<int> QSNLSectioning::CreateRange(int targetRange) {
  using namespace NumberLinePieces;
  const int count = std::min(targetRange / minNumbers, targetSegments);
  std::vector<int> sizes(count, minNumbers);

  const int numbersThatFit = std::min(targetRange, count * maxNumbers);
  const int remainingNumbers = numbersThatFit - count * minNumbers;
  for (int i = 0; i < remainingNumbers; ++i) ++sizes[PieceToExtend(sizes)];
  return sizes;
}

// Cuts a number line into pieces, and returns them in random order.
static std::vector<NumberLinePieces::Piece> CutNumberLine(bool isLongLine) {
  // There are 11 numbers from 0 to 10, and 10 more up to 20.
  std::vector<int> sizes = QSNLSectioning::CreateRange(11);
  if (isLongLine) std::ranges::copy(QSNLSectioning::CreateRange(10), std::back_inserter(sizes));

  std::vector<NumberLinePieces::Piece> pieces;
  int nextNumber = 0;
  for (int count : sizes) {
    pieces.push_back({nextNumber, count});
    nextNumber += count;
  }
  Shuffle(pieces);
  return pieces;
}

void QSNLSectioning::LoadQuestion(const Question& question) {
  using namespace NumberLinePieces;
  rowWidth = rows[0]->Width();
  doneButton->SetInteractable(false);

  // The pieces start in lines below the rows.
  constexpr float distanceFromRows = 200, lineDistance = 100;
  const Vec2 start(rows[0]->LocalPosition().x, rows[1]->LocalPosition().y - distanceFromRows);
  const bool isLongLine = ParseInt(question.b) == 20;
  Vec2 offset;
  for (Piece piece : CutNumberLine(isLongLine)) {
    const float width = piece.count * numberWidth;
    if (offset.x + width > rowWidth) offset = {0, offset.y - lineDistance};
    AddSegment(piece.firstNumber, piece.count, start + offset);
    offset.x += width + gap;
  }
}

// Outside the board, a piece could end up on Done, beyond the window or under the drawer, where the child can't reach
// it.
static bool IsOnBoard(const SceneObject& piece) {
  const SceneObject& board = *piece.Parent();
  return board.LocalRect().Contains(piece.ConvertPointTo(board, piece.LocalRect().Centre()));
}

Ref<SceneObject> QSNLSectioning::MakePiece(int firstNumber, int count) const {
  const Ref<SceneObject> piece = Duplicate(*numberlineTemplates.at(count - NumberLinePieces::minNumbers));
  piece->name = "pieceFrom" + std::to_string(firstNumber);
  int number = firstNumber;
  for (const Ref<Text>& label : piece->GetAllInSubtree<Text>()) {
    label->SetText(std::to_string(number));
    ++number;
  }
  return piece;
}

void QSNLSectioning::AddSegment(int firstNumber, int count, Vec2 position) {
  const Ref<SceneObject> copy = MakePiece(firstNumber, count);
  copy->SetLocalPosition(position);

  const size_t index = segments.size();
  const Ref<DraggablePiece> piece = copy->Add<DraggablePiece>();
  piece->home = position;
  piece->onBeginDrag = {this, [this, copy] { RemoveLinesAt(*copy); }};
  piece->onLanded = {this, [this] { DrawLines(); }};
  piece->onDrop = {this, [this, index] { DropSegment(segments[index]); }};
  segments.push_back({.piece = piece, .index = firstNumber, .place = position});
}

void QSNLSectioning::DropSegment(Segment& segment) {
  const SceneObject& piece = *segment.piece->object;
  segment.place = piece.LocalPosition();
  if (!IsOnBoard(piece)) segment.sorted = false;
  LayOutRows();
}

// Lines up the pieces that are on or near the rows, as far as they fit.
void QSNLSectioning::FillRows() {
  using namespace NumberLinePieces;
  constexpr float reachOfLastRow = 100;
  sortedIndices = IndicesInReadingOrder(ListQuery::Select(segments, &Segment::place), rows, reachOfLastRow);

  size_t row = 0;
  float x = 0;
  const float limit = rowWidth + rowSlack;
  for (int index : sortedIndices) {
    Segment& segment = segments[index];
    const float width = segment.piece->object->Width();
    const bool hasNextRow = row + 1 < rows.size();
    if (x + width > limit && hasNextRow) {
      ++row;
      x = 0;
    }

    segment.sorted = x + width <= limit;
    if (!segment.sorted) continue;
    segment.place = rows[row]->LocalPosition() + Vec2(x, 0);
    segment.piece->FlyTo(segment.place);
    x += width + gap;
  }
}

// A piece that is dragged out of the rows stays where it's dropped, if that's on the board.
void QSNLSectioning::LayOutRows() {
  for (const Ref<SceneObject>& line : std::exchange(lines, {})) Destroy(line);
  FillRows();

  // Pieces go home if they have never been in a row, don't fit into one, or were dropped outside the board.
  for (Segment& segment : segments) {
    if (segment.sorted) continue;
    segment.place = *segment.piece->home;
    segment.piece->FlyHome();
  }
  doneButton->SetInteractable(std::ranges::any_of(segments, &Segment::sorted));
}

// Draws the lines once no piece is moving any more. Each line ends at the left edge of the piece to its right.
void QSNLSectioning::DrawLines() {
  auto isMoving = [](const Segment& segment) { return segment.piece->IsFlying() || segment.piece->IsHeld(); };
  if (!lines.empty() || std::ranges::any_of(segments, isMoving)) return;
  for (size_t i = 1; i < sortedIndices.size(); ++i) {
    const Segment& left = segments[sortedIndices[i - 1]];
    const Segment& right = segments[sortedIndices[i]];
    const bool areNeighbours = left.sorted && right.sorted && left.place.y == right.place.y;
    if (!areNeighbours) continue;
    const Ref<SceneObject> line = Duplicate(*lineTemplate);
    line->SetLocalPosition(right.place);
    line->SetSiblingIndex(lineTemplate->SiblingIndex());  // behind the pieces
    lines.push_back(line);
  }
}

// Removes the lines on both sides of the piece.
void QSNLSectioning::RemoveLinesAt(const SceneObject& piece) {
  constexpr float toleranceX = 3, toleranceY = 30;
  const float span = piece.Width() + NumberLinePieces::gap;
  const Vec2 middleOfSpan = piece.LocalPosition() + Vec2(span / 2, 0);
  // The piece's own lines are half a span from the middle. All others are more than a whole span away, because even the
  // longest span is less than twice as long as the shortest.
  for (const Ref<SceneObject>& line : lines) {
    const Vec2 offset = middleOfSpan - line->LocalPosition();
    const bool touchesPiece = std::abs(offset.x) < span + toleranceX && std::abs(offset.y) < toleranceY;
    if (touchesPiece) Destroy(line);
  }
  std::erase_if(lines, [](const Ref<SceneObject>& line) { return !line; });
}

void QSNLSectioning::CheckAnswer() {
  const bool isComplete = sortedIndices.size() == segments.size();
  auto firstNumberOn = [this](int segment) { return segments[segment].index; };
  const bool isInOrder = std::ranges::is_sorted(sortedIndices, {}, firstNumberOn);
  const bool isCorrect = isComplete && isInOrder;
  MarkAnswer(isCorrect);
  if (!isCorrect && !InAssessment()) answerBox->ShowMistake();
}
