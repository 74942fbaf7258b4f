// A jigsaw: a row that the child fills with pieces from both ends.
#include "concepts/paged/TagLists.h"
#include "concepts/paged/elements/ACUIJigsaw.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"

namespace paged {
namespace {

struct PieceLook {
  bool isStart = false, isEnd = false;
  int connectorType = 0;
};

std::string LabelOfPiece(const std::string& item) { return Chars::Trim(Pattern("\\{.*\\}").Replace(item, "")); }

// Reads an item such as "dog{start, 2}".
PieceLook LookOfDecoy(const std::string& item, int pattern) {
  static const Pattern braces("\\{(.*)\\}");
  PieceLook look;
  if (const auto options = braces.Find(Culture::Invariant().Lower(item))) {
    for (const std::string& option : SplitList((*options)[1], ",")) {
      look.isStart |= option == "start";
      look.isEnd |= option == "end";
      if (look.connectorType <= 0) look.connectorType = ParseInt(option);
    }
  }
  if (look.connectorType <= 0) look.connectorType = pattern;
  return look;
}

}  // namespace
}  // namespace paged

void ConceptElement::UpdateJigsaws(const CEStructures::ACDJigsaw& record) {
  auto add = [&](const std::string& item, paged::PieceLook look, size_t i, const auto& positions,
                 const auto& rotations) {
    const auto piece = Instantiate<ACUIJigsaw>(jigsawPieceTemplate, object.Get());
    piece->object->name = item;
    piece->parent = this;
    piece->Refresh(look.isStart, look.isEnd, look.connectorType, paged::LabelOfPiece(item));
    piece->startPosition = i < positions.size() ? Vec2(positions[i].x, positions[i].y) : piece->object->LocalPosition();
    if (i < rotations.size()) piece->startRotation = rotations[i].Degrees();
    piece->MoveToStart();
    return piece;
  };
  const std::vector<std::string> right = paged::SplitList(record.jigsaws),
                                 decoys = paged::SplitList(record.wrongJigsaws);
  float rowWidth = 0;
  for (size_t i = 0; i < right.size(); ++i) {
    const paged::PieceLook look{i == 0, i + 1 == right.size(), record.pattern};
    rowWidth += add(right[i], look, i, record.jigsawPositions, record.jigsawRotations)->object->Width();
    jigsaws.push_back(paged::LabelOfPiece(right[i]));
  }
  for (size_t i = 0; i < decoys.size(); ++i) {
    const paged::PieceLook look = paged::LookOfDecoy(decoys[i], record.pattern);
    add(decoys[i], look, i, record.wrongJigsawPositions, record.wrongJigsawRotations)->correct = false;
  }
  object->SetWidth(rowWidth);
  pattern = record.pattern;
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
  if (IsJigsawComplete()) return;
  sortedItems.assign(jigsaws.size(), {});
  leftJigsawIndex = 0;
  rightJigsawIndex = int(jigsaws.size()) - 1;
  for (const Ref<ACUIJigsaw>& piece : object->GetAllInSubtree<ACUIJigsaw>(true)) piece->MoveToStart();
}

// Tries the piece at the end of the row that it was dropped near. Tries both ends if the piece covers the middle, as a
// long last piece does even in its right place. Also tries both once a third of the row has been built from either end,
// because the free places can then be in either half.
void ConceptElement::OnPieceDropped(ACUIJigsaw& piece) {
  const int third = int(jigsaws.size()) / 3;
  const bool triesBoth =
      leftJigsawIndex >= third || rightJigsawIndex <= third || int(jigsaws.size()) - 1 - rightJigsawIndex >= third;
  const float left = piece.object->LocalPosition().x, middle = object->Width() / 2;
  auto fits = [&](int place) {
    return piece.correct && !IsJigsawComplete() && jigsaws[place] == piece.label->GetText();
  };

  if ((triesBoth || left < middle) && fits(leftJigsawIndex)) return PlacePiece(piece, true);
  if ((triesBoth || left + piece.object->Width() > middle) && fits(rightJigsawIndex)) return PlacePiece(piece, false);
  piece.FlyBack();
  Answer(false);
}

void ConceptElement::PlacePiece(ACUIJigsaw& piece, bool atLeftEnd) {
  auto widthOf = [&](int from, int to) {
    float width = 0;
    for (int place = from; place < to; ++place) width += sortedItems[place]->object->Width();
    return width;
  };
  const int place = atLeftEnd ? leftJigsawIndex++ : rightJigsawIndex--;
  sortedItems[place] = &piece;
  // Either of two pieces with the same label can go here, so shape this one to fit.
  piece.Refresh(place == 0, place + 1 == int(jigsaws.size()), pattern, jigsaws[place]);
  piece.Place(atLeftEnd ? widthOf(0, place) : object->Width() - widthOf(place, int(jigsaws.size())));
  if (!IsJigsawComplete()) return;
  for (const Ref<ACUIJigsaw>& other : object->GetAllInSubtree<ACUIJigsaw>())
    if (!other->correct) other->FadeOut();
  Answer(true);
}
