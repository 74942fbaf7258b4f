#include "questionstyles/counting/CounterFrames.h"

#include "core/Util.h"
#include "engine/ui/Layout.h"

COMPONENT(CounterFrames)

void CounterFrames::SetUp(int mostCounters, bool fillAcross) {
  const int rows = (mostCounters + 4) / 5;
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

void CounterFrames::AddPile(SceneObject& pile) {
  ListenToPointer(pile, PointerKind::BeginDrag, this,
                  [this](const PointerEvent& event) { event.HandOver(MakeCounter(*CopyOf(*event.handler))->object); });
}

void CounterFrames::AddPileOfSets(SceneObject& pile) {
  ListenToPointer(pile, PointerKind::BeginDrag, this, [this](const PointerEvent& event) {
    Ref<SceneObject> set = CopyOf(*event.handler);
    set->Add<DraggedPiece>()->onDrop = {this, [this, set] { DropSet(*set); }};
    event.HandOver(set);
  });
}

// --- Counters

Ref<DraggedPiece> CounterFrames::MakeCounter(SceneObject& disc) {
  Ref<DraggedPiece> counter = disc.Add<DraggedPiece>();
  counter->canBeCaught = true;
  counter->onBegin = {this, [this, counter] {
                        std::erase(counters, counter);
                        UpdatePositions();
                      }};
  counter->onDrop = {this, [this, counter] { Drop(counter); }};
  counter->onLanded = {this, [this, counter] {
                         onLanded.Call(counter->object, int(std::ranges::find(counters, counter) - counters.begin()));
                       }};
  return counter;
}

Ref<SceneObject> CounterFrames::AddAtOnce(const SceneObject& original) {
  Ref<DraggedPiece> counter = MakeCounter(*CopyOf(original));
  counter->object->SetLocalPosition(counter->PlaceOf(*slots.at(counters.size())));
  counters.push_back(counter);
  return counter->object;
}

bool CounterFrames::IsOnFrame(const SceneObject& counter) const {
  return std::ranges::any_of(frames->Children(),
                             [&](const Ref<SceneObject>& frame) { return Util::Intersects(counter, *frame); });
}

void CounterFrames::Drop(const Ref<DraggedPiece>& counter) {
  if (Count() < MaxCounters() && IsOnFrame(*counter->object)) counters.push_back(counter);
  else Vanish(*counter->object);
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
    if (isTaken) counters.push_back(MakeCounter(*member));
    else Vanish(*member);
  }
  Destroy(set);
  UpdatePositions();
}

void CounterFrames::Clear() {
  for (const Ref<DraggedPiece>& counter : std::exchange(counters, {})) Vanish(*counter->object);
  onCountChanged.Call();
}

void CounterFrames::Vanish(SceneObject& counter) {
  Ref<SceneObject> puff = Duplicate(*smoke);
  puff->SetPosition(counter.Position());
  Tweens::FadeTo(*puff->Get<Graphic>(), 0, 1).Then(this, [puff] { Destroy(puff); });
  Destroy(counter);
}

void CounterFrames::UpdatePositions() {
  for (size_t i = 0; i < counters.size(); ++i) counters[i]->FlyTo(*slots[i]);
  onCountChanged.Call();
}
