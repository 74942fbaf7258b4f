#include "concepts/scrolling/around/Overlay.h"

#include <algorithm>
#include <cmath>

COMPONENT(Overlay)

static float WholeWithin(float place, float room) { return std::nearbyint(std::clamp(place, -room / 2, room / 2)); }

void Overlay::SetX(float x) { object->SetLocalPosition({WholeWithin(x, object->Parent()->Width()), Y()}); }
void Overlay::SetY(float y) { object->SetLocalPosition({X(), WholeWithin(y, object->Parent()->Height())}); }

void Overlay::OnBeginDrag(const PointerEvent& event) { offset = object->Position() - event.position; }

void Overlay::OnDrag(const PointerEvent& event) {
  if (isStatic || !event.hit) return;
  Vec2 place = object->Parent()->CanvasToLocal(event.position + offset);
  SetX(place.x);
  SetY(place.y);
}
