#include "concepts/paged/elements/ACUISocket.h"

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Effects.h"

COMPONENT(ACUISocket)

static constexpr Color idleSocketColour = BrandColor::SetSaturation(BrandColor::Grey, 0.1f);
static constexpr float socketGlowsWithin = 255, socketCatchesWithin = 128;

// Narrow boxes have a smaller socket. The touch area covers both the box and the knob.
void ACUISocket::FitToBox() {
  constexpr float minWidthForFullSize = 200;
  const Vec2 boxSize = parent->object->Size();
  const float scale = std::min(boxSize.x, minWidthForFullSize) / minWidthForFullSize;
  const float overhang = object->Height() / 2;
  object->SetScale(scale);
  touchArea->SetSize({boxSize.x / scale, boxSize.y / scale + overhang});
  touchArea->SetLocalPosition({0, (boxSize.y / scale - overhang) / 2});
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
  const float fraction = std::min(proximity / socketGlowsWithin, 1.f);
  knob->SetColor(Lerp(highlight, idleSocketColour, fraction).WithAlpha(1));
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
  line->SetPoints({{}, {}});  // OnDrag moves the second point to the finger
}

void ACUISocket::OnDrag(const PointerEvent& event) {
  if (!IsDrawingLine()) return;
  line->SetPoint(1, object->CanvasToLocal(event.position));
  for (const Ref<ACUISocket>& other : otherSockets) other->Refresh(DistanceTo(*other, event.position));
}

// Returns the socket that the child has drawn the line to, or null. A tap on its own box isn't an answer.
Ref<ACUISocket> ACUISocket::SocketNear(Vec2 finger) const {
  Ref<ACUISocket> target;
  float nearest = std::min(socketCatchesWithin, DistanceTo(*this, finger));
  for (const Ref<ACUISocket>& other : otherSockets) {
    const float distance = DistanceTo(*other, finger);
    if (distance >= nearest) continue;
    nearest = distance;
    target = other;
  }
  return target;
}

void ACUISocket::OnPointerUp(const PointerEvent& event) {
  if (!IsDrawingLine()) return;
  for (const Ref<ACUISocket>& other : otherSockets) other->Rest();

  const Ref<ACUISocket> target = SocketNear(event.position);
  const bool isPartner = target && target->parent->rightEventTag == parent->rightEventTag;  // partners share this tag
  if (isPartner) return Join(*target);
  Rest();
  const bool isMistake = target && !event.isCancelled;  // a palm on the screen isn't the child's mistake
  if (isMistake) parent->Answer(/*isCorrect=*/false);
}

void ACUISocket::Join(ACUISocket& partner) {
  matched = true;
  partner.matched = true;
  partner.knob->SetColor(partner.highlight);
  line->SetColors(highlight, partner.highlight);
  line->SetPoint(1, partner.object->ConvertPointTo(*object, {}));
  parent->Answer(/*isCorrect=*/true);
}
