#include "ui/CoverTab.h"

#include <algorithm>

COMPONENT(CoverTab)

void CoverTab::OnDrag(const PointerEvent& event) {
  if (shifted) return;
  float x = std::clamp(event.positionInWorldUnits.x, minX, maxX);
  object->SetPositionInWorldUnits({x, object->PositionInWorldUnits().y});
  cover->SetFill(1 - (maxX - x) / coverWidth);
}
