#include "concepts/paged/elements/ACUISocket.h"

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/input/CancelledTouches.h"

COMPONENT(ACUISocket)

static constexpr Color idleSocketColour = BrandColor::SetSaturation(BrandColor::Grey, 0.1f);
static constexpr float socketGlowsWithin = 255, socketCatchesWithin = 128;

// Narrow boxes have a smaller socket. The touch area covers both the box and the knob.
void ACUISocket::FitToBox() {
  const Vec2 box = parent->object->Size();
  const float scale = std::min(box.x, 200.f) / 200, overhang = object->Height() / 2;
  object->SetScale(scale);
  touchArea->SetSize({box.x / scale, box.y / scale + overhang});
  touchArea->SetLocalPosition({0, (box.y / scale - overhang) / 2});
}

void ACUISocket::SetHighlight(const Color& colour) {
  highlight = colour;
  knob->object->Get<Outline>()->SetColor(colour);
  Rest();
}

void ACUISocket::Rest() {
  knob->SetColor(idleSocketColour);
  line->Clear();
}

void ACUISocket::Refresh(float proximity) {
  knob->SetColor(Lerp(highlight, idleSocketColour, std::min(proximity / socketGlowsWithin, 1.f)).WithAlpha(1));
}

// Returns 0 if the finger is anywhere on the other box, however far from its socket.
float ACUISocket::DistanceTo(const ACUISocket& other, Vec2 finger) const {
  const SceneObject& box = *other.touchArea;
  if (box.LocalRect().Contains(box.CanvasToLocal(finger))) return 0;
  return Distance(object->CanvasToLocal(finger), other.object->ConvertPointTo(*object, {}));
}

void ACUISocket::OnPointerDown(const PointerEvent&) {
  if (matched) return;
  otherSockets = parent->object->Parent()->GetAllInSubtree<ACUISocket>();
  std::erase_if(otherSockets, [&](const Ref<ACUISocket>& other) { return other.Get() == this || other->matched; });
  knob->SetColor(highlight);
  line->SetColors(highlight, highlight);
  line->SetPoints({{}, {}});
}

void ACUISocket::OnDrag(const PointerEvent& event) {
  if (!IsDrawingLine()) return;
  line->SetPoint(1, object->CanvasToLocal(event.position));
  for (const Ref<ACUISocket>& other : otherSockets) other->Refresh(DistanceTo(*other, event.position));
}

void ACUISocket::OnPointerUp(const PointerEvent& event) {
  if (!IsDrawingLine()) return;
  Ref<ACUISocket> target;
  float nearest =
      std::min(socketCatchesWithin, DistanceTo(*this, event.position));  // a tap on its own box isn't an answer
  for (const Ref<ACUISocket>& other : otherSockets) {
    other->Rest();
    if (DistanceTo(*other, event.position) >= nearest) continue;
    nearest = DistanceTo(*other, event.position);
    target = other;
  }
  if (target && target->parent->rightEventTag == parent->rightEventTag) return Join(*target);
  Rest();
  if (target && !Input::IsCancelled(event)) parent->Answer(false);
}

void ACUISocket::Join(ACUISocket& partner) {
  matched = partner.matched = true;
  partner.knob->SetColor(partner.highlight);
  line->SetColors(highlight, partner.highlight);
  line->SetPoint(1, partner.object->ConvertPointTo(*object, {}));
  parent->Answer(true);
}
