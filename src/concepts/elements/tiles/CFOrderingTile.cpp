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

// Deselects all other tiles. The selected one is tilted and lifted a little.
void CFOrderingTile::SetSelected(bool on) {
  constexpr float liftedY = 12;
  movingFromSocket = CurrentSocket();  // another tile may have to go there: see SendAway
  for (const Ref<CFOrderingTile>& tile : Ordering().tiles) {
    const bool isChosen = on && tile == this;
    if (tile->selected == isChosen) continue;
    tile->selected = isChosen;
    tile->UpdateLook();
    tile->RotateTo(isChosen ? selectedRotation : 0);
    tile->lift.Stop();
    if (tile->CurrentSocket()) tile->lift = DONaturalLocalMove(*tile->object, {0, isChosen ? liftedY : 0});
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

void CFOrderingTile::MoveToTargetSocket(OrderingSocket& socket) {
  LeaveSocket();
  RotateTo(0);
  Ordering().UpdateSockets(&socket);
  auto arrive = [this, socket = Ref(&socket)] {
    SnapToSocket(*socket);
    SetSelected(false);
    Ordering().UpdateSockets(nullptr);
  };
  flight = GlideOnPage(*object, *socket.object).Then(this, arrive);

  const Ref<CFOrderingTile> other = socket.CurrentTile();
  if (other) SendAway(*other);
}

// Makes room in the socket that this tile is moving to. The other tile goes to the target socket that this one came
// from, or if this one came from its start, back to its own start. Both are free, so no third tile has to move.
void CFOrderingTile::SendAway(CFOrderingTile& other) {
  const bool isFromTarget = movingFromSocket && movingFromSocket->isTarget;
  other.MoveToTargetSocket(isFromTarget ? *movingFromSocket : *other.startSocket);
}

Ref<OrderingSocket> CFOrderingTile::GetClosestAvailableSocket() const {
  std::vector<Ref<OrderingSocket>> candidates = Ordering().targetSockets;
  std::erase_if(candidates, [](const Ref<OrderingSocket>& socket) { return socket->Occupied(); });
  for (const Ref<OrderingSocket>& socket : Ordering().startSockets) {
    if (socket->object->ActiveSelf()) candidates.push_back(socket);
  }

  auto distanceTo = [this](const Ref<OrderingSocket>& socket) {
    return Distance(object->Position(), socket->object->Position());
  };
  const Ref<OrderingSocket> closest = std::ranges::min(candidates, {}, distanceTo);
  return closest->isTarget ? closest : startSocket;  // a tile can only go back to its own start
}

void CFOrderingTile::Grade() {
  if (!InPosition()) return;
  const bool isCorrect = InCorrectPosition();
  SetMarksVisible(/*tick=*/isCorrect, /*cross=*/!isCorrect);
  if (!isCorrect) return;
  border->SetColor(BrandColor::OrderingTileCorrect);
  DisableDragging();
}

// --- Taps and drags

void CFOrderingTile::OnTap() {
  if (!Ordering().Interactable() || IsFixed() || isDragging) return;
  PrioritiseLayout();
  const Ref<CFOrderingTile> selectedTile = Ordering().SelectedTile();
  // A tile that's already in the target row makes way for the selected one, or goes back to its start.
  if (!InPosition()) SetSelected(!selected);
  else if (selectedTile) selectedTile->MoveToTargetSocket(*CurrentSocket());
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
  if (!isDragging) return;
  isDragging = false;
  MoveToTargetSocket(*GetClosestAvailableSocket());
}

void CFOrderingTile::OnPointerEnter(const PointerEvent& event) {
  isHovering = !IsFixed() && Ordering().Interactable();
  UpdateLook();
}

void CFOrderingTile::OnPointerExit(const PointerEvent& event) {
  isHovering = false;
  UpdateLook();
}
