#include "questionstyles/numberline/QSNLSectioning.h"

#include <cmath>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "questionstyles/pieces/ReadingOrder.h"

QUESTION_STYLE(QSNLSectioning, {"nlsectioning"})

namespace NumberLinePieces {
constexpr int minNumbers = 3, maxNumbers = 7, targetSegments = 5;
constexpr float numberWidth = 67, gap = 80, rowSlack = 30;
}  // namespace NumberLinePieces

std::vector<int> QSNLSectioning::CreateRange(int targetRange) {
  using namespace NumberLinePieces;
  const int count = std::min(targetRange / minNumbers, targetSegments);
  std::vector<int> sizes(count, minNumbers);
  for (int left = std::min(targetRange, count * maxNumbers) - count * minNumbers; left > 0; --left) {
    int place = Random::Whole(1, count) % count;
    while (sizes[place] == maxNumbers) place = (place + 1) % count;
    sizes[place]++;
  }
  return sizes;
}

void QSNLSectioning::LoadQuestion(const Question& question) {
  using namespace NumberLinePieces;
  rowWidth = rows[0]->Width();
  doneButton->SetInteractable(false);
  std::vector<int> sizes = CreateRange(11);
  if (ParseInt(question.b) == 20) std::ranges::copy(CreateRange(10), std::back_inserter(sizes));

  std::vector<std::pair<int, int>> cuts;
  for (int first = 0; int count : sizes) cuts.emplace_back(std::exchange(first, first + count), count);
  const Vec2 start(rows[0]->LocalPosition().x, rows[1]->LocalPosition().y - 200);
  Vec2 cursor;
  for (auto [first, count] : Shuffle(cuts)) {
    if (cursor.x + count * numberWidth > rowWidth) cursor = {0, cursor.y - 100};
    AddSegment(first, count, start + cursor);
    cursor.x += count * numberWidth + gap;
  }
}

// Outside the board, a piece could end up on Done, beyond the window or under the drawer, where the child can't reach
// it.
static bool IsOnBoard(const SceneObject& piece) {
  const SceneObject& board = *piece.Parent();
  return board.LocalRect().Contains(piece.ConvertPointTo(board, piece.LocalRect().Centre()));
}

void QSNLSectioning::AddSegment(int firstNumber, int count, Vec2 place) {
  Ref<SceneObject> copy = Duplicate(*numberlineTemplates.at(count - NumberLinePieces::minNumbers));
  copy->name = "pieceFrom" + std::to_string(firstNumber);
  copy->SetLocalPosition(place);
  for (int number = firstNumber; const Ref<Text>& text : copy->GetAllInSubtree<Text>())
    text->SetText(std::to_string(number++));

  Ref<DraggablePiece> piece = copy->Add<DraggablePiece>();
  piece->home = place;
  piece->onBeginDrag = {this, [this, copy] { RemoveLinesAt(*copy); }};
  piece->onLanded = {this, [this] { DrawLines(); }};
  piece->onDrop = {this, [this, copy, i = segments.size()] {
                     segments[i].place = copy->LocalPosition();
                     if (!IsOnBoard(*copy)) segments[i].sorted = false;
                     LayOutRows();
                   }};
  segments.push_back({.piece = piece, .index = firstNumber, .place = place});
}

// A piece that is dragged out of the rows stays where it's dropped, if that's on the board.
void QSNLSectioning::LayOutRows() {
  using namespace NumberLinePieces;
  for (const Ref<SceneObject>& line : std::exchange(lines, {})) Destroy(line);
  sortedIndices = IndicesInReadingOrder(ListQuery::Select(segments, &Segment::place), rows, 100);

  size_t row = 0;
  float x = 0;
  for (int i : sortedIndices) {
    Segment& segment = segments[i];
    const float width = segment.piece->object->Width();
    if (x + width > rowWidth + rowSlack && row + 1 < rows.size()) row++, x = 0;
    segment.sorted = x + width <= rowWidth + rowSlack;
    if (!segment.sorted) continue;
    segment.place = rows[row]->LocalPosition() + Vec2(x, 0);
    segment.piece->FlyTo(segment.place);
    x += width + gap;
  }
  for (Segment& segment : segments) {
    if (segment.sorted) continue;
    segment.place = *segment.piece->home;
    segment.piece->FlyHome();
  }
  doneButton->SetInteractable(ListQuery::Any(segments, &Segment::sorted));
}

// Draws the lines once no piece is moving any more. Each line ends at the left edge of the piece to its right.
void QSNLSectioning::DrawLines() {
  auto moves = [](const Segment& segment) { return segment.piece->IsFlying() || segment.piece->IsHeld(); };
  if (!lines.empty() || ListQuery::Any(segments, moves)) return;
  for (size_t i = 1; i < sortedIndices.size(); ++i) {
    const Segment &left = segments[sortedIndices[i - 1]], &right = segments[sortedIndices[i]];
    if (!left.sorted || !right.sorted || left.place.y != right.place.y) continue;
    lines.push_back(Duplicate(*lineTemplate));
    lines.back()->SetLocalPosition(right.place);
    lines.back()->SetSiblingIndex(lineTemplate->SiblingIndex());  // behind the pieces
  }
}

void QSNLSectioning::RemoveLinesAt(const SceneObject& piece) {
  const float span = piece.Width() + NumberLinePieces::gap;
  for (const Ref<SceneObject>& line : lines) {
    const Vec2 way = piece.LocalPosition() + Vec2(span / 2, 0) - line->LocalPosition();
    if (std::abs(way.x) < span + 3 && std::abs(way.y) < 30) Destroy(line);
  }
  std::erase_if(lines, [](const Ref<SceneObject>& line) { return !line; });
}

void QSNLSectioning::CheckAnswer() {
  bool isCorrect = sortedIndices.size() == segments.size() &&
                   std::ranges::is_sorted(sortedIndices, {}, [this](int i) { return segments[i].index; });
  submitStatus = isCorrect ? 1 : -1;
  if (!isCorrect && !InAssessment()) answerBox->ShowMistake();
}
