#include "badges/pages/BadgesScene.h"

#include <algorithm>
#include <ranges>
#include <sstream>
#include <tuple>

#include "badges/BadgeManager.h"
#include "badges/parts/BadgePages.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/GreyOut.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "network/AnalyticsManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(BadgesScene)

// --- Opening

static std::vector<std::string> OpenCategories(const std::vector<Json>& entries) {
  auto isOpen = [&](const Badge& badge) { return !BadgeManager::EntryOf(entries, badge.id).IsNull(); };
  const std::vector<Badge> openBadges = ListQuery::Where(BadgeManager::badges, isOpen);
  return DistinctBy(ListQuery::Select(openBadges, &Badge::category), std::identity());
}

// Prefers the category of a new badge, and then the one that another page has asked for. That request only counts once.
static std::string ChooseFirstCategory(const std::vector<Json>& entries, const std::vector<std::string>& categories) {
  auto isListed = [&](const std::string& category) { return std::ranges::count(categories, category) > 0; };
  const std::optional<std::string> celebrated = BadgePages::CategoryToCelebrate(entries);
  if (celebrated) return isListed(*celebrated) ? *celebrated : categories.front();
  if (!isListed(BadgeManager::badgeCategoryToShow)) return categories.front();
  return std::exchange(BadgeManager::badgeCategoryToShow, "");
}

Task<void> BadgesScene::OnShow() {
  ++openings;
  const int thisOpening = openings;
  LoadRareBadges();
  co_await BadgePages::UpdateBadgeEntries();
  if (openings != thisOpening) co_return;

  const std::vector<Json> entries = BadgePages::ReadBadgeEntries();
  const std::vector<std::string> categories = OpenCategories(entries);
  auto showCategory = [this](std::string chosen) { LoadBadgesForCategory(chosen); };
  subHeadings->GenerateSubHeadings(categories, {this, showCategory});

  if (!categories.empty()) LoadBadgesForCategory(ChooseFirstCategory(entries, categories));
  // Badges that the first update has earned may unlock others, which need entries, too.
  co_await BadgePages::UpdateBadgeEntries();
}

void BadgesScene::LoadRareBadges() {
  if (!cachedRareBadges.empty() || !Assets::Has(Assets::Kind::Text, "BadgesRare")) return;
  std::istringstream lines(Assets::LoadText("BadgesRare").text);
  for (std::string key; std::getline(lines, key);)
    if (!key.empty()) cachedRareBadges.insert(key);
}

// --- One category

// Scrolls to the top, which is position 1, and then replaces the badges.
Task<void> BadgesScene::LoadBadgesForCategory(std::string category) {
  ++choices;
  const int thisChoice = choices;
  Tweens::StopTweensOf(*scrollView);

  const bool isScrolledDown = scrollView->CanScroll() && scrollView->Position().y < 0.95f;
  if (isScrolledDown) {
    scrollView->Stop();
    auto scrollTo = [this](float position) { scrollView->SetVerticalPosition(position); };
    co_await Tweens::Number(*scrollView, scrollView->Position().y, 1, 0.2f, scrollTo).With(Ease::Linear);
    co_await Seconds(0.1);
  }
  if (choices == thisChoice) co_await AddBadgesInCategoryToGrid(category);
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
    const bool isNew = entry.Has("recentlyAchieved");
    const bool isEarned = !isNew && entry.Has("achieved");
    const int64_t progress = isEarned ? 0 : entry.Get("progress", 0);
    return std::tuple(!isNew, isEarned, -progress, badge.typeTag, badge.valueRequired, badge.id);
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
  Tween FillTo(float fraction) const {
    return Tweens::SizeTo(*fill, {fill->Parent()->Width() * fraction, fill->Height()}, 1.5f);
  }
  // Grows and shrinks twice.
  Tween PulseBar() const { return Tweens::ScaleTo(*bar, 1.2f, 0.25f).With(Ease::Linear).Loop(4, /*pingPong=*/true); }
  // Moves the shadow out from under the picture.
  Tween ExtendShadow() const {
    auto setDistance = [shadow = picture->Get<Shadow>()](float distance) {
      shadow->SetStyle({.distance = {-distance, -distance}, .color = shadow->Style().color});
    };
    setDistance(0);
    return Tweens::Number(*picture, 0, 5, 0.5f, setDistance);
  }
  // Shows a second picture of the badge behind the first, always in colour.
  void AddSecondPicture() {
    const Vec2 middle = picture->LocalPosition();
    const Vec2 shift(17, -12);
    secondPicture = Duplicate(*picture);
    secondPicture->SetSiblingIndex(picture->SiblingIndex());
    secondPicture->Get<GreyOut>()->SetEnabled(false);
    secondPicture->SetLocalPosition(middle - shift);
    picture->SetLocalPosition(middle + shift);
    shinyPicture->SetLocalPosition(middle + shift);
  }
};

static std::vector<Badge> OpenBadgesIn(const std::string& category, const std::vector<Json>& entries) {
  std::vector<Badge> badges;
  for (const Badge& badge : BadgeManager::badges) {
    const bool isOpen = !BadgeManager::EntryOf(entries, badge.id).IsNull();
    if (badge.category == category && isOpen) badges.push_back(badge);
  }
  return badges;
}

