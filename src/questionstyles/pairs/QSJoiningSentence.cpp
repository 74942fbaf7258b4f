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
  const std::vector<int> order = pairs::ShuffledOrder(sentences.size());
  rows.resize(sentences.size());
  doneButton->SetInteractable(false);

  // The endings are in the order of the sentences.
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i].ending = Duplicate(*spaceObject, rightItems.Get());
    LoadContent(*rows[i].ending->Find("Label"), sentences[i].second);
  }
  // The beginnings are shuffled.
  for (size_t i = 0; i < rows.size(); ++i) {
    const int sentence = order[i];
    const Ref<DraggablePiece> tile = AddTile(sentences[sentence].first);
    rows[i].placement.tile = tile;
    rows[sentence].correctTile = tile;
  }
  FitColumns();
}

Ref<DraggablePiece> QSJoiningSentence::AddTile(const std::string& beginning) {
  const Ref<DraggablePiece> tile = Duplicate(*tileObject, leftItems.Get())->Add<DraggablePiece>();
  LoadContent(*tile->object->Find("Label"), beginning);
  tile->onDrop = {this, [this, tile] { PositionTiles(tile); }};
  return tile;
}

// Scales the two columns so that there's a gap between them, and centres them. Then remembers where each item starts.
void QSJoiningSentence::FitColumns() {
  diagonalWidth = tileObject->Find("Diagonal")->Width();
  const float left = FitColumnToText(*leftItems);
  const float right = FitColumnToText(*rightItems);

  const float available = layout->Width();
  const float gap = 0.25f * available;
  const float scale = std::min(1.f, available / (left + right + gap));
  layout->SetScale(scale);
  TranslateLocally(*layout, scale * (left - right) / 2);

  for (SentenceRow& row : rows) {
    row.tileHome = row.placement.tile->object->ConvertPointTo(*layout, {});
    row.endingHome = row.ending->ConvertPointTo(*layout, {});
  }
}

// Gives all items the width that the widest one needs, and stops the layout from moving them later. Returns that width.
float QSJoiningSentence::FitColumnToText(SceneObject& column) {
  const float width = WidthOfWidestItem(column);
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

float QSJoiningSentence::WidthOfWidestItem(const SceneObject& column) const {
  constexpr float margin = 16;
  float width = column.Child(0)->Width();
  for (const Ref<Text>& label : column.GetAllInSubtree<Text>()) {
    width = std::max(width, label->PreferredSize().x + diagonalWidth + margin);
  }
  return std::min(width, maxWidth);
}

// If the tile is dropped on an ending, joins them. The tile that was in that row moves to the dropped tile's old row.
void QSJoiningSentence::PositionTiles(const Ref<DraggablePiece>& dropped) {
  auto holdsTile = [&](const SentenceRow& row) { return row.placement.tile == dropped; };
  auto isUnderTile = [&](const SentenceRow& row) { return Util::Intersects(*dropped->object, *row.ending); };
  const auto source = std::ranges::find_if(rows, holdsTile);
  const auto target = std::ranges::find_if(rows, isUnderTile);

  const bool isOnOwnEnding = target == source;
  const bool isOnOtherEnding = target != rows.end() && !isOnOwnEnding;
  source->placement.isJoined = isOnOwnEnding;
  if (isOnOtherEnding) {
    source->placement = {.tile = target->placement.tile, .isJoined = false};
    target->placement = {.tile = dropped, .isJoined = true};
    MoveTileAndEnding(*target);
  }
  MoveTileAndEnding(*source);

  const bool isAnyJoined = std::ranges::any_of(rows, [](const SentenceRow& row) { return row.placement.isJoined; });
  doneButton->SetInteractable(isAnyJoined);
}

void QSJoiningSentence::MoveTileAndEnding(const SentenceRow& row) {
  const Vec2 middle = (row.tileHome + row.endingHome) / 2;
  const Vec2 halfJoint(diagonalWidth / 2, 0);
  const bool isJoined = row.placement.isJoined;
  const Vec2 tilePosition = isJoined ? middle - halfJoint : row.tileHome;
  const Vec2 endingPosition = isJoined ? middle + halfJoint : row.endingHome;

  row.placement.tile->FlyTo(layout->ConvertPointTo(*leftItems, tilePosition));
  Tweens::StopTweensOf(*row.ending);
  Tweens::MoveLocalTo(*row.ending, layout->ConvertPointTo(*rightItems, endingPosition), 0.2f);
}

void QSJoiningSentence::CheckAnswer() {
  auto isComplete = [](const SentenceRow& row) {
    return row.placement.isJoined && row.placement.tile == row.correctTile;
  };
  const bool isCorrect = std::ranges::all_of(rows, isComplete);
  SubmitAndShakeIfWrong(*this, isCorrect, *layout);
}
