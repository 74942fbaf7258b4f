#include "badges/parts/BadgeJumpLink.h"

#include "badges/pages/BadgesView.h"
#include "badges/parts/BadgePages.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"

COMPONENT(BadgeJumpLink)

Color BadgeJumpLink::ToggleColor() { return BrandColor::GetProductTint(80); }

void BadgeJumpLink::Start() {
  const bool isOnBadgePage = bool(object->GetInParents<BadgesView>());
  if (isOnBadgePage) {
    const std::string picture = BadgesView::spriteNames.at(size_t(type));
    Util::LoadSpriteToImage(BadgePages::ProductPictureKey(picture), icon);
  }
  button->SetHoverColor(ToggleColor());
  Select(isSelected);
}

void BadgeJumpLink::Select(bool selected) {
  isSelected = selected;
  outline->SetColor(selected ? Color(BrandColor::CTABlue) : ToggleColor());
  fill->SetColor(selected ? ToggleColor() : Color(1, 1, 1, 1));
  button->SetNormalColor(fill->GetColor());
  text->SetColor(BadgesNavbar::LabelColor(selected));
}

void BadgeJumpLink::Jump() {
  const Ref<BadgesView> page = object->GetInParents<BadgesView>();
  page->ScrollToTarget(*sectionTitle);
  page->SelectJumpLink(this);
}
