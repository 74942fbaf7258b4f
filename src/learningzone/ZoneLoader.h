// Loads the learning zone step by step: asks the backend, updates the child's document, draws the path and tells the
// child the news. A newer load cancels the one that is running.
#pragma once

#include <memory>
#include <string>

#include "engine/text/Text.h"
#include "engine/ui/View.h"
#include "flow/session/InitialData.h"
#include "learningzone/panels/ChallengeProgress.h"

class ILearningZone;

class ZoneLoader : public Component {
 public:
  using InitialDataSnapshot = std::shared_ptr<const InitialData::Data>;

  Ref<ILearningZone> zone;
  Ref<View> loadingView;  // shown until there's a path
  Ref<Text> loadingText;
  Ref<ChallengeProgress> challengeProgress;
  Ref<Text> testGroupLabel, buildDateLabel;  // for developers

  InitialDataSnapshot initialDataSnapshot;  // for the current load; null if offline or for a guest

  Task<void> Load();

  FIELDS(zone, loadingView, loadingText, challengeProgress, testGroupLabel, buildDateLabel)

 private:
  struct ScopedLoadingView;
  int loads = 0;

  // --- The steps
  Task<void> FetchWorkAfterOfflineSignIn();
  Task<void> FetchInitialData();
  Task<void> CheckReassessment();
  Task<void> ApplyInitialData();
  Task<void> CheckBackToSchoolQuests();
  Task<void> StoreRewardsAndTarget();
  Task<void> RefreshMenu();
  Task<void> ShowPrompts();
  Task<void> UpdateBadges();
  Task<void> ClearStaleSpellingAssignment();
  Task<void> DrawPath();
  Task<void> ShowStreakNews();
  Task<void> SaveStudentAndRefreshMessage();
  Task<void> ResetQuarterOfWords();
  Task<void> ShowRemainingMessages();
  Task<void> NotifyHostPage();              // tells the page around the app
  Task<void> FetchSpeechOfNextExercises();  // SpeechOfNextExercises.cpp

  void RecalculateWeeklyStars();
  void StoreInitialDataSnapshot();
  void ShowChallengeCard(const std::string& badgeFamily, const Json& progress);
  void ShowDebugLabels();
  void SetCountryIfMissing();
  Task<void> ShowWinterMessage();
  void ShowAppCompletion();
  void WarnIfClockIsWrong();
};
