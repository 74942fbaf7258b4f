#include "ui/CoverTab.h"

#include <algorithm>

COMPONENT(CoverTab)

void CoverTab::OnDrag(const PointerEvent& event) {
  if (shifted) return;
  const float x = std::clamp(event.positionInWorldUnits.x, minX, maxX);
  object->SetPositionInWorldUnits({x, object->PositionInWorldUnits().y});
  const float coveredFraction = 1 - (maxX - x) / coverWidth;
  cover->SetFill(coveredFraction);
}
