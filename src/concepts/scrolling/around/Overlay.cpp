#include "concepts/scrolling/around/Overlay.h"

#include <algorithm>
#include <cmath>

COMPONENT(Overlay)

static float ClampToHalf(float place, float room) { return std::nearbyint(std::clamp(place, -room / 2, room / 2)); }

void Overlay::SetX(float x) { object->SetLocalPosition({ClampToHalf(x, object->Parent()->Width()), Y()}); }
void Overlay::SetY(float y) { object->SetLocalPosition({X(), ClampToHalf(y, object->Parent()->Height())}); }
