#include "ui/shapes/FullyRoundedRect.h"

#include <limits>

COMPONENT(FullyRoundedRect)

void FullyRoundedRect::Start() { object->Get<UIRoundedRect>()->SetRadius(std::numeric_limits<float>::max()); }
