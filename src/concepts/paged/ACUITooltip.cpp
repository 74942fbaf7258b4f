#include "concepts/paged/ACUITooltip.h"

#include "engine/ui/Layout.h"

COMPONENT(ACUITooltip)

static constexpr float margin = 20;  // to the sides of the screen, and to the target if there's no arrow

void ACUITooltip::ShowTooltip(const SceneObject& target) {
  constexpr float minWidth = 200, maxHeight = 170;
  constexpr float widthPerTargetWidth = 1.15f;
  LayoutNow(*content);
  const float targetWidth = target.CanvasBounds().width / object->CanvasScale().x;
  const float width = std::max(widthPerTargetWidth * targetWidth, minWidth);
  const float height = std::min(content->Height(), maxHeight);
  object->SetSize({width, height});
  LayoutNow(*object);

  constexpr float middle = 0.5f;  // arrows at both ends show that there is more
  scrollView->SetVerticalPosition(middle);
  topArrow->SetActive(scrollView->CanScroll());
  bottomArrow->SetActive(scrollView->CanScroll());

  const Rect screen = object->Parent()->CanvasBounds();
  PositionTooltip(target.CanvasBounds(), screen);
  PositionCloseButton(screen);
}

void ACUITooltip::PositionTooltip(const Rect& target, const Rect& screen) {
  const float width = object->CanvasBounds().width;
  const float gapToTarget = bottomArrow->ActiveSelf() ? bottomArrow->CanvasBounds().height : margin;
  const float reach = object->CanvasBounds().height / 2 + gapToTarget;  // from the box's centre to the target
  const bool fitsAbove = target.Top() + 2 * reach <= screen.Top();
  const bool fitsBelow = target.Bottom() - 2 * reach >= screen.Bottom();
  Vec2 position = target.Centre();
  if (fitsAbove) position.y = target.Top() + reach;
  else if (fitsBelow) position.y = target.Bottom() - reach;
  else position.x = target.Left() - margin - width;  // leaves room for the close button, which sticks out

  const float minX = screen.Left() + margin + width / 2;
  const float maxX = screen.Right() - margin - width / 2;
  position.x = std::min(std::max(position.x, minX), maxX);
  object->SetPosition(position);
}

// Puts the button at the top right corner, or if there isn't enough room, at the top left one.
void ACUITooltip::PositionCloseButton(const Rect& screen) {
  // The box ends half its width from its centre. The other half is room for the button, which sticks out.
  const float neededRight = object->Position().x + object->CanvasBounds().width;
  const bool isOnLeft = neededRight > screen.Right() - margin;
  const float anchorX = isOnLeft ? 0 : 1;
  const Vec2 offset = closeButton->AnchoredPosition();
  const float outwards = std::abs(offset.x);  // from the corner
  closeButton->SetAnchors({anchorX, 1}, {anchorX, 1});
  closeButton->SetAnchoredPosition({isOnLeft ? -outwards : outwards, offset.y});
}
