#include "questionstyles/pairs/QSJoiningSentence.h"

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/overlap/Area.h"
#include "engine/text/Text.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Layout.h"
#include "questionstyles/pairs/QuestionPairs.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSJoiningSentence, {"joiningsentence", ProductTheme})

void QSJoiningSentence::LoadQuestion(const Question& question) {
  const std::vector<pairs::Pair> sentences = pairs::Read(question);
  const std::vector<int> shuffled = pairs::ShuffledOrder(sentences.size());
  rows.resize(sentences.size());
  doneButton->SetInteractable(false);
  for (size_t i = 0; i < rows.size(); ++i) {
    Ref<DraggablePiece> tile = Duplicate(*tileObject, leftItems.Get())->Add<DraggablePiece>();
    LoadContent(*tile->object->Find("Label"), sentences[shuffled[i]].first);
    tile->onDrop = {this, [this, tile] { PositionTiles(tile); }};
    rows[i].placement.tile = rows[shuffled[i]].correctTile = tile;
    rows[i].ending = Duplicate(*spaceObject, rightItems.Get());
    LoadContent(*rows[i].ending->Find("Label"), sentences[i].second);
  }

  diagonalWidth = tileObject->Find("Diagonal")->Width();
  const float left = FitColumnToText(*leftItems), right = FitColumnToText(*rightItems), room = layout->Width();
  const float scale = std::min(1.f, room / (left + right + 0.25f * room));
  layout->SetScale(scale);
  TranslateLocally(*layout, scale * (left - right) / 2);
  for (SentenceRow& row : rows) {
    row.tileHome = row.placement.tile->object->ConvertPointTo(*layout, {});
    row.endingHome = row.ending->ConvertPointTo(*layout, {});
  }
}

// Gives all items the width that the widest one needs, and stops the layout from moving them later. Returns that width.
float QSJoiningSentence::FitColumnToText(SceneObject& column) {
  float width = column.Child(0)->Width();
  for (const Ref<Text>& label : column.GetAllInSubtree<Text>())
    width = std::max(width, label->PreferredSize().x + diagonalWidth + 16);
  width = std::min(width, maxWidth);
  for (const Ref<SceneObject>& item : column.Children()) {
    item->SetWidth(width);
    // The area includes the joint. It's only about half as high as the item, so that a beginning never overlaps two
    // endings.
    item->Get<Area>()->areaSize = {width + 2 * diagonalWidth, item->Height() * 0.55f};
  }
  LayoutNow(*object);
  column.Get<LayoutGroup>()->SetEnabled(false);
  Util::SetFontSizeToSmallestInChildren(column);
  return width;
}

void QSJoiningSentence::PositionTiles(const Ref<DraggablePiece>& dropped) {
  const auto source = std::ranges::find_if(rows, [&](const SentenceRow& row) { return row.placement.tile == dropped; });
  const auto target = std::ranges::find_if(
      rows, [&](const SentenceRow& row) { return Util::Intersects(*dropped->object, *row.ending); });
  if (target == rows.end()) {
    source->placement.isJoined = false;
  } else {
    source->placement = {target->placement.tile, false};
    target->placement = {dropped, true};
    if (target != source) MoveTileAndEnding(*target);
  }
  MoveTileAndEnding(*source);
  doneButton->SetInteractable(std::ranges::any_of(rows, [](const SentenceRow& row) { return row.placement.isJoined; }));
}

void QSJoiningSentence::MoveTileAndEnding(const SentenceRow& row) {
  const Vec2 middle = (row.tileHome + row.endingHome) / 2, halfJoint(diagonalWidth / 2, 0);
  const bool isJoined = row.placement.isJoined;
  row.placement.tile->FlyTo(layout->ConvertPointTo(*leftItems, isJoined ? middle - halfJoint : row.tileHome));
  Tweens::StopTweensOf(*row.ending);
  Tweens::MoveLocalTo(*row.ending, layout->ConvertPointTo(*rightItems, isJoined ? middle + halfJoint : row.endingHome),
                      0.2f);
}

void QSJoiningSentence::CheckAnswer() {
  const bool isCorrect = std::ranges::all_of(
      rows, [](const SentenceRow& row) { return row.placement.isJoined && row.placement.tile == row.correctTile; });
  SubmitAndShakeIfWrong(*this, isCorrect, *layout);
}
