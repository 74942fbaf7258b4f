#include "questionstyles/counting/CounterFrames.h"

#include "core/Util.h"
#include "engine/ui/Layout.h"

COMPONENT(CounterFrames)

void CounterFrames::SetUp(int maxCounters, bool fillAcross) {
  constexpr int rowsPerFrame = 2;
  const int rowCount = (maxCounters + slotsPerRow - 1) / slotsPerRow;  // rounded up
  for (const Ref<SceneObject>& frame : frames->Children()) {
    const int frameIndex = frame->SiblingIndex();
    const int visibleRows = std::clamp(rowCount - rowsPerFrame * frameIndex, 0, rowsPerFrame);
    const Ref<SceneObject> lowerRow = frame->Child(1);
    frame->SetActive(visibleRows > 0 || frameIndex == 0);  // the first frame is always there
    lowerRow->SetActive(visibleRows == 2);
    AddSlots(*frame, visibleRows, fillAcross);
  }
  LayoutNow(*object);
}

// Adds the slots row by row, or else column by column.
void CounterFrames::AddSlots(const SceneObject& frame, int visibleRows, bool fillAcross) {
  auto addSlot = [&](int row, int column) { slots.push_back(frame.Child(row)->Child(column)); };
  if (fillAcross) {
    for (int row = 0; row < visibleRows; ++row)
      for (int column = 0; column < slotsPerRow; ++column) addSlot(row, column);
  } else {
    for (int column = 0; column < slotsPerRow; ++column)
      for (int row = 0; row < visibleRows; ++row) addSlot(row, column);
  }
}

// --- Piles

Ref<SceneObject> CounterFrames::CopyOf(const SceneObject& original) {
  const Ref<SceneObject> copy = Duplicate(original, counterLayer.Get());
  copy->name = "counter";
  const Ref<PointerEvents> pileEvents = copy->Get<PointerEvents>();
  if (pileEvents) pileEvents->SetEnabled(false);  // only the pile hands out new counters when touched
  return copy;
}

void CounterFrames::EnableDragFromPile(SceneObject& pile) {
  ListenToPointer(pile, PointerKind::BeginDrag, this, [this](const PointerEvent& event) {
    const Ref<SceneObject> copy = CopyOf(*event.handler);
    MakeDraggable(*copy);
    event.TransferGestureTo(copy);
  });
}

void CounterFrames::EnableDragFromPileOfSets(SceneObject& pile) {
  ListenToPointer(pile, PointerKind::BeginDrag, this, [this](const PointerEvent& event) {
    const Ref<SceneObject> set = CopyOf(*event.handler);
    const Ref<DraggablePiece> piece = set->Add<DraggablePiece>();
    piece->onDrop = {this, [this, set] { DropSet(*set); }};
    event.TransferGestureTo(set);
  });
}

// --- Counters

Ref<DraggablePiece> CounterFrames::MakeDraggable(SceneObject& disc) {
  const Ref<DraggablePiece> counter = disc.Add<DraggablePiece>();
  counter->draggableInFlight = true;
  counter->onBeginDrag = {this, [this, counter] { PickUp(counter); }};
  counter->onDrop = {this, [this, counter] { Drop(counter); }};
  counter->onLanded = {this, [this, counter] {
                         const int slot = int(std::ranges::find(counters, counter) - counters.begin());
                         onLanded.Call(counter->object, slot);
                       }};
  return counter;
}

// The remaining counters close the gap.
void CounterFrames::PickUp(const Ref<DraggablePiece>& counter) {
  std::erase(counters, counter);
  UpdatePositions();
}

Ref<SceneObject> CounterFrames::AddCopyToNextSlot(const SceneObject& original) {
  const Ref<SceneObject> copy = CopyOf(original);
  const Ref<DraggablePiece> counter = MakeDraggable(*copy);
  const SceneObject& nextSlot = *slots.at(counters.size());
  copy->SetLocalPosition(counter->LocalPositionOf(nextSlot));
  counters.push_back(counter);
  return copy;
}

bool CounterFrames::IsOnFrame(const SceneObject& counter) const {
  auto isUnderCounter = [&](const Ref<SceneObject>& frame) { return Util::Intersects(counter, *frame); };
  return std::ranges::any_of(frames->Children(), isUnderCounter);
}

void CounterFrames::Drop(const Ref<DraggablePiece>& counter) {
  const bool hasFreeSlot = Count() < MaxCounters();
  if (hasFreeSlot && IsOnFrame(*counter->object)) counters.push_back(counter);
  else RemoveWithSmoke(*counter->object);
  UpdatePositions();
}

// Adds the whole set if more than half of its counters are on a frame and there's room for all of them. Otherwise, adds
// none.
void CounterFrames::DropSet(SceneObject& set) {
  const std::vector<Ref<SceneObject>> members = set.Children();
  const auto setSize = std::ssize(members);
  auto isOnFrame = [this](const Ref<SceneObject>& member) { return IsOnFrame(*member); };
  const auto membersOnFrame = std::ranges::count_if(members, isOnFrame);
  const bool hasRoom = Count() + setSize <= MaxCounters();
  const bool isAdded = hasRoom && 2 * membersOnFrame > setSize;

  for (const Ref<SceneObject>& member : members) {
    member->SetParent(counterLayer.Get());
    if (isAdded) counters.push_back(MakeDraggable(*member));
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
