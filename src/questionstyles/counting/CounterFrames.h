// The frames of both ten-frame styles, with the counters on them. The child takes counters from piles. Counters that
// are dropped outside the frames vanish in a puff of smoke.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Graphic.h"
#include "ui/DraggedPiece.h"

class CounterFrames : public Component {
 public:
  Ref<SceneObject> frames;  // two frames, each with two rows of five slots
  Ref<SceneObject> counterLayer, smoke;

  Callback<> onCountChanged;
  Callback<Ref<SceneObject>, int> onLanded;  // gets the counter, and the index of its slot

  // Shows as many rows of five as `mostCounters` needs.
  void SetUp(int mostCounters, bool fillAcross);
  void AddPile(SceneObject& pile);
  void AddPileOfSets(SceneObject& pile);                    // its children are the counters of one set
  Ref<SceneObject> AddAtOnce(const SceneObject& original);  // adds a copy on the next slot
  void Clear();

  int Count() const { return int(counters.size()); }
  int MaxCounters() const { return int(slots.size()); }

  FIELDS(frames, counterLayer, smoke)

 private:
  std::vector<Ref<SceneObject>> slots;  // in the order in which they fill up
  std::vector<Ref<DraggedPiece>> counters;

  Ref<SceneObject> CopyOf(const SceneObject& original);
  Ref<DraggedPiece> MakeCounter(SceneObject& counter);
  bool IsOnFrame(const SceneObject& counter) const;
  void Drop(const Ref<DraggedPiece>& counter);
  void DropSet(SceneObject& set);
  void Vanish(SceneObject& counter);
  void UpdatePositions();
};
