#include "badges/pages/BadgesView.h"

#include <algorithm>
#include <utility>

#include "badges/BadgeManager.h"
#include "badges/parts/BadgePages.h"
#include "badges/parts/EvenColumns.h"
#include "core/colours/BrandColor.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "state/progress/StreakManager.h"

COMPONENT(BadgesView)

void BadgesView::Start() {
  for (size_t i = 0; i < titleIcons.size(); ++i)
    Util::LoadSpriteToImage(BadgePages::ProductPictureKey(spriteNames.at(i)), titleIcons[i]);
  headerUnderline->SetColor(BrandColor::GetProductTint(80));
  scrollView->onChange.Add(this, [this](Vec2) {
    const bool isScrolledByHand = !scrollAnimating && std::abs(scrollView->Velocity().y) > 0.01f;
    if (isScrolledByHand) SelectJumpLink({});
  });
}

void BadgesView::OnDisable() {
  if (scrollView) Tweens::StopTweensOf(*scrollView);
  scrollAnimating = false;
}

// --- Opening

Task<void> BadgesView::OnShow() {
  ++openings;
  const int thisOpening = openings;
  celebration.Stop();
  UpdateLoadingPanel(/*isLoaded=*/false);
  co_await BadgePages::UpdateBadgeEntries();
  if (openings != thisOpening) co_return;

  currentStreak = StreakManager::GetCurrentStreak();
  std::optional<std::string> category = BadgePages::CategoryToCelebrate(BadgePages::ReadBadgeEntries());
  if (!category) category = std::exchange(BadgeManager::badgeCategoryToShow, "");
  LoadBadgesForHeaderByCategory(*category);
  // Badges that the first update has earned may unlock others, which need entries, too.
  co_await BadgePages::UpdateBadgeEntries();
}

void BadgesView::UpdateLoadingPanel(bool isLoaded) {
  loadingPanel->SetActive(!isLoaded);
  for (const auto& [button, categories] : badgesNavbar->HeaderToCategories) button->SetPressable(isLoaded);
  if (isLoaded) return;
  noAchievedBadgesText->SetActive(false);
  noInProgressBadgesText->SetActive(false);
}

void BadgesView::LoadBadgesForHeaderByCategory(const std::string& category) {
  const Ref<Button> header = badgesNavbar->GetHeaderButtonByCategory(category);
  LoadBadgesForHeader((header ? header : badgesNavbar->starsHeaderButton)->object);
}

void BadgesView::LoadBadgesForHeader(Ref<SceneObject> headerButton) {
  selectedHeaderButton = headerButton;
  badgesNavbar->SelectHeaderButton(headerButton);
  celebration.Stop();
  hasRecentlyAchievedBadge = false;

  PopulateBadgesOnPage(headerButton, BadgeJumpLink::Type::InProgress);
  if (!recentlyAchievedBadges.empty()) celebration = CheckForRecentlyAchievedBadges();
}

// --- The three sections

size_t BadgesView::Columns() const { return size_t(lockedBadgesGrid->Get<EvenColumns>()->constraintCount); }

Json BadgesView::EntryOf(const Badge& badge) const { return BadgeManager::EntryOf(jsonBadges, badge.id); }

// Returns true if the child can earn the badge once they have earned others. Badges without prerequisites don't count:
// if they have no entry, they're challenges that the child has missed.
static bool OpensAfterOtherBadges(const Badge& badge) {
  if (badge.badgePrerequisites.empty()) return false;
  // This still checks everything else, such as the badge's dates.
  return BadgeManager::AreBadgePrerequisitesMet(badge, /*ignorePrerequisites=*/true);
}

BadgesView::Sections BadgesView::Divide(const Ref<SceneObject>& headerButton) const {
  Sections sections;
  for (const Badge& badge : BadgeManager::badges) {
    if (!badgesNavbar->Lists(headerButton, badge.category)) continue;
    const Json entry = EntryOf(badge);
    if (entry.IsNull()) {
      const bool hasRoom = sections.locked.size() < Columns();  // the locked badges only fill one row
      if (hasRoom && OpensAfterOtherBadges(badge)) sections.locked.push_back(badge);
      continue;
    }

    const bool isNew = entry.Get("recentlyAchieved", false);
    const bool isHeld = !isNew && !Chars::IsBlank(entry.Get("achieved", ""));
    const bool wasHeld = badge.canAchieveMultiple && entry["achievedHistory"].Size() > 0;
    if (isNew) sections.recentlyAchieved.push_back(badge);
    if (!isHeld) sections.inProgress.push_back(badge);
    if (isHeld || wasHeld) sections.earned.push_back(badge);
  }
  return sections;
}

// Puts the most advanced and the latest badges first. The dates can be compared as text, because they begin with the
// year.
void BadgesView::Order(Sections& sections) const {
  std::ranges::sort(sections.inProgress, std::greater(),
                    [&](const Badge& badge) { return std::pair(EntryOf(badge).Get("progress", 0), -badge.id); });
  std::ranges::sort(sections.earned, std::greater(),
                    [&](const Badge& badge) { return std::pair(EntryOf(badge).Get("achieved", ""), badge.id); });
}

