#include "badges/pages/BadgesScene.h"

#include <algorithm>
#include <ranges>
#include <sstream>
#include <tuple>

#include "badges/BadgeManager.h"
#include "badges/parts/BadgePages.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/GreyOut.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "network/AnalyticsManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(BadgesScene)

// --- Opening

Task<void> BadgesScene::OnShow() {
  const int opening = ++openings;
  LoadRareBadges();
  co_await BadgePages::UpdateBadgeEntries();
  if (opening != openings) co_return;

  const std::vector<Json> entries = BadgePages::ReadBadgeEntries();
  std::vector<std::string> categories;
  auto isListed = [&](const std::string& category) { return std::ranges::count(categories, category) > 0; };
  for (const Badge& badge : BadgeManager::badges)
    if (!isListed(badge.category) && !BadgeManager::EntryOf(entries, badge.id).IsNull())
      categories.push_back(badge.category);
  subHeadings->GenerateSubHeadings(categories, {this, [this](std::string chosen) { LoadBadgesForCategory(chosen); }});

  std::optional<std::string> wanted = BadgePages::CategoryToCelebrate(entries);
  if (!wanted && isListed(BadgeManager::badgeCategoryToShow))
    wanted = std::exchange(BadgeManager::badgeCategoryToShow, "");
  if (!categories.empty()) LoadBadgesForCategory(wanted && isListed(*wanted) ? *wanted : categories.front());
  co_await BadgePages::UpdateBadgeEntries();
}

void BadgesScene::LoadRareBadges() {
  if (!cachedRareBadges.empty() || !Assets::Has(Assets::Kind::Text, "BadgesRare")) return;
  std::istringstream lines(Assets::LoadText("BadgesRare").text);
  for (std::string key; std::getline(lines, key);)
    if (!key.empty()) cachedRareBadges.insert(key);
}

// --- One category

Task<void> BadgesScene::LoadBadgesForCategory(std::string category) {
  const int choice = ++choices;
  Tweens::StopTweensOf(*scrollView);
  if (scrollView->CanScroll() && scrollView->Position().y < 0.95f) {
    scrollView->Stop();
    co_await Tweens::Number(*scrollView, scrollView->Position().y, 1, 0.2f, [this](float position) {
      scrollView->SetVerticalPosition(position);
    }).With(Ease::Linear);
    co_await Seconds(0.1);
  }
  if (choice == choices) co_await AddBadgesInCategoryToGrid(category);
}

void BadgesScene::StopAnimations() {
  for (Tween& sequence : animationSequences) sequence.Stop();
  animationSequences.clear();
  showingPopups.Stop();
  popupsToShow.clear();
}

// Puts new badges first, then those in progress, starting with the most advanced, and then the earned ones.
void BadgesScene::SortBadges(std::vector<Badge>& badges, const std::vector<Json>& jsonBadges) {
  std::ranges::sort(badges, {}, [&](const Badge& badge) {
    const Json entry = BadgeManager::EntryOf(jsonBadges, badge.id);
    const bool isNew = entry.Has("recentlyAchieved"), isOld = !isNew && entry.Has("achieved");
    return std::tuple(!isNew, isOld, isOld ? 0 : -int64_t(entry.Get("progress", 0)), badge.typeTag, badge.valueRequired,
                      badge.id);
  });
}

struct BadgesScene::Cell {
  Ref<SceneObject> picture, shinyPicture, secondPicture, bar, fill;
  bool isRare;

  void ShowInColour() const {
    picture->Get<GreyOut>()->SetEnabled(false);
    picture->SetActive(!isRare);
    shinyPicture->SetActive(isRare);
    bar->SetActive(false);
  }
  Tween FillTo(float part) const {
    return Tweens::SizeTo(*fill, {fill->Parent()->Width() * part, fill->Height()}, 1.5f);
  }
};

Task<void> BadgesScene::AddBadgesInCategoryToGrid(std::string category) {
  const int choice = choices;
  subHeadings->SetActiveSubHeading(category);
  StopAnimations();
  for (const Ref<SceneObject>& cell : grid->Children() | std::views::drop(1)) Destroy(cell);
  if (!CurrentStateManager::GetJsonProperty(StateKeys::badges.AsStored()).IsList())
    co_await BadgeManager::UpdateAllBadgesProgress();
  if (choice != choices) co_return;

  const std::vector<Json> entries = BadgePages::ReadBadgeEntries();
  std::vector<Badge> badges, celebrated;
  for (const Badge& badge : BadgeManager::badges)
    if (badge.category == category && !BadgeManager::EntryOf(entries, badge.id).IsNull()) badges.push_back(badge);
  SortBadges(badges, entries);

  for (const Badge& badge : badges) {
    const Json entry = BadgeManager::EntryOf(entries, badge.id);
    const Cell cell = AddCell(badge, entry);
    if (entry.Has("recentlyAchieved")) {
      Celebrate(cell, badge, entry);
      celebrated.push_back(badge);
    } else if (entry.Has("achieved")) {
      cell.ShowInColour();
      cell.picture->Get<Shadow>()->SetEnabled(true);
    } else {
      UpdateProgressBar(cell, badge, entry);
    }
  }
  BadgePages::ClearRecentlyAchieved(celebrated);
  LayoutNow(*grid);
  scrollView->SetVerticalPosition(1);
}

