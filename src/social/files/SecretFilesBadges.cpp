#include "social/files/SecretFilesBadges.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "badges/BadgeManager.h"
#include "badges/parts/BadgeCard.h"
#include "badges/parts/BadgePages.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/ui/Layout.h"
#include "engine/values/Log.h"
#include "social/files/FolderElement.h"

COMPONENT(FriendsBadges)
COMPONENT(SecretFilesBadges)
COMPONENT(SecretFilesBadgesTab)

void FriendsBadges::ReadStudentBadges() {
  studentBadges.clear();
  const BackendData::LeaderboardData* row = object->GetInParents<FolderElement>()->Row();
  if (!BadgeManager::CheckBadgesAreLoaded() || !row) return;
  for (const BackendData::LeaderboardValues& values : row->badges) {
    const Json entry = Friends::ToJsonObject(values);
    if (BadgePages::Find(entry.Get("id", 0))) studentBadges.push_back(entry);
    else Log::Warning("A friend's badge is left out: {}", entry.Get("id", "?"));
  }
}

std::vector<Badge> FriendsBadges::EarnedBadges() const {
  std::vector<Badge> earned;
  for (const Badge& badge : BadgeManager::badges) {
    const Json entry = BadgeManager::EntryOf(studentBadges, badge.id);
    if (BadgeManager::WasEverEarned(entry)) earned.push_back(badge);
  }
  std::ranges::sort(earned, {},
                    [](const Badge& badge) { return std::tie(badge.typeTag, badge.valueRequired, badge.id); });
  return earned;
}

void FriendsBadges::ResetListView(bool isEmpty) {
  noBadgesText->SetActive(isEmpty);
  LayoutNow(*scrollView->content);
  scrollView->SetVerticalPosition(1);
}

// --- The redesigned page

void SecretFilesBadges::ShowBadges() {
  ReadStudentBadges();
  LoadBadgesForHeader(badgesNavbar->starsHeaderButton->object);
}

void SecretFilesBadges::LoadBadgesForHeader(Ref<SceneObject> headerButton) {
  badgesNavbar->SelectHeaderButton(headerButton);
  SceneObject& cards = *scrollView->content;
  for (const Ref<SceneObject>& oldCard : cards.Children()) Destroy(oldCard);

  for (const Badge& badge : EarnedBadges()) {
    const bool isInTab = badgesNavbar->Lists(headerButton, badge.category);
    if (!isInTab) continue;
    const Ref<BadgeCard> card = Instantiate<BadgeCard>(badgeCardTemplate, &cards);
    card->SetUp(badge, BadgeManager::EntryOf(studentBadges, badge.id), BadgeCard::State::Achieved, {});
  }
  ResetListView(cards.ChildCount() == 0);
}

// --- The older page

void SecretFilesBadgesTab::ShowBadges() {
  ReadStudentBadges();
  const std::vector<std::string> categories =
      DistinctBy(ListQuery::Select(BadgeManager::badges, &Badge::category), std::identity());

  auto showCategory = [this](std::string chosen) { LoadBadgesForCategory(chosen); };
  badgesSubheadings->GenerateSubHeadings(categories, {this, showCategory});
  LoadBadgesForCategory(categories.empty() ? "" : categories.front());
}

void SecretFilesBadgesTab::LoadBadgesForCategory(const std::string& category) {
  badgesSubheadings->SetActiveSubHeading(category);
  const auto oldCells = grid->Children() | std::views::drop(1);  // the first child is the template
  for (const Ref<SceneObject>& cell : oldCells) Destroy(cell);
  for (const Badge& badge : EarnedBadges()) {
    if (badge.category == category) AddBadge(badge);
  }
  ResetListView(grid->ChildCount() == 1);
}

void SecretFilesBadgesTab::AddBadge(const Badge& badge) {
  const Ref<SceneObject> cell = Duplicate(*badgeTemplate);
  cell->GetInSubtree<Text>()->SetText(BadgePages::TextOf(badge, "Name"));
  const Ref<SceneObject> picture = cell->Find("picture");
  Util::LoadSpriteToImage(badge.key, picture->Get<Image>());
  picture->Get<Shadow>()->SetEnabled(false);

  const bool wasEarnedAgain = BadgeManager::EntryOf(studentBadges, badge.id)["achievedHistory"].Size() >= 2;
  if (!wasEarnedAgain) return;

  // Show two pictures that overlap.
  constexpr Vec2 shift(13, 0);
  const Ref<SceneObject> secondPicture = Duplicate(*picture);
  secondPicture->SetSiblingIndex(picture->SiblingIndex());
  secondPicture->SetLocalPosition(picture->LocalPosition() - shift);
  picture->SetLocalPosition(picture->LocalPosition() + shift);
  picture->Get<Shadow>()->SetEnabled(true);
}
