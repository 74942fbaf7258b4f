#include "questionstyles/pairs/QSJoining.h"

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Layout.h"

COMPONENT(JoiningTile)
QUESTION_STYLE(QSJoining, {"joining"})

void QSJoining::LoadQuestion(const Question& question) {
  partners = pairs::Read(question);
  for (const pairs::Pair& pair : partners) AddSpace(pair.second);
  for (int pair : pairs::ShuffledOrder(partners.size())) AddTile(partners[pair].first);
  LayoutNow(*object);
  tileGroup->Get<LayoutGroup>()->SetEnabled(false);  // otherwise, the layout would undo the child's moves
  Util::SetFontSizeToSmallestInChildren(*tileGroup);
  Util::SetFontSizeToSmallestInChildren(*spaceGroup);
  Select({});
}

void QSJoining::AddSpace(const std::string& value) {
  Ref<SceneObject> space = Duplicate(*spaceTemplate, spaceGroup.Get());
  space->name = "space" + std::to_string(spaceGroup->ChildCount());
  LoadContent(*space->Find("Content"), value);
  ListenToPointer(*space, PointerKind::Click, this, [this, index = space->SiblingIndex()](const PointerEvent&) {
    if (!currentlySelectedTile) return;
    Place(*currentlySelectedTile, index);
    Input::IgnoreSecondTap();  // a double tap would take the tile back
  });
}

void QSJoining::AddTile(const std::string& value) {
  Ref<JoiningTile> tile = Duplicate(*tileTemplate, tileGroup.Get())->Add<JoiningTile>();
  tile->object->name = "tile" + std::to_string(tileGroup->ChildCount());
  tile->value = value;
  LoadContent(*tile->object->Find("Content"), value);
  tile->onTap = {this, [this, tile] { TapTile(tile); }};
  tile->onBeginDrag = {this, [this] { Select({}); }};
  tile->onDrop = {this, [this, tile] { Place(*tile, SpaceUnder(*tile)); }};
  topTiles.push_back(tile);
}

// While a tile is selected, the spaces glow to show what to tap next.
void QSJoining::Select(const Ref<JoiningTile>& chosen) {
  currentlySelectedTile = chosen;
  for (const Ref<JoiningTile>& tile : topTiles) {
    tile->object->SetScale(tile == chosen ? 1.3f : 1);
    tile->object->Get<Shadow>()->SetEnabled(tile == chosen);
  }
  for (const Ref<SceneObject>& space : spaceGroup->Children()) space->Get<Shadow>()->SetEnabled(bool(chosen));
}

void QSJoining::TapTile(const Ref<JoiningTile>& tile) {
  Input::IgnoreSecondTap();  // a double tap would undo this, or put the tile back into the space behind it
  Select(tile == currentlySelectedTile ? Ref<JoiningTile>() : tile);
  if (std::exchange(tile->index, -1) >= 0) tile->FlyHome();
}

int QSJoining::SpaceUnder(const JoiningTile& tile) const {
  for (const Ref<SceneObject>& space : spaceGroup->Children())
    if (Util::Intersects(*tile.object, *space)) return space->SiblingIndex();
  return -1;
}

void QSJoining::Place(JoiningTile& tile, int space) {
  Select({});
  const int cameFrom = std::exchange(tile.index, -1);
  for (const Ref<JoiningTile>& other : topTiles) {
    if (space < 0 || other->index != space) continue;
    other->index = -1;
    other->FlyHome();
  }
  tile.index = space;
  if (space < 0) tile.FlyHome();
  else tile.FlyTo(*spaceGroup->Child(space));
  // Putting a tile back changes nothing, so don't count the same mistake again.
  if (space != cameFrom) CheckAnswer();
}

void QSJoining::CheckAnswer() {
  if (std::ranges::any_of(topTiles, [](const Ref<JoiningTile>& tile) { return tile->index < 0; })) return;
  const bool isCorrect = std::ranges::all_of(
      topTiles, [this](const Ref<JoiningTile>& tile) { return tile->value == partners[tile->index].first; });
  submitStatus = isCorrect ? 1 : -1;
  if (!isCorrect && !InAssessment()) answerBox->ShowMistake();
}
