#include "badges/parts/BadgeCard.h"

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
  const size_t blank = name.rfind(' ');
  if (blank != name.npos && Chars::Length(name.substr(blank + 1)) <= 4) name.replace(blank, 1, "\u00A0");
  return name;
}

void BadgeCard::SetUp(const Badge& badge, const Json& badgeJson, State newState, Ref<BadgesView> badgesView) {
  state = newState;
  id = badge.id;
  for (const Ref<Text>& name : nameTexts) name->SetText(WithNonBreakingEnd(BadgePages::TextOf(badge, "Name")));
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
    if (badgesView) badgesView->badgeModal->ShowPopup(badge, badgeJson, false);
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
  toggle->onChange.Add(this, [this](bool isOn) { SetHowToEarnVisible(isOn); });

  UpdateProgressUI(badgesView, badge, badgeJson.Get("progress", 0), badgeJson.Get("recentlyAchieved", false));
}

void BadgeCard::SetHowToEarnVisible(bool isOn) {
  howToEarnText->object->SetActive(isOn);
  upArrow->SetActive(isOn);
  downArrow->SetActive(!isOn);
  if (isOn) {
    LayoutNow(*object);
    const float lines = float(howToEarnText->Layout().Lines().size());
    howToEarnText->object->GetOrAdd<LayoutEntry>()->SetMinimumHeight(lines * howToEarnLineHeight);
  }
  AnalyticsManager::LogEvent("beta_test_badge_in_progress_press");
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
  int tierBefore = 0;
  for (const Badge& other : BadgeManager::badges)
    if (other.typeTag == badge.typeTag && other.valueRequired < badge.valueRequired) tierBefore = other.valueRequired;
  const Badge* needed = badge.badgePrerequisites.empty() ? nullptr : Find(badge.badgePrerequisites.back());
  return std::max(tierBefore, needed ? needed->valueRequired : 0);
}

int BarValue(const Badge& badge, int progress, bool recentlyAchieved, const Ref<BadgesView>& page) {
  const std::string& tag = badge.typeTag;
  auto unlessAchieved = [&](int value) { return recentlyAchieved ? badge.valueRequired : value; };
  if (tag == BadgeCard::starsEarnedType)
    return unlessAchieved(CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned));
  if (tag == BadgeCard::streakType)
    return unlessAchieved(page ? page->currentStreak : StreakManager::GetCurrentStreak());
  if (tag == BadgeCard::winterChallengeType)
    return unlessAchieved(int(CurrentStateManager::GetJsonProperty(StateKeys::adventDoors).Size()));
  if (tag == "CLEARTRICKYQUESTIONS") return unlessAchieved(0);  // its progress is the number of tricky questions left
  // Only show the full value at 100%. Otherwise, four days of a school week, which are 80%, would be rounded up to a
  // whole week.
  const int value = int((int64_t(badge.valueRequired) * progress + 50) / 100);
  return progress < 100 ? std::min(value, badge.valueRequired - 1) : value;
}

Bar BarOf(const Badge& badge, int progress, bool recentlyAchieved, const Ref<BadgesView>& page) {
  const bool countsNothing = badge.typeTag == "MASTEREDTIMESTABLE" || badge.typeTag == "MOVEXADAY";
  if (countsNothing || badge.valueRequired < 1) return {progress, 0, 100};
  return {BarValue(badge, progress, recentlyAchieved, page), BarStart(badge), badge.valueRequired};
}

}  // namespace
}  // namespace BadgePages

Routine BadgeCard::UpdateProgressUI(Ref<BadgesView> badgesView, Badge badge, int progress, bool recentlyAchieved) {
  const BadgePages::Bar bar = BadgePages::BarOf(badge, progress, recentlyAchieved, badgesView);
  const Culture& culture = ILocalizationManager::CurrentCulture();
  progressText->SetText(culture.FormatNumber(bar.value, "n0"));
  startText->SetText(culture.FormatNumber(bar.start, "n0"));
  targetText->SetText(culture.FormatNumber(bar.target, "n0"));

  co_await Tweens::Number(*progressSlider, progressSlider->Fraction(), recentlyAchieved ? 1 : bar.Fraction(),
                          sliderAnimationDuration, [this](float part) { progressSlider->SetFraction(part); })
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
        if (badgesView) badgesView->hasRecentlyAchievedBadge = true;
        object->SetActive(false);
      });
}

// --- Locked

void BadgeCard::SetUpLocked(const Badge& badge) {
  lockedCardOutline->SetColor(BrandColor::GetProductTint(60));
  fill->SetColor(BrandColor::GetProductTint(80));
  Util::LoadSpriteToImage(BadgePages::ProductPictureKey(BadgesView::lockedSpriteName), icon);
  lockedCard->Get<Button>()->onClick.Add(this, [this, needed = badge.badgePrerequisites] {
    const Badge* first = needed.empty() ? nullptr : BadgePages::Find(needed.front());
    if (noticeModal && first) {
      noticeModal->ShowPopup(
          {.title = Terms::titleThisBadgeIsLocked(),
           .message = Format(Terms::messageEarnXBadgeBeforeThisOne(), {{"%b", BadgePages::TextOf(*first, "Name")}}),
           .primaryLabel = Terms::buttonOk()});
    }
    AnalyticsManager::LogEvent("beta_test_badge_locked_press");
  });
}
