#include "concepts/elements/Gliding.h"
#include "concepts/elements/tiles/CLOrdering.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"

COMPONENT(CFOrderingTile)

CLOrdering& CFOrderingTile::Ordering() const { return *object->GetInParents<CLOrdering>(); }

void CFOrderingTile::LockIn(OrderingSocket& socket) {
  SnapToSocket(socket);
  startSocket->object->SetActive(false);
  lockIcon->SetActive(true);
  DisableDragging();
}

void CFOrderingTile::SnapToSocket(OrderingSocket& socket) {
  object->SetParent(socket.object.Get());
  object->SetLocalPosition({});
}

// Keeps the tile in front of both rows while it moves.
void CFOrderingTile::LeaveSocket() {
  lift.Stop();
  object->SetParent(Ordering().object.Get());
  object->SetAsLastSibling();
  incorrectIcon->SetActive(false);
}

void CFOrderingTile::SetSelected(bool on) {
  constexpr float lifted = 12;
  movingFromSocket = CurrentSocket();
  for (const Ref<CFOrderingTile>& tile : Ordering().tiles) {
    const bool isChosen = on && tile == this;
    if (std::exchange(tile->selected, isChosen) == isChosen) continue;
    tile->UpdateLook();
    tile->RotateTo(isChosen ? selectedRotation : 0);
    tile->lift.Stop();
    if (tile->CurrentSocket()) tile->lift = DONaturalLocalMove(*tile->object, {0, isChosen ? lifted : 0});
  }
}

void CFOrderingTile::RotateTo(float degrees) {
  turn.Stop();
  turn = Tweens::RotateTo(*object, degrees, rotationDuration);
}

void CFOrderingTile::UpdateLook() {
  SetDepressed(selected);
  fill->SetColor(selected || isHovering ? BrandColor::SortingFillBlue : BrandColor::SortingFillWhite);
}

// If the socket already has a tile, that tile makes way. It goes to the target socket that this tile came from, or if
// this tile came from its start, back to its own start.
void CFOrderingTile::MoveToTargetSocket(OrderingSocket& socket) {
  LeaveSocket();
  RotateTo(0);
  Ordering().UpdateSockets(&socket);
  flight = GlideOnPage(*object, *socket.object).Then(this, [this, socket = Ref(&socket)] {
    SnapToSocket(*socket);
    SetSelected(false);
    Ordering().UpdateSockets(nullptr);
  });
  Ref<CFOrderingTile> other = socket.CurrentTile();
  const bool fromTarget = movingFromSocket && movingFromSocket->isTarget;
  if (other) other->MoveToTargetSocket(fromTarget ? *movingFromSocket : *other->startSocket);
}

Ref<OrderingSocket> CFOrderingTile::GetClosestAvailableSocket() const {
  std::vector<Ref<OrderingSocket>> candidates = Ordering().targetSockets;
  std::erase_if(candidates, [](const Ref<OrderingSocket>& socket) { return socket->Occupied(); });
  for (const Ref<OrderingSocket>& socket : Ordering().startSockets) {
    if (socket->object->ActiveSelf()) candidates.push_back(socket);
  }
  Ref<OrderingSocket> closest = std::ranges::min(candidates, {}, [this](const Ref<OrderingSocket>& socket) {
    return Distance(object->Position(), socket->object->Position());
  });
  return closest->isTarget ? closest : startSocket;
}

void CFOrderingTile::Grade() {
  if (!InPosition()) return;
  SetMarksVisible(InCorrectPosition(), !InCorrectPosition());
  if (!MarkedCorrect()) return;
  border->SetColor(BrandColor::OrderingTileCorrect);
  DisableDragging();
}

// --- Taps and drags

void CFOrderingTile::OnTap() {
  if (!Ordering().Interactable() || IsFixed() || isDragging) return;
  PrioritiseLayout();
  Ref<CFOrderingTile> previous = Ordering().SelectedTile();
  if (!InPosition()) SetSelected(!selected);
  else if (previous) previous->MoveToTargetSocket(*CurrentSocket());
  else MoveToTargetSocket(*startSocket);
}

void CFOrderingTile::OnBeginDrag(const PointerEvent& event) {
  if (!Ordering().Interactable()) return;
  isDragging = true;
  dragOffset = object->Position() - event.pressPosition;
  SetSelected(true);
  LeaveSocket();
}

void CFOrderingTile::OnDrag(const PointerEvent& event) {
  if (!isDragging) return;
  object->SetPosition(event.position + dragOffset);
  Ordering().UpdateSockets(GetClosestAvailableSocket());
}

void CFOrderingTile::OnEndDrag(const PointerEvent& event) {
  if (std::exchange(isDragging, false)) MoveToTargetSocket(*GetClosestAvailableSocket());
}

void CFOrderingTile::OnPointerEnter(const PointerEvent& event) {
  isHovering = !IsFixed() && Ordering().Interactable();
  UpdateLook();
}

void CFOrderingTile::OnPointerExit(const PointerEvent& event) {
  isHovering = false;
  UpdateLook();
}
