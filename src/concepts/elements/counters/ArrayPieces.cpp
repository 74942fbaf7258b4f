// Handles taps and drags on an array: on its tiles, across its grid, and on its loose counters.
#include "concepts/elements/Gliding.h"
#include "concepts/elements/Swipe.h"
#include "concepts/elements/counters/CEArrays.h"
#include "concepts/scrolling/Frame.h"
#include "engine/input/IgnoredInput.h"
#include "engine/overlap/Area.h"

COMPONENT(StaticTile)
COMPONENT(TileCanvas)
COMPONENT(UnsortedCounter)

CEArrays& StaticTile::Parent() const { return *object->GetInParents<CEArrays>(); }
CEArrays& TileCanvas::Parent() const { return *object->GetInParents<CEArrays>(); }
CEArrays& UnsortedCounter::Parent() const { return *object->GetInParents<CEArrays>(); }

// --- Tiles

void StaticTile::OnPointerDown(const PointerEvent& event) {
  CEArrays& arrays = Parent();
  arrays.OnPointerDown(event);
  if (!arrays.StartsWithUnsortedCounters() || locked) return;
  overlay->SetActive(true);
  // Dims the loose counter that a tap would place here.
  const Ref<UnsortedCounter> next = arrays.NextLooseCounter();
  if (next && !arrays.IsFilled(index)) next->image->SetOpacity(0.4f);
}

void StaticTile::OnPointerUp(const PointerEvent& event) {
  if (!Parent().StartsWithUnsortedCounters()) return;
  overlay->SetActive(false);
  const Ref<UnsortedCounter> next = Parent().NextLooseCounter();
  if (next) next->image->SetOpacity(1);
}

// Places the counter on a click, not on release, because the finger may have gone on to scroll the page.
void StaticTile::OnPointerClick(const PointerEvent& event) {
  if (locked) return;
  if (Parent().StartsWithUnsortedCounters()) PlaceNextCounter();
  else Toggle();
}

void StaticTile::PlaceNextCounter() {
  const Ref<UnsortedCounter> next = Parent().NextLooseCounter();
  if (next && !Parent().IsFilled(index)) next->SortToTile(index, /*instant=*/true);
}

void StaticTile::Toggle() {
  CEArrays& arrays = Parent();
  Input::IgnoreSecondTapOn(object);  // a second tap would undo the first
  const bool wasSelected = std::erase(arrays.selectedTileIndices, index) > 0;
  if (!wasSelected) arrays.selectedTileIndices.push_back(index);
  arrays.UpdateTiles();
}

// --- Swipes

Ref<StaticTile> TileCanvas::TileAt(Vec2 canvasPosition) const {
  for (const Ref<StaticTile>& tile : Parent().staticTiles) {
    if (tile->object->LocalRect().Contains(tile->object->CanvasToLocal(canvasPosition))) return tile;
  }
  return {};
}

void TileCanvas::OnBeginDrag(const PointerEvent& event) {
  lastDragPosition = event.pressPosition;
  tapped = TileAt(lastDragPosition);
}

void TileCanvas::OnDrag(const PointerEvent& event) {
  const bool isStillTap = tapped && tapped == TileAt(event.position);
  if (isStillTap) return;
  if (tapped) Parent().selectedTileIndices.clear();  // a swipe starts a new path
  tapped = {};

  ExtendPathTo(TileAt(lastDragPosition));  // a new path starts here
  for (Vec2 position : PointsOnSwipe(lastDragPosition, event.position)) ExtendPathTo(TileAt(position));
  lastDragPosition = event.position;
  Parent().UpdateTiles(/*withOverlays=*/true);
}

// Tiles are numbered row by row, so neighbours in a column differ by the length of a row. The last tile of a row also
// counts as a neighbour of the next row's first.
static bool AreNeighbours(int tile, int other, int rowLength) {
  const int difference = std::abs(tile - other);
  return difference == 1 || difference == rowLength;
}

// Extends the path if the tile is next to its last one. If the tile is already on the path, cuts it back to there. A
// locked tile interrupts the path, so a new one starts after it.
void TileCanvas::ExtendPathTo(const Ref<StaticTile>& tile) {
  if (!tile) return;
  std::vector<int>& path = Parent().selectedTileIndices;
  const auto earlierVisit = std::ranges::find(path, tile->index);
  if (earlierVisit != path.end()) {
    path.erase(earlierVisit + 1, path.end());
  } else if (tile->locked) {
    path.clear();
  } else if (path.empty() || AreNeighbours(tile->index, path.back(), Parent().NumberOfTilesAlongXAxis())) {
    path.push_back(tile->index);
  }
}

void TileCanvas::OnEndDrag(const PointerEvent& event) {
  if (tapped) tapped->OnPointerClick(event);
  else Parent().UpdateTiles();
}

// --- Loose counters

void UnsortedCounter::LeaveTile() {
  std::erase(Parent().selectedTileIndices, index);
  index = noTile;
  move.Stop();
}

void UnsortedCounter::ReturnToPile() {
  LeaveTile();
  image->SetOpacity(1);
  object->SetLocalPosition(initialPosition);
}

void UnsortedCounter::SortToTile(int tileIndex, bool instant) {
  LeaveTile();
  index = tileIndex;
  Parent().selectedTileIndices.push_back(index);
  image->SetOpacity(1);

  const Vec2 position = Parent().staticTiles[index]->object->ConvertPointTo(*object->Parent(), {});
  if (instant) object->SetLocalPosition(position);
  else move = GlideOnPage(*object, position);
}

void UnsortedCounter::OnPointerClick(const PointerEvent& event) {
  if (index != noTile) return ReturnToPile();
  for (const Ref<StaticTile>& tile : Parent().staticTiles) {
    if (!Parent().IsFilled(tile->index)) return SortToTile(tile->index, /*instant=*/true);
  }
}

void UnsortedCounter::OnBeginDrag(const PointerEvent& event) {
  LeaveTile();
  dragOffset = object->Position() - event.pressPosition;
  object->SetAsLastSibling();
}

void UnsortedCounter::OnDrag(const PointerEvent& event) {
  const auto [bottomLeft, topLeft, topRight, bottomRight] = Parent().Parent()->object->Corners();
  const Vec2 position = event.position + dragOffset;
  object->SetPosition(
      {std::clamp(position.x, bottomLeft.x, topRight.x), std::clamp(position.y, bottomLeft.y, topRight.y)});
}

// The counter's area is so small that only the tile under its middle counts. If there is none, the counter stays where
// it was dropped.
void UnsortedCounter::OnEndDrag(const PointerEvent& event) {
  for (const Ref<StaticTile>& tile : Parent().staticTiles) {
    const bool isOnTile = Overlap(*object->Get<Area>(), *tile->object->Get<Area>());
    if (!isOnTile) continue;
    if (tile->locked) return ReturnToPile();
    const Ref<UnsortedCounter> other = Parent().CounterOn(tile->index);
    if (other) other->ReturnToPile();
    return SortToTile(tile->index, /*instant=*/false);
  }
}
