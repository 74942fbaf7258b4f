#include "badges/parts/BadgeCard.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "badges/pages/BadgesView.h"
#include "badges/parts/BadgePages.h"
#include "core/colours/BrandColor.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/StreakManager.h"

COMPONENT(BadgeCard)

// Keeps a short last word together with the one before, so that "Teatime: 1 day" doesn't leave "day" on its own line.
static std::string WithNonBreakingEnd(std::string name) {
  constexpr int maxShortWord = 4;
  const size_t lastSpace = name.rfind(' ');
  if (lastSpace == name.npos) return name;
  const bool isShort = Chars::Length(name.substr(lastSpace + 1)) <= maxShortWord;
  if (isShort) name.replace(lastSpace, 1, "\u00A0");
  return name;
}

void BadgeCard::SetUp(const Badge& badge, const Json& badgeJson, State newState, Ref<BadgesView> badgesView) {
  state = newState;
  id = badge.id;
  const std::string name = WithNonBreakingEnd(BadgePages::TextOf(badge, "Name"));
  for (const Ref<Text>& nameText : nameTexts) nameText->SetText(name);
  for (const Ref<Image>& image : badgeImages) Util::LoadSpriteToImage(badge.key, image);

  achievedCard->SetActive(state == State::Achieved);
  inProgressCard->SetActive(state == State::InProgress);
  lockedCard->SetActive(state == State::Locked);
  if (state == State::Achieved) SetUpAchieved(badge, badgeJson, badgesView);
  else if (state == State::InProgress) SetUpInProgress(badge, badgeJson, badgesView);
  else SetUpLocked(badge);
}

void BadgeCard::OnDisable() { Tweens::Stop(recentlyAchievedSequenceId); }

// --- Earned

void BadgeCard::SetUpAchieved(const Badge& badge, const Json& badgeJson, Ref<BadgesView> badgesView) {
  achievedCardOutline->SetColor(BrandColor::GetProductTint(10));
  glow->SetColor(BrandColor::GetProductTint(10));
  glow->SetEnabled(false);
  button->SetPressable(bool(badgesView));
  button->onClick.RemoveAllListeners();
  button->onClick.Add(this, [=] {
    if (badgesView) badgesView->badgeModal->ShowPopup(badge, badgeJson, /*showBadgeEarnedBanner=*/false);
    AnalyticsManager::LogEvent("beta_test_badge_achieved_press");
  });
}

Routine BadgeCard::AnimateGlow() {
  auto spread = [this](float from, float to) {
    return Tweens::Number(*glow, from, to, glowAnimationDuration, [this](float width) { glow->SetWidth(width); })
        .With(Ease::Linear);
  };
  glow->SetWidth(0);
  glow->SetEnabled(true);
  co_await spread(0, glowFactor);
  co_await Seconds(glowAnimationDuration);
  co_await spread(glowFactor, 0);
  glow->SetEnabled(false);
}

// --- In progress

void BadgeCard::SetUpInProgress(const Badge& badge, const Json& badgeJson, Ref<BadgesView> badgesView) {
  sliderBackground->SetColor(BrandColor::GetProductTint(30));
  inProgressCardOutline->SetColor(BrandColor::GetProductTint(60));
  if (badgesView) toggle->SetGroup(badgesView->toggleGroup);

  std::string howToEarn = Format(BadgePages::TextOf(badge, "HowToEarn"), {{"%p", BadgePages::TranslatedSubjectName()}});
  if (BadgeManager::IsRunByBackend(badge.typeTag))
    howToEarn = Format(howToEarn, {{"%d", BadgePages::StarTargetOf(badge)}});
  if (!Chars::IsBlank(howToEarn)) howToEarnText->SetText(howToEarn);
  toggle->onChange.Add(this, [this](bool isOn) {
    SetHowToEarnVisible(isOn);
    AnalyticsManager::LogEvent("beta_test_badge_in_progress_press");
  });

  UpdateProgressUI(badgesView, badge, badgeJson.Get("progress", 0), badgeJson.Get("recentlyAchieved", false));
}

void BadgeCard::SetHowToEarnVisible(bool isOn) {
  howToEarnText->object->SetActive(isOn);
  upArrow->SetActive(isOn);
  downArrow->SetActive(!isOn);
  if (isOn) {
    LayoutNow(*object);
    const float lines = float(howToEarnText->Layout().Lines().size());  // only known after the layout
    howToEarnText->object->GetOrAdd<LayoutEntry>()->SetMinimumHeight(lines * howToEarnLineHeight);
  }
}

