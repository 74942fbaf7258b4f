// The frames of both ten-frame styles, with the counters that lie on them. Counters come from piles, and vanish in a
// puff of smoke when they are dropped elsewhere.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Graphic.h"
#include "ui/DraggedPiece.h"

class CounterFrames : public Component {
 public:
  Ref<SceneObject> frames;  // two, each with two rows of five slots
  Ref<SceneObject> counterLayer, smoke;

  Callback<> onCountChanged;
  Callback<Ref<SceneObject>, int> onLanded;  // a counter, on the slot with this number

  // As many rows of five as the number needs.
  void SetUp(int mostCounters, bool fillAcross);
  void AddPile(SceneObject& pile);
  void AddPileOfSets(SceneObject& pile);                    // its children are the counters of one set
  Ref<SceneObject> AddAtOnce(const SceneObject& original);  // a copy, on the next slot
  void Clear();

  int Count() const { return int(counters.size()); }
  int MaxCounters() const { return int(slots.size()); }

  FIELDS(frames, counterLayer, smoke)

 private:
  std::vector<Ref<SceneObject>> slots;  // in filling order
  std::vector<Ref<DraggedPiece>> counters;

  Ref<SceneObject> CopyOf(const SceneObject& original);
  Ref<DraggedPiece> MakeCounter(SceneObject& counter);
  bool IsOnFrame(const SceneObject& counter) const;
  void Drop(const Ref<DraggedPiece>& counter);
  void DropSet(SceneObject& set);
  void Vanish(SceneObject& counter);
  void UpdatePositions();
};
