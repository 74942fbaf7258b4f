// A jigsaw: a row that the child fills with pieces from both ends.
#include "concepts/paged/TagLists.h"
#include "concepts/paged/elements/ACUIJigsaw.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"

namespace paged {
namespace {

std::string LabelOfPiece(const std::string& item) { return Chars::Trim(Pattern("\\{.*\\}").Replace(item, "")); }

// Reads an item such as "dog{start, 2}": a piece for the row's start, with a tab of type 2. If the item doesn't say
// otherwise, the piece has the same tab as the row's.
ACUIJigsaw::Look LookOfDecoy(const std::string& item, int connectorTypeOfRow) {
  static const Pattern braces("\\{(.*)\\}");
  ACUIJigsaw::Look look;
  if (const auto options = braces.Find(Culture::Invariant().Lower(item))) {
    for (const std::string& option : SplitList((*options)[1], ",")) {
      look.isStart |= option == "start";
      look.isEnd |= option == "end";
      if (look.connectorType <= 0) look.connectorType = ParseInt(option);
    }
  }
  if (look.connectorType <= 0) look.connectorType = connectorTypeOfRow;
  return look;
}

}  // namespace
}  // namespace paged

static Ref<ACUIJigsaw> AddJigsawPiece(ConceptElement& row, const std::string& item, const ACUIJigsaw::Look& look) {
  const Ref<ACUIJigsaw> piece = Instantiate<ACUIJigsaw>(row.jigsawPieceTemplate, row.object.Get());
  piece->object->name = item;
  piece->parent = &row;
  piece->Refresh(look, paged::LabelOfPiece(item));
  return piece;
}

// The lists may be too short. A piece without a position stays where it is, and one without a rotation is upright.
static void MoveToRecordedStart(ACUIJigsaw& piece, size_t index,
                                const std::vector<CEStructures::PiecePosition>& positions,
                                const std::vector<CEStructures::PieceRotation>& rotations) {
  piece.startPosition = piece.object->LocalPosition();
  if (index < positions.size()) piece.startPosition = {positions[index].x, positions[index].y};
  if (index < rotations.size()) piece.startRotation = rotations[index].Degrees();
  piece.MoveToStart();
}

void ConceptElement::UpdateJigsaws(const CEStructures::ACDJigsaw& record) {
  connectorType = record.pattern;
  const std::vector<std::string> rowItems = paged::SplitList(record.jigsaws);
  float rowWidth = 0;
  for (size_t i = 0; i < rowItems.size(); ++i) {
    const bool isFirst = i == 0;
    const bool isLast = i + 1 == rowItems.size();
    const Ref<ACUIJigsaw> piece = AddJigsawPiece(*this, rowItems[i], {isFirst, isLast, connectorType});
    MoveToRecordedStart(*piece, i, record.jigsawPositions, record.jigsawRotations);
    rowWidth += piece->object->Width();
    jigsaws.push_back(paged::LabelOfPiece(rowItems[i]));
  }

  const std::vector<std::string> decoys = paged::SplitList(record.wrongJigsaws);
  for (size_t i = 0; i < decoys.size(); ++i) {
    const ACUIJigsaw::Look look = paged::LookOfDecoy(decoys[i], connectorType);
    const Ref<ACUIJigsaw> piece = AddJigsawPiece(*this, decoys[i], look);
    MoveToRecordedStart(*piece, i, record.wrongJigsawPositions, record.wrongJigsawRotations);
    piece->correct = false;
  }

  object->SetWidth(rowWidth);
}

void ConceptElement::SetJigsawColour(const std::string& key) {
  const auto* colours = BrandColor::jigsawColours.Find(key);
  if (!colours) return;
  const auto [outline, fill] = *colours;
  object->Find("Outline")->Get<Graphic>()->SetColor(outline);
  for (const Ref<ACUIJigsaw>& piece : object->GetAllInSubtree<ACUIJigsaw>(true)) {
    for (const Ref<Graphic>& part : piece->outlines) part->SetColor(outline);
    for (const Ref<Graphic>& part : piece->images) part->SetColor(fill);
  }
}

void ConceptElement::ResetJigsaw() {
  if (IsJigsawComplete()) return;  // solved tasks stay solved
  sortedItems.assign(jigsaws.size(), {});
  leftJigsawIndex = 0;
  rightJigsawIndex = int(jigsaws.size()) - 1;
  for (const Ref<ACUIJigsaw>& piece : object->GetAllInSubtree<ACUIJigsaw>(true)) piece->MoveToStart();
}

// Tries the piece at the end of the row that it was dropped near. Tries both ends if the piece covers the middle, as a
// long last piece does even in its right place. Also tries both once a third of the row has been built from either end,
// because the free places can then be in either half.
void ConceptElement::OnPieceDropped(ACUIJigsaw& piece) {
  const int pieceCount = int(jigsaws.size());
  const int placedOnLeft = leftJigsawIndex;
  const int placedOnRight = pieceCount - 1 - rightJigsawIndex;
  const int third = pieceCount / 3;
  const bool triesBothEnds = placedOnLeft >= third || placedOnRight >= third;

  const float pieceLeft = piece.object->LocalPosition().x;
  const float pieceRight = pieceLeft + piece.object->Width();
  const float middle = object->Width() / 2;
  const bool triesLeftEnd = triesBothEnds || pieceLeft < middle;
  const bool triesRightEnd = triesBothEnds || pieceRight > middle;
  auto fits = [&](int index) {
    return piece.correct && !IsJigsawComplete() && jigsaws[index] == piece.label->GetText();
  };
  if (triesLeftEnd && fits(leftJigsawIndex)) return PlacePiece(piece, /*atLeftEnd=*/true);
  if (triesRightEnd && fits(rightJigsawIndex)) return PlacePiece(piece, /*atLeftEnd=*/false);
  piece.FlyBack();
  Answer(/*isCorrect=*/false);
}

void ConceptElement::PlacePiece(ACUIJigsaw& piece, bool atLeftEnd) {
  const int count = int(jigsaws.size());
  const int index = atLeftEnd ? leftJigsawIndex : rightJigsawIndex;
  if (atLeftEnd) leftJigsawIndex++;
  else rightJigsawIndex--;
  sortedItems[index] = &piece;
  // Either of two pieces with the same label can go here, so shape this one to fit.
  piece.Refresh({.isStart = index == 0, .isEnd = index + 1 == count, .connectorType = connectorType}, jigsaws[index]);

  auto widthOfPieces = [&](int from, int to) {
    float width = 0;
    for (int i = from; i < to; ++i) width += sortedItems[i]->object->Width();
    return width;
  };
  piece.Place(atLeftEnd ? widthOfPieces(0, index) : object->Width() - widthOfPieces(index, count));
  if (IsJigsawComplete()) FinishJigsaw();
}

void ConceptElement::FinishJigsaw() {
  for (const Ref<ACUIJigsaw>& other : object->GetAllInSubtree<ACUIJigsaw>())
    if (!other->correct) other->FadeOut();
  Answer(/*isCorrect=*/true);
}