namespace BadgePages {
namespace {

struct Bar {
  int value, start, target;
  float Fraction() const {
    if (start >= target) return value >= target ? 1 : 0;
    return (float(value) - float(start)) / float(target - start);
  }
};

// Returns where the bar starts, which is the value that the previous badge required.
int BarStart(const Badge& badge) {
  int previousTier = 0;
  for (const Badge& other : BadgeManager::badges) {
    const bool isLowerTier = other.typeTag == badge.typeTag && other.valueRequired < badge.valueRequired;
    if (isLowerTier) previousTier = std::max(previousTier, other.valueRequired);
  }
  const Badge* prerequisite = badge.badgePrerequisites.empty() ? nullptr : Find(badge.badgePrerequisites.back());
  return std::max(previousTier, prerequisite ? prerequisite->valueRequired : 0);
}

// Returns the number that the badge counts, or null if only its progress in percent is known.
std::optional<int> CountOf(const Badge& badge, const Ref<BadgesView>& page) {
  const std::string& family = badge.typeTag;
  if (family == BadgeCard::starsEarnedType) return CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned);
  if (family == BadgeCard::streakType) return page ? page->currentStreak : StreakManager::GetCurrentStreak();
  if (family == BadgeCard::winterChallengeType) {
    return int(CurrentStateManager::GetJsonProperty(StateKeys::adventDoors).Size());
  }
  if (family == "CLEARTRICKYQUESTIONS") return 0;  // its progress counts down, so it can't fill a bar
  return {};
}

// Only returns the required value at 100 %. Otherwise, four days of a school week, which are 80 %, would be rounded up
// to a whole week.
int ValueFromPercentage(int progress, int valueRequired) {
  const int roundedValue = int((int64_t(valueRequired) * progress + 50) / 100);
  return progress < 100 ? std::min(roundedValue, valueRequired - 1) : roundedValue;
}

int BarValue(const Badge& badge, int progress, bool recentlyAchieved, const Ref<BadgesView>& page) {
  const std::optional<int> count = CountOf(badge, page);
  if (!count) return ValueFromPercentage(progress, badge.valueRequired);
  return recentlyAchieved ? badge.valueRequired : *count;
}

Bar BarOf(const Badge& badge, int progress, bool recentlyAchieved, const Ref<BadgesView>& page) {
  const bool countsNothing = badge.typeTag == "MASTEREDTIMESTABLE" || badge.typeTag == "MOVEXADAY";
  const bool showsPercentage = countsNothing || badge.valueRequired < 1;
  if (showsPercentage) return {.value = progress, .start = 0, .target = 100};
  return {.value = BarValue(badge, progress, recentlyAchieved, page),
          .start = BarStart(badge),
          .target = badge.valueRequired};
}

}  // namespace
}  // namespace BadgePages

Routine BadgeCard::UpdateProgressUI(Ref<BadgesView> badgesView, Badge badge, int progress, bool recentlyAchieved) {
  const BadgePages::Bar bar = BadgePages::BarOf(badge, progress, recentlyAchieved, badgesView);
  const Culture& culture = ILocalizationManager::CurrentCulture();
  progressText->SetText(culture.FormatNumber(bar.value, "n0"));
  startText->SetText(culture.FormatNumber(bar.start, "n0"));
  targetText->SetText(culture.FormatNumber(bar.target, "n0"));

  const float goal = recentlyAchieved ? 1 : bar.Fraction();
  co_await Tweens::Number(*progressSlider, progressSlider->Fraction(), goal, sliderAnimationDuration,
                          [this](float fraction) { progressSlider->SetFraction(fraction); })
      .With(Ease::Linear);
  if (recentlyAchieved) PopAway(badgesView);
}

void BadgeCard::PopAway(Ref<BadgesView> badgesView) {
  const float third = recentlyAchievedSequenceTime / 3;
  TweenSequence(this)
      .Append(Tweens::ScaleTo(*inProgressCard, 1.1f, 2 * third))
      .Append(Tweens::ScaleTo(*inProgressCard, 0.f, third))
      .Join(Tweens::FadeTo(*canvasGroup, 0, third))
      .Id(recentlyAchievedSequenceId)
      .Then(this, [this, badgesView] {
        if (badgesView) badgesView->hasRecentlyAchievedBadge = true;  // starts the page's celebration
        object->SetActive(false);
      });
}

// --- Locked

void BadgeCard::SetUpLocked(const Badge& badge) {
  lockedCardOutline->SetColor(BrandColor::GetProductTint(60));
  fill->SetColor(BrandColor::GetProductTint(80));
  Util::LoadSpriteToImage(BadgePages::ProductPictureKey(BadgesView::lockedSpriteName), icon);
  lockedCard->Get<Button>()->onClick.Add(this, [this, prerequisites = badge.badgePrerequisites] {
    ExplainLock(prerequisites);
    AnalyticsManager::LogEvent("beta_test_badge_locked_press");
  });
}

void BadgeCard::ExplainLock(const std::vector<int32_t>& prerequisites) {
  const Badge* first = prerequisites.empty() ? nullptr : BadgePages::Find(prerequisites.front());
  if (!noticeModal || !first) return;
  const std::string name = BadgePages::TextOf(*first, "Name");
  noticeModal->ShowPopup({.title = Terms::titleThisBadgeIsLocked(),
                          .message = Format(Terms::messageEarnXBadgeBeforeThisOne(), {{"%b", name}}),
                          .primaryLabel = Terms::buttonOk()});
}