BadgesScene::Cell BadgesScene::AddCell(const Badge& badge, const Json& entry) {
  const Ref<SceneObject> copy = Duplicate(*badgeTemplate);
  copy->name = badge.key;
  copy->Find("Name")->Get<Text>()->SetText(BadgePages::TextOf(badge, "Name"));
  Cell cell{copy->Find("BadgeImage"),  copy->Find("BadgeImageShiny"),           {},
            copy->Find("ProgressBar"), copy->Find("ProgressBar/FillMask/Fill"), IsRare(badge)};
  for (const auto& image : {cell.picture, cell.shinyPicture}) Util::LoadSpriteToImage(badge.key, image->Get<Image>());

  // If the badge has been earned before, show a second picture of it behind the first, always in colour.
  const size_t timesBefore = entry["achievedHistory"].Size();
  const bool isStacked = timesBefore >= 2 || (timesBefore == 1 && !entry.Has("achieved"));
  cell.picture->Get<Shadow>()->SetEnabled(isStacked);
  if (isStacked) {
    const Vec2 middle = cell.picture->LocalPosition(), shift(17, -12);
    cell.secondPicture = Duplicate(*cell.picture);
    cell.secondPicture->SetSiblingIndex(cell.picture->SiblingIndex());
    cell.secondPicture->Get<GreyOut>()->SetEnabled(false);
    cell.secondPicture->SetLocalPosition(middle - shift);
    for (const auto& image : {cell.picture, cell.shinyPicture}) image->SetLocalPosition(middle + shift);
  }

  copy->Get<Button>()->onClick.Add(this, [=, this] {
    badgeModal->ShowPopup(badge, entry, IsRare(badge), false);
    if (!UserManager::isInBadgesBetaControlGroup) return;
    AnalyticsManager::LogEvent(entry.Has("achieved") ? "beta_control_badge_achieved_press"
                                                     : "beta_control_badge_in_progress_press");
  });
  return cell;
}

void BadgesScene::UpdateProgressBar(const Cell& cell, const Badge& badge, const Json& entry) {
  if (!badge.registrationEndDate.empty() && !entry.Get("registered", false)) return cell.bar->SetActive(false);
  if (badge.typeTag == "CLEARTRICKYQUESTIONS") return;  // this badge's progress is the number of tricky questions left
  animationSequences.push_back(cell.FillTo(std::clamp(entry.Get("progress", 0.f) / 100, 0.f, 1.f)));
}

// --- The celebration

void BadgesScene::Celebrate(const Cell& cell, const Badge& badge, const Json& entry) {
  const Ref<GreyOut> grey = cell.picture->Get<GreyOut>();
  grey->SetFactor(0.8f);
  auto queuePopup = [=, this] {
    popupsToShow.emplace_back(badge, entry);
    if (!showingPopups.IsRunning()) showingPopups = ShowQueuedPopups();
  };

  TweenSequence sequence(this);
  sequence.Append(cell.FillTo(1)).Wait(0.9f).Call(this, [this] { badgeEarnedAudio->Play(); });
  sequence.Wait(0.1f).Call(this, queuePopup).Wait(1).Call(this, [cell] { cell.ShowInColour(); });
  for (int half = 0; half < 4; ++half)
    sequence.Insert(1.5f + 0.25f * float(half),
                    Tweens::ScaleTo(*cell.bar, half % 2 ? 1.f : 1.2f, 0.25f).With(Ease::Linear));
  sequence.Insert(2.5f, Tweens::ScaleTo(*cell.bar, 2.f, 0.5f).With(Ease::Linear));
  sequence.Insert(2.5f, Tweens::FadeTo(*cell.bar->Get<Group>(), 0, 0.5f));
  sequence.Insert(2.5f, grey->TweenFactorTo(0, 1));
  if (cell.secondPicture) {
    auto moveShadow = [shadow = cell.picture->Get<Shadow>()](float distance) {
      shadow->SetStyle({.distance = {-distance, -distance}, .color = shadow->Style().color});
    };
    moveShadow(0);
    sequence.Insert(3.5f, Tweens::Number(*cell.picture, 0, 5, 0.5f, moveShadow));
  }
  animationSequences.push_back(sequence);
}

Routine BadgesScene::ShowQueuedPopups() {
  while (!popupsToShow.empty()) {
    co_await Until([this] { return !badgeModal->object->ActiveSelf() && IsInFront(); });
    const auto [badge, entry] = popupsToShow.front();
    popupsToShow.pop_front();
    badgeModal->ShowPopup(badge, entry, IsRare(badge), true);
  }
}
