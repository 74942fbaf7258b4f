// The knob of a linking box. The child draws a line from it to the partner's knob, and can start anywhere on the box.
#pragma once

#include "concepts/paged/elements/ConceptElement.h"
#include "engine/drawing/graphics/Line.h"

class ACUISocket : public Component, public HandlesPointerDown, public HandlesDrag, public HandlesPointerUp {
 public:
  Ref<ConceptElement> parent;
  Ref<Line> line;
  Ref<Graphic> knob;
  Ref<SceneObject> touchArea;

  void FitToBox();
  void SetHighlight(const Color& colour);
  void Refresh(float proximity);  // the closer the finger, the stronger the colour

  void Awake() override { parent = object->GetInParents<ConceptElement>(); }
  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

  FIELDS(line, knob, touchArea)

 private:
  Color highlight;
  bool matched = false;
  std::vector<Ref<ACUISocket>> otherSockets;  // the other boxes' free sockets, during a drag

  bool IsDrawingLine() const { return !matched && line->Count() == 2; }
  float DistanceTo(const ACUISocket& other, Vec2 finger) const;
  Ref<ACUISocket> SocketNear(Vec2 finger) const;
  void Join(ACUISocket& partner);
  void Rest();
};
