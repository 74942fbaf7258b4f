#include "social/files/SecretFilesBadges.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "badges/BadgeManager.h"
#include "badges/parts/BadgeCard.h"
#include "badges/parts/BadgePages.h"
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
  for (const Badge& badge : BadgeManager::badges)
    if (BadgePages::WasEverEarned(BadgeManager::EntryOf(studentBadges, badge.id))) earned.push_back(badge);
  std::ranges::sort(earned, {}, [](const Badge& one) { return std::tie(one.typeTag, one.valueRequired, one.id); });
  return earned;
}

void FriendsBadges::ResetListView(bool isEmpty) {
  noBadgesText->SetActive(isEmpty);
  LayoutNow(*scrollView->content);
  scrollView->Stop();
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
  for (const Ref<SceneObject>& card : cards.Children()) Destroy(card);
  for (const Badge& badge : EarnedBadges()) {
    if (!badgesNavbar->Lists(headerButton, badge.category)) continue;
    Instantiate<BadgeCard>(badgeCardTemplate, &cards)
        ->SetUp(badge, BadgeManager::EntryOf(studentBadges, badge.id), BadgeCard::State::Achieved, {});
  }
  ResetListView(cards.ChildCount() == 0);
}

// --- The older page

void SecretFilesBadgesTab::ShowBadges() {
  ReadStudentBadges();
  std::vector<std::string> categories;
  for (const Badge& badge : BadgeManager::badges)
    if (std::ranges::count(categories, badge.category) == 0) categories.push_back(badge.category);
  badgesSubheadings->GenerateSubHeadings(categories,
                                         {this, [this](std::string chosen) { LoadBadgesForCategory(chosen); }});
  LoadBadgesForCategory(categories.empty() ? "" : categories.front());
}

void SecretFilesBadgesTab::LoadBadgesForCategory(const std::string& category) {
  badgesSubheadings->SetActiveSubHeading(category);
  for (const Ref<SceneObject>& cell : grid->Children() | std::views::drop(1)) Destroy(cell);
  for (const Badge& badge : EarnedBadges())
    if (badge.category == category) AddBadge(badge);
  ResetListView(grid->ChildCount() == 1);
}

void SecretFilesBadgesTab::AddBadge(const Badge& badge) {
  const Ref<SceneObject> cell = Duplicate(*badgeTemplate);
  cell->GetInSubtree<Text>()->SetText(BadgePages::TextOf(badge, "Name"));
  const Ref<SceneObject> picture = cell->Find("picture");
  Util::LoadSpriteToImage(badge.key, picture->Get<Image>());
  picture->Get<Shadow>()->SetEnabled(false);
  if (BadgeManager::EntryOf(studentBadges, badge.id)["achievedHistory"].Size() < 2) return;

  const Ref<SceneObject> second = Duplicate(*picture);
  second->SetSiblingIndex(picture->SiblingIndex());
  second->SetLocalPosition(picture->LocalPosition() - Vec2(13, 0));
  picture->SetLocalPosition(picture->LocalPosition() + Vec2(13, 0));
  picture->Get<Shadow>()->SetEnabled(true);
}
