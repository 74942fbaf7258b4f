#include "concepts/scrolling/around/Overlay.h"

#include <algorithm>
#include <cmath>

COMPONENT(Overlay)

// `position` is relative to the parent's centre.
static float ClampInParent(float position, float parentSize) {
  return std::nearbyint(std::clamp(position, -parentSize / 2, parentSize / 2));
}

void Overlay::SetX(float x) { object->SetLocalPosition({ClampInParent(x, object->Parent()->Width()), Y()}); }
void Overlay::SetY(float y) { object->SetLocalPosition({X(), ClampInParent(y, object->Parent()->Height())}); }
