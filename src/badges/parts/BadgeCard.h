// A tile for one badge: earned, in progress or locked. Until SetUp is called, it's empty and only takes up space.
//
//   Instantiate<BadgeCard>(badgeCardTemplate, grid)->SetUp(badge, entry, BadgeCard::State::Achieved, {});
#pragma once

#include <vector>

#include "badges/Badge.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/values/Json.h"
#include "engine/widgets/Toggle.h"
#include "ui/ProgressBar.h"
#include "ui/dialogs/ChoiceModal.h"

class BadgesView;

class BadgeCard : public Component {
 public:
  enum class State { Achieved, InProgress, Locked };
  static constexpr char recentlyAchievedSequenceId[] = "recentlyAchievedSequence";
  static constexpr float recentlyAchievedSequenceTime = 1, sliderAnimationDuration = 1.5f;
  static constexpr float howToEarnLineHeight = 39.2f;
  static constexpr float glowAnimationDuration = 0.5f, glowFactor = 8;
  static constexpr char starsEarnedType[] = "TOTALSTARSEARNED", streakType[] = "STREAK",
                        winterChallengeType[] = "WINTERCHALLENGE";

  Ref<Group> canvasGroup;
  Ref<SceneObject> achievedCard, inProgressCard, lockedCard, downArrow, upArrow;
  std::vector<Ref<Image>> badgeImages;
  std::vector<Ref<Text>> nameTexts;
  Ref<Button> button;
  Ref<Outline> glow;
  Ref<Image> achievedCardOutline, inProgressCardOutline, lockedCardOutline, sliderBackground, icon, fill;
  Ref<ProgressBar> progressSlider;
  Ref<Text> howToEarnText, progressText, startText, targetText;
  Ref<Toggle> toggle;

  State state = State::Achieved;
  int id = 0;
  Ref<ChoiceModal> noticeModal;  // says why a badge is locked

  // If `badgesView` is null, an earned badge can't be tapped, because the dialog with its details is on that page.
  void SetUp(const Badge& badge, const Json& badgeJson, State state, Ref<BadgesView> badgesView);
  Routine UpdateProgressUI(Ref<BadgesView> badgesView, Badge badge, int progress, bool recentlyAchieved);
  Routine AnimateGlow();

  void OnDisable() override;

  FIELDS(canvasGroup, achievedCard, inProgressCard, lockedCard, downArrow, upArrow, badgeImages, nameTexts, button,
         glow, achievedCardOutline, inProgressCardOutline, lockedCardOutline, sliderBackground, icon, fill,
         progressSlider, howToEarnText, progressText, startText, targetText, toggle)

 private:
  void SetUpAchieved(const Badge& badge, const Json& badgeJson, Ref<BadgesView> badgesView);
  void SetUpInProgress(const Badge& badge, const Json& badgeJson, Ref<BadgesView> badgesView);
  void SetUpLocked(const Badge& badge);
  void ExplainLock(const std::vector<int32_t>& prerequisites);
  void SetHowToEarnVisible(bool isOn);
  void PopAway(Ref<BadgesView> badgesView);
};
