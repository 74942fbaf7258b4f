#include "concepts/elements/tiles/TaskTile.h"

#include "concepts/scrolling/ScrollingConceptManager.h"

COMPONENT(TaskTile)

// A separate component handles drags, so that a fixed tile can still be tapped.
void TaskTile::Awake() {
  ListenToPointer(*object, PointerKind::BeginDrag, this, [this](const PointerEvent& event) { OnBeginDrag(event); });
  ListenToPointer(*object, PointerKind::Drag, this, [this](const PointerEvent& event) { OnDrag(event); });
  ListenToPointer(*object, PointerKind::EndDrag, this, [this](const PointerEvent& event) { OnEndDrag(event); });
}

void TaskTile::DisableDragging() { object->Get<PointerEvents>()->SetEnabled(false); }

void TaskTile::SetUp() {
  DisableElementInput();
  marks->SetAsLastSibling();
}

void TaskTile::Resize(Vec2 size) {
  object->SetSize(size);
  for (const Ref<Element>& element : content) {  // how far they can be from the middle depends on the tile's size
    element->SetX(element->record.x);
    element->SetY(element->record.y);
  }
}

// This only changes how the tile is drawn. Its size stays the same, so its neighbours don't move.
void TaskTile::SetDepressed(bool on) {
  depressed = on;
  Edges rim = fill->object->OffsetsFromAnchors();
  rim.bottom = on ? fillOffsetDepressed : fillOffsetUndepressed;
  fill->object->SetOffsetsFromAnchors(rim);
  border->object->SetOffsetsFromAnchors({.top = fillOffsetUndepressed - rim.bottom});
}

void TaskTile::SetColors(Color fillColor, Color borderColor) {
  fill->SetColor(fillColor);
  border->SetColor(borderColor);
}

void TaskTile::SetMarksVisible(bool tick, bool cross) {
  correctIcon->SetActive(tick);
  incorrectIcon->SetActive(cross);
}

void TaskTile::OnPointerDown(const PointerEvent& event) { PrioritiseLayout(); }

// A second tap would undo the first, or hit the tile that has moved up.
void TaskTile::OnPointerClick(const PointerEvent& event) {
  Input::IgnoreSecondTap();
  OnTap();
}

void TaskTile::PrioritiseLayout() { Parent()->Page().PrioritiseLayout(*Parent()); }
