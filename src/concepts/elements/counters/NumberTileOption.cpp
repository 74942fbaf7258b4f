#include "concepts/elements/counters/CENumberTile.h"
#include "engine/drawing/graphics/Group.h"

COMPONENT(NumberTileOption)

CENumberTile& NumberTileOption::Parent() const { return *object->GetInParents<CENumberTile>(); }

// A separate component handles drags: see DisableInput.
void NumberTileOption::Awake() {
  ListenToPointer(*object, PointerKind::BeginDrag, this, [this](const PointerEvent&) { OnBeginDrag(); });
  ListenToPointer(*object, PointerKind::Drag, this, [this](const PointerEvent& event) {
    if (IsDragging) DragTo(event.position);
  });
  ListenToPointer(*object, PointerKind::EndDrag, this, [this](const PointerEvent& event) {
    if (IsDragging) DropAt(event.position);
  });
}

void NumberTileOption::DisableInput() {
  SetEnabled(false);
  object->Get<PointerEvents>()->SetEnabled(false);
}

// Keeps the selected tile under the pointer. If the child presses anything else, sends the tile back, because it would
// be in the way.
void NumberTileOption::Update() {
  if (!Input::IsFingerDown()) isPressed = false;
  if (!IsSelected) return;
  if (Input::IsFingerDown() && !isPressed) FlyBack(Ease::OutQuint);
  else DragTo(Input::PointerPosition());
}

void NumberTileOption::OnPointerDown(const PointerEvent& event) {
  isPressed = true;
  Parent().OnPointerDown(event);
}

void NumberTileOption::OnPointerClick(const PointerEvent& event) {
  if (flight.IsRunning()) return;
  if (IsSelected) return DropAt(event.position);
  IsSelected = true;
  LeaveCells();
  Input::IgnoreSecondTap();  // a second tap would send the tile back
}

void NumberTileOption::OnBeginDrag() {
  if (flight.IsRunning()) return;
  IsSelected = false;
  IsDragging = true;
  LeaveCells();
}

void NumberTileOption::LeaveCells() {
  cells.clear();
  RefreshDisplay();
}

void NumberTileOption::DragTo(Vec2 canvasPosition) {
  if (Distance(object->Position(), canvasPosition) > 0.01f) object->SetPosition(canvasPosition);
  Parent().Preview(Parent().FreeCellsUnder(*this));
}

void NumberTileOption::DropAt(Vec2 canvasPosition) {
  object->SetPosition(canvasPosition);
  const std::vector<int> freeCells = Parent().FreeCellsUnder(*this);
  if (freeCells.empty()) return FlyBack(Ease::OutQuint);

  IsSelected = false;
  IsDragging = false;
  Parent().PlaceTileOption(*this, freeCells);
  RefreshDisplay();
  Input::IgnoreSecondTap();  // a second tap would pick the tile up again
}

void NumberTileOption::FlyBack(Ease ease) {
  IsSelected = false;
  IsDragging = false;
  cells.clear();
  flight.Stop();
  const bool isInItsSlot = object->LocalPosition() == Vec2();
  if (!isInItsSlot) flight = Tweens::MoveLocalTo(*object, {}, 1).With(ease);
  RefreshDisplay();
}

void NumberTileOption::RefreshDisplay() {
  const bool isHeld = IsSelected || IsDragging;
  object->Get<Graphic>()->drawOnTop = isHeld;
  object->Get<Group>()->SetOpacity(isHeld ? 0.4f : 1);
  if (!isHeld) Parent().Preview({});
}
