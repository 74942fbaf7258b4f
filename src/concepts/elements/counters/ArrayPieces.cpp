// Handles taps and drags on an array: on its tiles, across its grid, and on its loose counters.
#include "concepts/elements/Gliding.h"
#include "concepts/elements/counters/CEArrays.h"
#include "concepts/scrolling/Frame.h"
#include "engine/input/SecondTap.h"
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
  if (Ref<UnsortedCounter> next = arrays.CounterOn(-1); next && !arrays.IsFilled(index)) next->image->SetOpacity(0.4f);
}

void StaticTile::OnPointerUp(const PointerEvent& event) {
  if (!Parent().StartsWithUnsortedCounters()) return;
  overlay->SetActive(false);
  if (Ref<UnsortedCounter> next = Parent().CounterOn(-1)) next->image->SetOpacity(1);
}

// Places the counter on a click, not on release, because the finger may have gone on to scroll the page.
void StaticTile::OnPointerClick(const PointerEvent& event) {
  CEArrays& arrays = Parent();
  if (locked) return;
  if (arrays.StartsWithUnsortedCounters()) {
    if (Ref<UnsortedCounter> next = arrays.CounterOn(-1); next && !arrays.IsFilled(index))
      next->SortToTile(index, true);
    return;
  }
  Input::IgnoreSecondTapOn(object);  // a second tap would undo the first
  if (!std::erase(arrays.selectedTileIndices, index)) arrays.selectedTileIndices.push_back(index);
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

// A fast finger can cross several tiles between two events.
void TileCanvas::OnDrag(const PointerEvent& event) {
  if (tapped && tapped == TileAt(event.position)) return;
  if (std::exchange(tapped, {})) Parent().selectedTileIndices.clear();
  const int steps = 1 + Distance(lastDragPosition, event.position) / 16;
  for (int i = 0; i <= steps; i++) ExtendPathTo(TileAt(Lerp(lastDragPosition, event.position, float(i) / steps)));
  lastDragPosition = event.position;
  Parent().UpdateTiles(true);
}

// Extends the path if the tile is next to its last one. If the tile is already on the path, cuts it back to there.
void TileCanvas::ExtendPathTo(const Ref<StaticTile>& tile) {
  if (!tile) return;
  std::vector<int>& path = Parent().selectedTileIndices;
  const int step = path.empty() ? 1 : std::abs(tile->index - path.back());
  if (auto met = std::ranges::find(path, tile->index); met != path.end()) path.erase(met + 1, path.end());
  else if (tile->locked) path.clear();
  else if (step == 1 || step == Parent().NumberOfTilesAlongXAxis()) path.push_back(tile->index);
}

void TileCanvas::OnEndDrag(const PointerEvent& event) {
  if (tapped) tapped->OnPointerClick(event);
  else Parent().UpdateTiles();
}

// --- Loose counters

void UnsortedCounter::LeaveTile() {
  std::erase(Parent().selectedTileIndices, std::exchange(index, -1));
  move.Stop();
}

void UnsortedCounter::SortToTile(int tileIndex, bool instant) {
  LeaveTile();
  index = tileIndex;
  image->SetOpacity(1);
  Vec2 place = initialPosition;
  if (index >= 0) {
    Parent().selectedTileIndices.push_back(index);
    place = Parent().staticTiles[index]->object->ConvertPointTo(*object->Parent(), {});
  }
  if (instant) object->SetLocalPosition(place);
  else move = GlideOnPage(*object, place);
}

void UnsortedCounter::OnPointerClick(const PointerEvent& event) {
  if (index >= 0) return SortToTile(-1, true);
  for (const Ref<StaticTile>& tile : Parent().staticTiles) {
    if (!Parent().IsFilled(tile->index)) return SortToTile(tile->index, true);
  }
}

void UnsortedCounter::OnBeginDrag(const PointerEvent& event) {
  LeaveTile();
  dragOffset = object->Position() - event.pressPosition;
  object->SetAsLastSibling();
}

void UnsortedCounter::OnDrag(const PointerEvent& event) {
  const auto frame = Parent().Parent()->object->Corners();
  const Vec2 place = event.position + dragOffset;
  object->SetPosition({std::clamp(place.x, frame[0].x, frame[2].x), std::clamp(place.y, frame[0].y, frame[2].y)});
}

// A counter that is dropped outside the grid stays there.
void UnsortedCounter::OnEndDrag(const PointerEvent& event) {
  for (const Ref<StaticTile>& tile : Parent().staticTiles) {
    if (!Overlap(*object->Get<Area>(), *tile->object->Get<Area>())) continue;
    if (tile->locked) return SortToTile(-1, true);
    if (Ref<UnsortedCounter> other = Parent().CounterOn(tile->index)) other->SortToTile(-1, true);
    return SortToTile(tile->index, false);
  }
}
