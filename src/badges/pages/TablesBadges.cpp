#include "badges/pages/TablesBadges.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "localisation/Terms.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(TablesBadge)
COMPONENT(TablesBadges)

void TablesBadge::Awake() {
  backColor = back->GetColor();
  crossShadowColor = cross->Style().color;
  innerColor = inner->GetColor();
  innerShadowColor = inner->object->Get<Shadow>()->Style().color;
  label->SetText(table);
}

void TablesBadge::Paint(Color newBackColor, Color newCrossShadowColor, Color newInnerColor, Color newInnerShadowColor,
                        Color newLabelColor) {
  back->SetColor(newBackColor);
  cross->SetColor(newCrossShadowColor);
  inner->SetColor(newInnerColor);
  inner->object->Get<Shadow>()->SetColor(newInnerShadowColor);
  label->SetColor(newLabelColor);
}

void TablesBadges::Awake() {
  if (openButton) openButton->SetActive(BuildSettings::IsCurrentProduct(Constants::TABLES));
}

void TablesBadges::InitialiseBadges() {
  const Json tables = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData);
  for (const Ref<TablesBadge>& badge : badges) {
    badge->button->onClick.RemoveAllListeners();
    badge->button->onClick.Add(this, [this, table = badge->table] { BadgeOnClick(table); });
    const bool isMastered = tables[badge->table].Get("mastered", false);
    if (isMastered) UnlockBadge(*badge);
    else LockBadge(*badge);
  }
}

void TablesBadges::UnlockBadge(TablesBadge& badge) {
  badge.button->SetPressable(true);
  badge.Paint(badge.backColor, badge.crossShadowColor, badge.innerColor, badge.innerShadowColor, activeLabelColor);
}

void TablesBadges::LockBadge(TablesBadge& badge) {
  badge.button->SetPressable(false);
  badge.Paint(blankBackColor, blankCrossShadowColor, blankInnerColor, blankInnerShadowColor, blankLabelColor);
}

void TablesBadges::BadgeOnClick(const std::string& table) {
  const auto badge = std::ranges::find(badges, table, [](const auto& each) { return each->table; });
  if (badge == badges.end()) return;
  badgeInfoText->SetText(Format(Terms::messageThisIsYourBadge(), table));
  badgeInfoPopup->SetActive(true);

  Destroy(badgeInfoPicture->Child(0));  // the badge that was shown last
  const Ref<SceneObject> copy = Duplicate(*(*badge)->object, badgeInfoPicture.Get());
  copy->Get<Button>()->SetPressable(false);
  copy->SetPivot({0.5f, 0.5f});
  copy->SetSize({180, 180});
  copy->SetLocalPosition({0, 0});
}
