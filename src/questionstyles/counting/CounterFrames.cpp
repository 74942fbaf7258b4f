#include "questionstyles/counting/CounterFrames.h"

#include "core/Util.h"
#include "engine/ui/Layout.h"

COMPONENT(CounterFrames)

void CounterFrames::SetUp(int maxCounters, bool fillAcross) {
  const int rows = (maxCounters + 4) / 5;
  for (const Ref<SceneObject>& frame : frames->Children()) {
    const int ownRows = std::clamp(rows - 2 * frame->SiblingIndex(), 0, 2);
    frame->SetActive(ownRows > 0 || frame->SiblingIndex() == 0);
    frame->Child(1)->SetActive(ownRows == 2);
    for (int i = 0; i < 5 * ownRows; ++i) {
      const int row = fillAcross ? i / 5 : i % ownRows, column = fillAcross ? i % 5 : i / ownRows;
      slots.push_back(frame->Child(row)->Child(column));
    }
  }
  LayoutNow(*object);
}

// --- Piles

Ref<SceneObject> CounterFrames::CopyOf(const SceneObject& original) {
  Ref<SceneObject> copy = Duplicate(original, counterLayer.Get());
  copy->name = "counter";
  if (Ref<PointerEvents> ofPile = copy->Get<PointerEvents>()) ofPile->SetEnabled(false);
  return copy;
}

void CounterFrames::EnableDragFromPile(SceneObject& pile) {
  ListenToPointer(pile, PointerKind::BeginDrag, this, [this](const PointerEvent& event) {
    event.TransferGestureTo(MakeDraggable(*CopyOf(*event.handler))->object);
  });
}

void CounterFrames::EnableDragFromPileOfSets(SceneObject& pile) {
  ListenToPointer(pile, PointerKind::BeginDrag, this, [this](const PointerEvent& event) {
    Ref<SceneObject> set = CopyOf(*event.handler);
    set->Add<DraggablePiece>()->onDrop = {this, [this, set] { DropSet(*set); }};
    event.TransferGestureTo(set);
  });
}

// --- Counters

Ref<DraggablePiece> CounterFrames::MakeDraggable(SceneObject& disc) {
  Ref<DraggablePiece> counter = disc.Add<DraggablePiece>();
  counter->draggableInFlight = true;
  counter->onBeginDrag = {this, [this, counter] {
                            std::erase(counters, counter);
                            UpdatePositions();
                          }};
  counter->onDrop = {this, [this, counter] { Drop(counter); }};
  counter->onLanded = {this, [this, counter] {
                         onLanded.Call(counter->object, int(std::ranges::find(counters, counter) - counters.begin()));
                       }};
  return counter;
}

Ref<SceneObject> CounterFrames::AddCopyToNextSlot(const SceneObject& original) {
  Ref<DraggablePiece> counter = MakeDraggable(*CopyOf(original));
  counter->object->SetLocalPosition(counter->LocalPositionOf(*slots.at(counters.size())));
  counters.push_back(counter);
  return counter->object;
}

bool CounterFrames::IsOnFrame(const SceneObject& counter) const {
  return std::ranges::any_of(frames->Children(),
                             [&](const Ref<SceneObject>& frame) { return Util::Intersects(counter, *frame); });
}

void CounterFrames::Drop(const Ref<DraggablePiece>& counter) {
  if (Count() < MaxCounters() && IsOnFrame(*counter->object)) counters.push_back(counter);
  else RemoveWithSmoke(*counter->object);
  UpdatePositions();
}

// Adds the whole set if more than half of its counters are on a frame and there's room for all of them. Otherwise, adds
// none.
void CounterFrames::DropSet(SceneObject& set) {
  const std::vector<Ref<SceneObject>> members = set.Children();
  const auto onFrames = std::ranges::count_if(members, [this](const Ref<SceneObject>& one) { return IsOnFrame(*one); });
  const bool isTaken = Count() + std::ssize(members) <= MaxCounters() && 2 * onFrames > std::ssize(members);
  for (const Ref<SceneObject>& member : members) {
    member->SetParent(counterLayer.Get());
    if (isTaken) counters.push_back(MakeDraggable(*member));
    else RemoveWithSmoke(*member);
  }
  Destroy(set);
  UpdatePositions();
}

void CounterFrames::Clear() {
  for (const Ref<DraggablePiece>& counter : std::exchange(counters, {})) RemoveWithSmoke(*counter->object);
  onCountChanged.Call();
}

void CounterFrames::RemoveWithSmoke(SceneObject& counter) {
  Ref<SceneObject> puff = Duplicate(*smoke);
  puff->SetPosition(counter.Position());
  Tweens::FadeTo(*puff->Get<Graphic>(), 0, 1).Then(this, [puff] { Destroy(puff); });
  Destroy(counter);
}

void CounterFrames::UpdatePositions() {
  for (size_t i = 0; i < counters.size(); ++i) counters[i]->FlyTo(*slots[i]);
  onCountChanged.Call();
}