void BadgesView::PopulateBadgesOnPage(Ref<SceneObject> headerButton, BadgeJumpLink::Type sectionToShow) {
  for (const Ref<BadgeCard>& card : std::exchange(activeBadgeCards, {})) Destroy(card->object);
  for (const Ref<SceneObject>& row : std::exchange(duplicateRows, {})) Destroy(row);

  jsonBadges = BadgePages::ReadBadgeEntries();
  Sections sections = Divide(headerButton);
  Order(sections);
  recentlyAchievedBadges = sections.recentlyAchieved;

  noInProgressBadgesText->SetActive(sections.inProgress.empty());
  noAchievedBadgesText->SetActive(sections.earned.empty());
  PopulateBadgeGridLayout(sections.inProgress, inProgressBadgesGrid, BadgeCard::State::InProgress);
  PopulateBadgeGridLayout(sections.earned, achievedBadgesGrid, BadgeCard::State::Achieved);
  PopulateBadgeGridLayout(sections.locked, lockedBadgesGrid, BadgeCard::State::Locked);
  LayoutNow(*scrollView->content);
  UpdateLoadingPanel(/*isLoaded=*/true);
  jumpLinks.at(size_t(sectionToShow))->Jump();
}

Ref<BadgeCard> BadgesView::AddCard(SceneObject& parent) {
  const Ref<BadgeCard> card = Instantiate<BadgeCard>(badgeCardTemplate, &parent);
  card->noticeModal = noticeModal;
  activeBadgeCards.push_back(card);
  return card;
}

// Badges in progress are in rows instead of a grid, because each tile grows when its description is opened.
void BadgesView::PopulateBadgeGridLayout(const std::vector<Badge>& badges, const Ref<SceneObject>& gridLayout,
                                         BadgeCard::State state) {
  const bool inRows = state == BadgeCard::State::InProgress;
  Ref<SceneObject> parent = gridLayout;
  for (size_t i = 0; i < badges.size(); ++i) {
    const bool beginsRow = inRows && i % Columns() == 0;
    if (beginsRow) {
      parent = Duplicate(*gridLayout);
      duplicateRows.push_back(parent);
    }
    const Json entry = EntryOf(badges[i]);
    AddCard(*parent)->SetUp(badges[i], entry.IsNull() ? Json::Object() : entry, state, this);
  }

  if (!inRows || badges.empty()) return;
  while (parent->ChildCount() < Columns()) AddCard(*parent);  // empty cards take up the rest of the last row
}

// --- The celebration

// Waits until a new badge's tile has disappeared from the badges in progress. Then moves the new badges to the earned
// ones, and shows a dialog for each.
Routine BadgesView::CheckForRecentlyAchievedBadges() {
  co_await Until([this] { return hasRecentlyAchievedBadge && IsInFront(); });
  const std::vector<Badge> celebrated = recentlyAchievedBadges;
  BadgePages::ClearRecentlyAchieved(celebrated);
  PopulateBadgesOnPage(selectedHeaderButton, BadgeJumpLink::Type::MyBadges);

  for (const Badge& badge : celebrated) {
    co_await Until([this] { return IsInFront(); });
    badgeModal->ShowPopup(badge, EntryOf(badge), /*showBadgeEarnedBanner=*/true);
    badgeEarnedAudio->Play();
    while (badgeModal->object->ActiveSelf()) co_await Seconds(timeBetweenBadgeEarnedModals);
  }

  for (const Ref<BadgeCard>& card : activeBadgeCards) {
    const bool isEarned = card->state == BadgeCard::State::Achieved;
    const bool isCelebrated = std::ranges::count(celebrated, card->id, &Badge::id) > 0;
    if (isEarned && isCelebrated) card->AnimateGlow();
  }
  hasRecentlyAchievedBadge = false;
}

// --- Jump links

void BadgesView::ScrollToTarget(const SceneObject& target) {
  const SceneObject& content = *scrollView->content;
  const float hiddenHeight = content.Height() - scrollView->object->Height();
  constexpr size_t topLeft = 1;  // in SceneObject::Corners
  const float targetOffset = content.Corners()[topLeft].y - target.Corners()[topLeft].y;
  const float goal = hiddenHeight > 0 ? std::clamp(1 - targetOffset / hiddenHeight, 0.f, 1.f) : 1;

  Tweens::StopTweensOf(*scrollView);
  scrollView->Stop();
  scrollAnimating = true;
  auto scrollTo = [this](float position) { scrollView->SetVerticalPosition(position); };
  Tweens::Number(*scrollView, scrollView->Position().y, goal, scrollDuration, scrollTo).Then(this, [this] {
    scrollAnimating = false;
  });
}

void BadgesView::SelectJumpLink(Ref<BadgeJumpLink> selectedJumpLink) {
  for (const Ref<BadgeJumpLink>& link : jumpLinks) link->Select(link == selectedJumpLink);
}