Task<void> BadgesScene::AddBadgesInCategoryToGrid(std::string category) {
  const int thisChoice = choices;
  subHeadings->SetActiveSubHeading(category);
  StopAnimations();
  const auto oldCells = grid->Children() | std::views::drop(1);  // the first child is the template
  for (const Ref<SceneObject>& cell : oldCells) Destroy(cell);

  const bool hasEntries = CurrentStateManager::GetJsonProperty(StateKeys::badges.AsStored()).IsList();
  if (!hasEntries) co_await BadgeManager::UpdateAllBadgesProgress();
  if (choices != thisChoice) co_return;

  const std::vector<Json> entries = BadgePages::ReadBadgeEntries();
  std::vector<Badge> badges = OpenBadgesIn(category, entries);
  SortBadges(badges, entries);

  std::vector<Badge> celebrated;
  for (const Badge& badge : badges) {
    const Json entry = BadgeManager::EntryOf(entries, badge.id);
    const Cell cell = AddCell(badge, entry);
    ShowState(cell, badge, entry);
    if (entry.Has("recentlyAchieved")) celebrated.push_back(badge);
  }
  BadgePages::ClearRecentlyAchieved(celebrated);
  LayoutNow(*grid);
  scrollView->SetVerticalPosition(1);
}

// Returns true if the badge was earned before the current award, if any. That award is in the history, too.
static bool WasEarnedBefore(const Json& entry) {
  const size_t timesEarned = entry["achievedHistory"].Size();
  const bool isHeld = entry.Has("achieved");
  return timesEarned >= 2 || (timesEarned == 1 && !isHeld);
}

BadgesScene::Cell BadgesScene::AddCell(const Badge& badge, const Json& entry) {
  const Ref<SceneObject> copy = Duplicate(*badgeTemplate);
  copy->name = badge.key;
  copy->Find("Name")->Get<Text>()->SetText(BadgePages::TextOf(badge, "Name"));
  Cell cell = {.picture = copy->Find("BadgeImage"),
               .shinyPicture = copy->Find("BadgeImageShiny"),
               .secondPicture = {},
               .bar = copy->Find("ProgressBar"),
               .fill = copy->Find("ProgressBar/FillMask/Fill"),
               .isRare = IsRare(badge)};
  Util::LoadSpriteToImage(badge.key, cell.picture->Get<Image>());
  Util::LoadSpriteToImage(badge.key, cell.shinyPicture->Get<Image>());

  const bool wasEarnedBefore = WasEarnedBefore(entry);
  cell.picture->Get<Shadow>()->SetEnabled(wasEarnedBefore);
  if (wasEarnedBefore) cell.AddSecondPicture();

  copy->Get<Button>()->onClick.Add(this, [=, this] { OnCellPressed(badge, entry); });
  return cell;
}

void BadgesScene::OnCellPressed(const Badge& badge, const Json& entry) {
  badgeModal->ShowPopup(badge, entry, IsRare(badge), /*recentlyAchieved=*/false);
  if (!UserManager::isInBadgesBetaControlGroup) return;
  const bool isHeld = entry.Has("achieved");
  AnalyticsManager::LogEvent(isHeld ? "beta_control_badge_achieved_press" : "beta_control_badge_in_progress_press");
}

void BadgesScene::ShowState(const Cell& cell, const Badge& badge, const Json& entry) {
  if (entry.Has("recentlyAchieved")) {
    Celebrate(cell, badge, entry);
  } else if (entry.Has("achieved")) {
    cell.ShowInColour();
    cell.picture->Get<Shadow>()->SetEnabled(true);
  } else {
    UpdateProgressBar(cell, badge, entry);
  }
}

void BadgesScene::UpdateProgressBar(const Cell& cell, const Badge& badge, const Json& entry) {
  const bool needsRegistration = !badge.registrationEndDate.empty() && !entry.Get("registered", false);
  if (needsRegistration) return cell.bar->SetActive(false);
  if (badge.typeTag == "CLEARTRICKYQUESTIONS") return;  // this badge's progress is the number of tricky questions left
  const float fraction = std::clamp(entry.Get("progress", 0.f) / 100, 0.f, 1.f);
  animationSequences.push_back(cell.FillTo(fraction));
}

// --- The celebration

// The bar fills, pulses and bursts. As it bursts, the picture gets its colour.
void BadgesScene::Celebrate(const Cell& cell, const Badge& badge, const Json& entry) {
  const Ref<GreyOut> grey = cell.picture->Get<GreyOut>();
  grey->SetFactor(0.8f);
  auto queuePopup = [=, this] {
    popupsToShow.emplace_back(badge, entry);
    if (!showingPopups.IsRunning()) showingPopups = ShowQueuedPopups();
  };

  TweenSequence sequence(this);
  sequence.Append(cell.FillTo(1));
  sequence.Wait(0.9f).Call(this, [this] { badgeEarnedAudio->Play(); });  // just before the end of the pulse
  sequence.Join(cell.PulseBar());

  sequence.Call(this, queuePopup);
  sequence.Append(grey->TweenFactorTo(0, 1))
      .Join(Tweens::ScaleTo(*cell.bar, 2.f, 0.5f).With(Ease::Linear))
      .Join(Tweens::FadeTo(*cell.bar->Get<Group>(), 0, 0.5f));

  sequence.Call(this, [cell] { cell.ShowInColour(); });
  // The shadow separates the two pictures, but only once both are in colour.
  if (cell.secondPicture) sequence.Append(cell.ExtendShadow());
  animationSequences.push_back(sequence);
}

Routine BadgesScene::ShowQueuedPopups() {
  while (!popupsToShow.empty()) {
    co_await Until([this] { return !badgeModal->object->ActiveSelf() && IsInFront(); });
    const auto [badge, entry] = popupsToShow.front();
    popupsToShow.pop_front();
    badgeModal->ShowPopup(badge, entry, IsRare(badge), /*recentlyAchieved=*/true);
  }
}
