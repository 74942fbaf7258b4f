#include "concepts/paged/ACUITooltip.h"

#include "engine/ui/Layout.h"

COMPONENT(ACUITooltip)

static constexpr float horizontalPadding = 20;

void ACUITooltip::ShowTooltip(const SceneObject& target) {
  LayoutNow(*content);
  const float targetWidth = target.CanvasBounds().width / object->WorldScale().x;
  object->SetSize({std::max(1.15f * targetWidth, 200.f), std::min(content->Height(), 170.f)});
  LayoutNow(*object);
  scrollView->SetVerticalPosition(0.5f);
  topArrow->SetActive(scrollView->CanScroll());
  bottomArrow->SetActive(scrollView->CanScroll());

  const Rect screen = object->Parent()->CanvasBounds();
  PositionTooltip(target.CanvasBounds(), screen);
  PositionCloseButton(screen);
}

void ACUITooltip::PositionTooltip(const Rect& target, const Rect& screen) {
  const float width = object->CanvasBounds().width;
  const float arrowHeight = bottomArrow->ActiveSelf() ? bottomArrow->CanvasBounds().height : horizontalPadding;
  const float reach = object->CanvasBounds().height / 2 + arrowHeight;  // from the centre to the end of an arrow
  Vec2 place = target.Centre();
  if (target.Top() + 2 * reach <= screen.Top()) place.y = target.Top() + reach;
  else if (target.Bottom() - 2 * reach >= screen.Bottom()) place.y = target.Bottom() - reach;
  else place.x = target.Left() - horizontalPadding - width;
  place.x = std::min(std::max(place.x, screen.Left() + horizontalPadding + width / 2),
                     screen.Right() - horizontalPadding - width / 2);
  object->SetPosition(place);
}

// Puts the button at the top right corner, or if there isn't enough room, at the top left one.
void ACUITooltip::PositionCloseButton(const Rect& screen) {
  const bool isNearRight = object->Position().x + object->CanvasBounds().width > screen.Right() - horizontalPadding;
  const float side = isNearRight ? 0 : 1;
  const Vec2 offset = closeButton->AnchoredPosition();
  closeButton->SetAnchors({side, 1}, {side, 1});
  closeButton->SetAnchoredPosition({isNearRight ? -std::abs(offset.x) : std::abs(offset.x), offset.y});
}
