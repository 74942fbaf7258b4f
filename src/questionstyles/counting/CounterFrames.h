// The frames of both ten-frame styles, with the counters on them. The child takes counters from piles. Counters that
// are dropped outside the frames vanish in a puff of smoke.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Graphic.h"
#include "ui/DraggablePiece.h"

class CounterFrames : public Component {
 public:
  Ref<SceneObject> frames;  // two frames, each with two rows of five slots
  Ref<SceneObject> counterLayer, smoke;

  Callback<> onCountChanged;
  Callback<Ref<SceneObject>, int> onLanded;  // gets the counter, and the index of its slot

  // Shows as many rows of five as `maxCounters` needs.
  void SetUp(int maxCounters, bool fillAcross);
  void EnableDragFromPile(SceneObject& pile);
  void EnableDragFromPileOfSets(SceneObject& pile);  // its children are the counters of one set
  Ref<SceneObject> AddCopyToNextSlot(const SceneObject& original);
  void Clear();

  int Count() const { return int(counters.size()); }
  int MaxCounters() const { return int(slots.size()); }

  FIELDS(frames, counterLayer, smoke)

 private:
  static constexpr int slotsPerRow = 5;
  std::vector<Ref<SceneObject>> slots;  // in the order in which they fill up
  std::vector<Ref<DraggablePiece>> counters;

  void AddSlots(const SceneObject& frame, int visibleRows, bool fillAcross);
  Ref<SceneObject> CopyOf(const SceneObject& original);
  Ref<DraggablePiece> MakeDraggable(SceneObject& counter);
  bool IsOnFrame(const SceneObject& counter) const;
  void PickUp(const Ref<DraggablePiece>& counter);
  void Drop(const Ref<DraggablePiece>& counter);
  void DropSet(SceneObject& set);
  void RemoveWithSmoke(SceneObject& counter);
  void UpdatePositions();
};
