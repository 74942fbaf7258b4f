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
  for (int index : pairs::ShuffledOrder(partners.size())) AddTile(partners[index].first);

  LayoutNow(*object);
  tileGroup->Get<LayoutGroup>()->SetEnabled(false);  // otherwise, the layout would undo the child's moves
  Util::SetFontSizeToSmallestInChildren(*tileGroup);
  Util::SetFontSizeToSmallestInChildren(*spaceGroup);
  Deselect();
}

void QSJoining::AddSpace(const std::string& value) {
  const Ref<SceneObject> space = Duplicate(*spaceTemplate, spaceGroup.Get());
  space->name = "space" + std::to_string(spaceGroup->ChildCount());
  LoadContent(*space->Find("Content"), value);
  const int index = space->SiblingIndex();
  ListenToPointer(*space, PointerKind::Click, this, [this, index](const PointerEvent&) { TapSpace(index); });
}

void QSJoining::TapSpace(int space) {
  if (!currentlySelectedTile) return;
  Place(*currentlySelectedTile, space);
  Input::IgnoreSecondTap();  // a double tap would take the tile back
}

void QSJoining::AddTile(const std::string& value) {
  const Ref<SceneObject> copy = Duplicate(*tileTemplate, tileGroup.Get());
  const Ref<JoiningTile> tile = copy->Add<JoiningTile>();
  copy->name = "tile" + std::to_string(tileGroup->ChildCount());
  tile->value = value;
  LoadContent(*copy->Find("Content"), value);

  tile->onTap = {this, [this, tile] { TapTile(tile); }};
  tile->onBeginDrag = {this, [this] { Deselect(); }};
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
  const bool wasSelected = tile == currentlySelectedTile;
  if (wasSelected) Deselect();
  else Select(tile);

  // A tile that was in a space also leaves it. The child can then tap another space.
  if (tile->IsAtHome()) return;
  tile->index = JoiningTile::atHome;
  tile->FlyHome();
}

int QSJoining::SpaceUnder(const JoiningTile& tile) const {
  for (const Ref<SceneObject>& space : spaceGroup->Children())
    if (Util::Intersects(*tile.object, *space)) return space->SiblingIndex();
  return JoiningTile::atHome;
}

void QSJoining::Place(JoiningTile& tile, int space) {
  Deselect();
  const int previousSpace = tile.index;
  tile.index = JoiningTile::atHome;
  if (space == JoiningTile::atHome) {
    tile.FlyHome();
  } else {
    SendHomeFrom(space);
    tile.index = space;
    tile.FlyTo(*spaceGroup->Child(space));
  }
  // Putting a tile back changes nothing, so don't count the same mistake again.
  if (space != previousSpace) CheckAnswer();
}

void QSJoining::SendHomeFrom(int space) {
  for (const Ref<JoiningTile>& tile : topTiles) {
    if (tile->index != space) continue;
    tile->index = JoiningTile::atHome;
    tile->FlyHome();
  }
}

void QSJoining::CheckAnswer() {
  const bool isComplete = std::ranges::none_of(topTiles, [](const Ref<JoiningTile>& tile) { return tile->IsAtHome(); });
  if (!isComplete) return;

  auto isWithPartner = [this](const Ref<JoiningTile>& tile) { return tile->value == partners[tile->index].first; };
  const bool isCorrect = std::ranges::all_of(topTiles, isWithPartner);
  MarkAnswer(isCorrect);
  if (!isCorrect && !InAssessment()) answerBox->ShowMistake();
}
