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

class ZoneLoad : public Component {
 public:
  using StartData = std::shared_ptr<const InitialData::Data>;

  Ref<ILearningZone> zone;
  Ref<View> loadingView;  // shown until there's a path
  Ref<Text> loadingText;
  Ref<ChallengeProgress> challengeProgress;
  Ref<Text> testGroupLabel, buildDateLabel;  // for developers

  StartData startData;  // for the current load; null if offline or for a guest

  Task<void> Load();

  FIELDS(zone, loadingView, loadingText, challengeProgress, testGroupLabel, buildDateLabel)

 private:
  struct LoadingSign;
  int loads = 0;

  // --- The steps
  Task<void> TakeMissedWork();
  Task<void> GetStartData();
  Task<void> CheckReassessment();
  Task<void> ApplyStartData();
  Task<void> CheckQuests();
  Task<void> StoreRewardsAndTarget();
  Task<void> RefreshMenu();
  Task<void> ShowPrompts();
  Task<void> UpdateBadges();
  Task<void> TidySpellingAssignment();
  Task<void> DrawPath();
  Task<void> TellStreakNews();
  Task<void> SaveAndRefreshMessage();
  Task<void> ShowLastMessages();
  Task<void> TellPage();                    // tells the page around the app
  Task<void> FetchSpeechOfNextExercises();  // SpeechOfNextExercises.cpp

  void CountStarsOfTheWeek();
  void KeepStartData();
  void ShowChallengeCard(const std::string& family, const Json& progress);
  void ChooseCountry();
  Task<void> ShowWinterMessage();
  void CheckClock();
};
