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
  return record.maxValue == 5 || record.maxValue == 10 || record.maxValue == 20 ? record.maxValue : 50;
}

void CERekenrek::SetUpProperties() {
  constexpr float narrowest = 200;  // minimum space in a row for moving the beads
  constexpr float border = 48;
  Ref<SceneObject> row;
  for (int i = 0; i < MaxValue(); i++) {
    if (i % 10 == 0) row = Instantiate(rowTemplate, rows.Get())->Find("row");
    beads.push_back(Instantiate<RekenrekBead>(beadTemplate, row.Get()));
    beads.back()->picture->SetPicture(i % 10 < 5 ? firstFivePicture : secondFivePicture);
  }
  const Vec2 bead = beads[0]->object->Size();
  object->SetSize({std::max(Width(), row->ChildCount() * bead.x + narrowest), rows->ChildCount() * bead.y + border});
  LayoutNow(*rows);
  Reset();
  if (IsStatic()) SetInputEnabled(false);
}

void CERekenrek::SetRekenrekValue(int value) {
  for (int i = 0; i < int(beads.size()); i++) {
    beads[i]->partOfValue = i < value;
    beads[i]->PutAt(i < value ? beads[i]->GetMinX() : beads[i]->GetMaxX());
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

// This is a Task, not a Routine, because it must continue while the help menu is closed.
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

// Moves the bead to the other side, along with any beads in its way.
void RekenrekBead::OnPointerClick(const PointerEvent& event) {
  const bool goesRight = IsOnLeft();
  for (const Ref<RekenrekBead>& bead : Row().GetAllInSubtree<RekenrekBead>()) {
    if (goesRight) bead->SlideToSide(bead->IsOnLeft() && bead->RowIndex() < RowIndex());
    else bead->SlideToSide(bead->IsOnLeft() || bead->RowIndex() <= RowIndex());
  }
}

void RekenrekBead::OnBeginDrag(const PointerEvent& event) { offset = X() - Row().CanvasToLocal(event.pressPosition).x; }

void RekenrekBead::OnDrag(const PointerEvent& event) {
  PutAt(std::clamp(Row().CanvasToLocal(event.position).x + offset, GetMinX(), GetMaxX()));
  for (const Ref<RekenrekBead>& bead : Row().GetAllInSubtree<RekenrekBead>()) {
    const float touching = X() + object->Width() * (bead->RowIndex() - RowIndex());
    bead->PutAt(bead->RowIndex() < RowIndex() ? std::min(bead->X(), touching) : std::max(bead->X(), touching));
  }
}

void RekenrekBead::OnEndDrag(const PointerEvent& event) {
  for (const Ref<RekenrekBead>& bead : Row().GetAllInSubtree<RekenrekBead>()) bead->SlideToSide(bead->IsOnLeft());
}
