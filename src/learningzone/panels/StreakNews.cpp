#include "learningzone/panels/StreakNews.h"

#include "learningzone/ILearningZone.h"
#include "localisation/Terms.h"
#include "state/progress/StreakSaverManager.h"

COMPONENT(StreakNews)

void StreakNews::ShowNewsIfAny() {
  using namespace StreakSaverManager;
  const bool isSaverEarned = StreakSaverEarned();
  const bool hasMaximum = StreakSavers() >= maximumStreakSavers;
  if (isSaverEarned && !hasMaximum) return GrantEarnedSaver();
  if (isSaverEarned) SetStreakSaverEarned(false);  // the child can't hold any more savers

  auto showExercises = [this] { ShowExercisesToKeepStreak(); };
  if (SavingStreak()) zone->streakSaverModal->ShowPopup(Callback<>{this, showExercises});
  else if (StreakReset()) ShowStreakLost();
}

void StreakNews::GrantEarnedSaver() {
  StreakSaverManager::AddStreakSaver();
  StreakSaverManager::SetStreakSaverEarned(false);
  const bool isFirst = !StreakSaverManager::FirstStreakSaverEarned();
  if (!isFirst) return zone->streakSaverModal->ShowSaverEarned();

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
  upcomingExerciseModal->ShowPopup({this, [this] { WarnThatStreakNeedsExercise(); }});
}

void StreakNews::WarnThatStreakNeedsExercise() {
  zone->choiceModal->ShowPopup({.title = Terms::titleCompleteAnActivityToKeepStreak(),
                                .primaryLabel = Terms::buttonOkay(),
                                .icon = "icons/warning",
                                .iconColour = ChoiceModal::IconColour::WarningRed,
                                .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
                                .primaryButtonOnClick = {this, [this] { ShowExercisesToKeepStreak(); }}});
}

// Doesn't tell children who have never had a streak saver, or who still have one that they haven't activated.
void StreakNews::ShowStreakLost() {
  const bool hasExpiredSaver = StreakSaverManager::StreakSaverActive();  // it couldn't save the streak any longer
  const bool hasNoSaverLeft = StreakSaverManager::StreakSavers() == 0 && StreakSaverManager::FirstStreakSaverEarned();
  if (hasExpiredSaver || hasNoSaverLeft) {
    zone->choiceModal->ShowPopup(
        {.title = Terms::titleLostYourStreak(),
         .message = hasExpiredSaver ? Terms::messageStreakSaverExpired() : Terms::messageYourStreakIsBroken(),
         .primaryLabel = Terms::buttonKeepKelvraing(),
         .icon = StreakSaverManager::streakSaverBrokenIcon});
  }
  if (hasExpiredSaver) StreakSaverManager::UseStreakSaver();
  StreakSaverManager::SetStreakReset(false);
}
