#include "concepts/paged/ACUITooltip.h"

#include "engine/ui/Layout.h"

COMPONENT(ACUITooltip)

static constexpr float horizontalPadding = 20;

static Rect PickerBoxOnCanvas(const SceneObject& object) {
  const auto [bottomLeft, topLeft, topRight, bottomRight] = object.Corners();
  return Rect::FromEdges(bottomLeft.x, bottomLeft.y, topRight.x, topRight.y);
}

void ACUITooltip::ShowTooltip(const SceneObject& target) {
  LayoutNow(*content);
  object->SetSize({std::max(1.15f * target.Width(), 200.f), std::min(content->Height(), 170.f)});
  LayoutNow(*object);
  scrollView->SetVerticalPosition(0.5f);
  topArrow->SetActive(scrollView->CanScroll());
  bottomArrow->SetActive(scrollView->CanScroll());

  const Rect screen = PickerBoxOnCanvas(*object->Parent());
  PositionTooltip(PickerBoxOnCanvas(target), screen);
  PositionCloseButton(screen);
}

void ACUITooltip::PositionTooltip(const Rect& target, const Rect& screen) {
  const Vec2 size = PickerBoxOnCanvas(*object).Size();
  const float arrowHeight = PickerBoxOnCanvas(*bottomArrow).height;
  const float x = std::min(std::max(target.Centre().x, screen.Left() + horizontalPadding + size.x / 2),
                           screen.Right() - horizontalPadding - size.x / 2);
  const float needed = size.y + 2 * arrowHeight;  // the arrow on its far side must be seen too
  if (target.Top() + needed <= screen.Top()) object->SetPosition({x, target.Top() + size.y / 2 + arrowHeight});
  else if (target.Bottom() - needed >= screen.Bottom()) object->SetPosition({x, target.Bottom() - size.y / 2 - arrowHeight});
  else object->SetPosition({target.Left() - horizontalPadding - size.x, target.Top() - arrowHeight});
}

// On the upper corner that has more room.
void ACUITooltip::PositionCloseButton(const Rect& screen) {
  const bool isNearRight = object->Position().x + PickerBoxOnCanvas(*object).width > screen.Right() - horizontalPadding;
  const float side = isNearRight ? 0 : 1;
  const Vec2 offset = closeButton->AnchoredPosition();
  closeButton->SetAnchors({side, 1}, {side, 1});
  closeButton->SetAnchoredPosition({isNearRight ? -std::abs(offset.x) : std::abs(offset.x), offset.y});
}
