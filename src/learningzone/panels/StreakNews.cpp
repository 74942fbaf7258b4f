#include "learningzone/panels/StreakNews.h"

#include "learningzone/ILearningZone.h"
#include "localisation/Terms.h"
#include "state/progress/StreakSaverManager.h"

COMPONENT(StreakNews)

void StreakNews::ShowNewsIfAny() {
  using namespace StreakSaverManager;
  const bool isEarned = StreakSaverEarned();
  if (isEarned && StreakSavers() < maximumStreakSavers) return GrantEarnedSaver();
  if (isEarned) SetStreakSaverEarned(false);  // the child already has the maximum
  if (SavingStreak()) zone->streakSaverModal->ShowPopup(Callback<>{this, [this] { ShowExercisesToKeepStreak(); }});
  else if (StreakReset()) ShowStreakLost();
}

void StreakNews::GrantEarnedSaver() {
  StreakSaverManager::AddStreakSaver();
  StreakSaverManager::SetStreakSaverEarned(false);
  if (StreakSaverManager::FirstStreakSaverEarned()) return zone->streakSaverModal->ShowSaverEarned();
  StreakSaverManager::SetFirstStreakSaverEarned(true);
  const Callback<> explain = {this, [this] { zone->ShowStreakSaverWalkthroughIfRequired(); }};
  zone->choiceModal->ShowPopup({.title = Terms::title1StreakSaverEarned(),
                                .message = Terms::messageYouEarnedYourFirstStreakSaver(),
                                .primaryLabel = Terms::buttonKeepKelvraing(),
                                .icon = StreakSaverManager::streakSaverIcon,
                                .primaryButtonOnClick = explain,
                                .closeButtonOnClick = explain,
                                .ignoreBackgroundOnClick = true});
}

void StreakNews::ShowExercisesToKeepStreak() {
  upcomingExerciseModal->ShowPopup({this, [this] {
                                      zone->choiceModal->ShowPopup(
                                          {.title = Terms::titleCompleteAnActivityToKeepStreak(),
                                           .primaryLabel = Terms::buttonOkay(),
                                           .icon = "icons/warning",
                                           .iconColour = ChoiceModal::IconColour::WarningRed,
                                           .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                                           .primaryButtonOnClick = {this, [this] { ShowExercisesToKeepStreak(); }}});
                                    }});
}

void StreakNews::ShowStreakLost() {
  const bool hasSaver = StreakSaverManager::StreakSaverActive();
  if (hasSaver || (StreakSaverManager::StreakSavers() == 0 && StreakSaverManager::FirstStreakSaverEarned())) {
    zone->choiceModal->ShowPopup(
        {.title = Terms::titleLostYourStreak(),
         .message = hasSaver ? Terms::messageStreakSaverExpired() : Terms::messageYourStreakIsBroken(),
         .primaryLabel = Terms::buttonKeepKelvraing(),
         .icon = StreakSaverManager::streakSaverBrokenIcon});
  }
  if (hasSaver) StreakSaverManager::UseStreakSaver();
  StreakSaverManager::SetStreakReset(false);
}
