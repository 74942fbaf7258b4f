#include "questionstyles/parts/TileStyle.h"

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/objects/Stage.h"

COMPONENT(DragTile)

// --- A tile

void DragTile::MoveToPosition(int space) {
  index = space;
  SetInteractable(false);
  Tweens::StopOf(*object);  // it may still be on its way to where another one was dropped
  Vec2 home = object->Parent()->ToCanvas().Point(initialPosition) / Stage::WorldUnit();
  DONaturalMove(*object, IsAtHome() ? home : parent->spaces[space]->WorldPosition()).Then(this, [this] {
    SetInteractable(true);
    parent->OnLanded(*this);
  });
}

// A quick finger reaches the tile that this one flies over.
void DragTile::SetInteractable(bool on) {
  interactable = on;
  object->GetOrAdd<Group>()->catchesTouches = on;
}

void DragTile::OnBeginDrag(const PointerEvent& event) {
  if (!interactable) return;
  dragging = true;
  dragOffset = object->WorldPosition() - event.pressedAt / Stage::WorldUnit();  // a quick finger is far away by now
  object->SetAsLastSibling();
}

void DragTile::OnDrag(const PointerEvent& event) {
  if (!interactable || !dragging) return;
  object->SetWorldPosition(event.worldPosition + dragOffset);
  parent->OnDragged(*this);
}

void DragTile::OnEndDrag(const PointerEvent&) {
  if (interactable && dragging) parent->DropTile(*this);
  dragging = false;
}

void DragTile::OnPointerClick(const PointerEvent& event) {
  if (interactable && !event.isDragging) parent->TapTile(*this);
}

// --- The board

Ref<DragTile> TileStyle::AddTile(SceneObject& object, const std::string& value) {
  Ref<DragTile> tile = object.Add<DragTile>();
  tile->parent = this;
  tile->value = value;
  tile->initialPosition = object.LocalPosition();
  tiles.push_back(tile);
  return tile;
}

int TileStyle::SpaceUnder(const DragTile& tile) const {
  int nearest = -1;
  float shortest = reach;
  for (int i = 0; i < std::ssize(spaces); ++i) {
    float distance = Util::GetDistanceBetween(*tile.object, *spaces[i]);
    if (distance >= shortest || !Util::Intersects(*tile.object, *spaces[i])) continue;
    nearest = i;
    shortest = distance;
  }
  return nearest;
}

Ref<DragTile> TileStyle::TileIn(int space) const {
  for (const Ref<DragTile>& tile : tiles)
    if (tile->index == space) return tile;
  return {};
}

int TileStyle::FirstFreeSpace() const {
  for (int i = 0; i < std::ssize(spaces); ++i)
    if (!TileIn(i)) return i;
  return -1;
}

void TileStyle::DropTile(DragTile& tile) {
  int target = SpaceUnder(tile), cameFrom = tile.index;
  tile.index = -1;
  if (Ref<DragTile> other = target < 0 ? Ref<DragTile>() : TileIn(target)) MakeRoom(*other, cameFrom);
  tile.MoveToPosition(target);
  OnMoved();
}

void TileStyle::TapTile(DragTile& tile) {
  tile.MoveToPosition(tile.IsAtHome() ? FirstFreeSpace() : -1);
  OnMoved();
}
