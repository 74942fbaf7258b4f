#include "concepts/elements/counters/CERekenrek.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/ui/Layout.h"

COMPONENT(RekenrekBead)
COMPONENT(CERekenrek)
COMPONENT(CLRekenrek)
ELEMENT_KIND("countingFrame/5", "concepts/CERekenrek")
ELEMENT_KIND("countingFrame/10", "concepts/CERekenrek")
ELEMENT_KIND("countingFrame/20", "concepts/CERekenrek")
LAYOUT_KIND("countingFrame", "concepts/CLRekenrek")

int CERekenrek::MaxValue() const {
  const bool isSmallFrame = record.maxValue == 5 || record.maxValue == 10 || record.maxValue == 20;
  return isSmallFrame ? record.maxValue : 50;
}

void CERekenrek::SetUpProperties() {
  constexpr int beadsPerRow = 10;
  constexpr float minRoomToMove = 200;  // in each row
  constexpr float border = 48;
  Ref<SceneObject> row;
  for (int i = 0; i < MaxValue(); i++) {
    const int indexInRow = i % beadsPerRow;
    if (indexInRow == 0) row = Instantiate(rowTemplate, rows.Get())->Find("row");
    const Ref<RekenrekBead> bead = Instantiate<RekenrekBead>(beadTemplate, row.Get());
    bead->picture->SetPicture(indexInRow < 5 ? firstFivePicture : secondFivePicture);
    beads.push_back(bead);
  }

  const Vec2 beadSize = beads[0]->object->Size();
  const int rowLength = std::min(MaxValue(), beadsPerRow);  // every row is full
  const float neededWidth = rowLength * beadSize.x + minRoomToMove;
  object->SetSize({std::max(Width(), neededWidth), rows->ChildCount() * beadSize.y + border});
  LayoutNow(*rows);  // the beads' positions depend on the width of their row
  Reset();
  if (IsStatic()) SetInputEnabled(false);
}

void CERekenrek::SetRekenrekValue(int value) {
  for (int i = 0; i < int(beads.size()); i++) {
    RekenrekBead& bead = *beads[i];
    bead.partOfValue = i < value;
    bead.PutAt(bead.partOfValue ? bead.GetMinX() : bead.GetMaxX());
  }
}

int CERekenrek::CurrentValue() const {
  return std::ranges::count_if(beads, [](const Ref<RekenrekBead>& bead) { return bead->partOfValue; });
}

void CERekenrek::Grade() {
  if (Ungraded()) return;
  if (CurrentValue() == FinalValue()) {
    SetInputEnabled(false);
    return Page().MarkCorrect(*this);
  }
  Page().MarkIncorrect(*this);
  EnableWithDelay();
}

void CERekenrek::SetInputEnabled(bool on) {
  for (const Ref<RekenrekBead>& bead : beads) bead->SetEnabled(on);
}

// Pauses input after a wrong answer. This is a Task, not a Routine, because it must continue while the help menu is
// closed.
Task<void> CERekenrek::EnableWithDelay() {
  SetInputEnabled(false);
  co_await Seconds(0.5);
  SetInputEnabled(!markedCorrect);
}

// --- Beads

float RekenrekBead::GetMinX() const { return Row().LocalRect().Left() + object->Width() * (RowIndex() + 0.5f); }
float RekenrekBead::GetMaxX() const { return GetMinX() + Row().Width() - object->Width() * Row().ChildCount(); }

void RekenrekBead::PutAt(float x) {
  slide.Stop();
  object->SetLocalPosition({x, 0});
}

void RekenrekBead::SlideToSide(bool counted) {
  partOfValue = counted;
  slide.Stop();
  const float end = counted ? GetMinX() : GetMaxX();
  if (X() != end) slide = Tweens::MoveLocalXTo(*object, end, CERekenrek::animationTime);
}

// Moves the bead to the other side, along with any beads in its way. The others stay on theirs.
void RekenrekBead::OnPointerClick(const PointerEvent& event) {
  const bool goesRight = IsOnLeft();
  for (const Ref<RekenrekBead>& bead : Row().GetAllInSubtree<RekenrekBead>()) {
    const bool isPushed = goesRight ? bead->RowIndex() >= RowIndex() : bead->RowIndex() <= RowIndex();
    if (isPushed) bead->SlideToSide(/*counted=*/!goesRight);
    else bead->SlideToSide(/*counted=*/bead->IsOnLeft());
  }
}

void RekenrekBead::OnBeginDrag(const PointerEvent& event) { offset = X() - Row().CanvasToLocal(event.pressPosition).x; }

// Pushes the other beads along.
void RekenrekBead::OnDrag(const PointerEvent& event) {
  PutAt(std::clamp(Row().CanvasToLocal(event.position).x + offset, GetMinX(), GetMaxX()));
  for (const Ref<RekenrekBead>& bead : Row().GetAllInSubtree<RekenrekBead>()) {
    const float touchingX = X() + object->Width() * (bead->RowIndex() - RowIndex());
    const bool isLeftOfThis = bead->RowIndex() < RowIndex();
    bead->PutAt(isLeftOfThis ? std::min(bead->X(), touchingX) : std::max(bead->X(), touchingX));
  }
}

void RekenrekBead::OnEndDrag(const PointerEvent& event) {
  for (const Ref<RekenrekBead>& bead : Row().GetAllInSubtree<RekenrekBead>()) bead->SlideToSide(bead->IsOnLeft());
}
