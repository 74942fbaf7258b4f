#include "ui/CoverTab.h"

#include <algorithm>

COMPONENT(CoverTab)

void CoverTab::OnDrag(const PointerEvent& event) {
  if (shifted) return;
  float x = std::clamp(event.worldPosition.x, minX, maxX);
  object->SetWorldPosition({x, object->WorldPosition().y});
  cover->SetFill(1 - (maxX - x) / coverWidth);
}
