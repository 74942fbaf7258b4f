// The interface of the child's main screen, for its nodes and dialogs. Components on the same object do most of the
// work:
//
//   ZoneLoader       what happens when the screen opens
//   LearningPath     finished work, followed by today's exercises
//   ZonePlacement    starts the placement
//   ZoneAssignments  work that a grown-up has set
//   ZoneTheme        the product's look
//   StreakNews       news about streaks and streak savers
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "flow/menu/MainMenuView.h"
#include "flow/session/InitialData.h"
#include "learningzone/ZoneLoader.h"
#include "learningzone/ZoneTheme.h"
#include "learningzone/assignments/LZAssignmentSelector.h"
#include "learningzone/assignments/ZoneAssignments.h"
#include "learningzone/panels/LZTargetTab.h"
#include "learningzone/panels/StreakNews.h"
#include "learningzone/path/LearningPath.h"
#include "learningzone/placement/ZonePlacement.h"
#include "scheduling/today/LearningZoneManager.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/dialogs/OkPopup.h"

class ILearningZone : public MainMenuView {
 public:
  Ref<ZoneLoader> load;
  Ref<LearningPath> learningPath;
  Ref<ZonePlacement> placement;
  Ref<ZoneAssignments> assignments;
  Ref<ZoneTheme> theme;
  Ref<StreakNews> streakNews;

  // --- Shared by these components
  Ref<InitialData> initialData;
  Ref<LearningZoneManager> learningZoneManager;  // decides which exercises are offered
  Ref<SceneObject> targetOverviewButton;
  Ref<AudioSource> buttonClick;
  Ref<OkPopup> okPopup;
  Ref<ChoiceModal> choiceModal;
  Ref<StreakSaverModal> streakSaverModal;
  Ref<LZTargetTab> targetOverviewPopup;
  Ref<LZAssignmentSelector> addedAssignmentPopup;

  // --- What is on the screen
  bool sceneLoaded = false;  // a load has finished
  int64_t dayOfLoad = 0;
  std::vector<Ref<SceneObject>> completedExercises;  // the newest last
  std::vector<Ref<SceneObject>> availableExercises;  // today's nodes

  // --- Shortcuts to the components, for nodes and dialogs
  Task<void> OnLoad() override { return load->Load(); }
  Task<void> RedrawExercises() { return learningPath->RedrawExercises(); }
  Task<void> GetAssignments() { return assignments->GetAssignments(); }
  Task<void> InsertAssignments(std::vector<AddedExtra> given) { return assignments->InsertAssignments(given); }
  void DisplayBaselineIntroductionModal() { placement->DisplayBaselineIntroductionModal(); }
  Task<void> DisplayPreAssessmentModal(bool difficulty) { return placement->DisplayPreAssessmentModal(difficulty); }
  void ShowCalibrationDifficulty() { placement->ShowCalibrationDifficulty(); }
  Task<void> StartCalibration() { return placement->StartCalibration(); }
  void UpdateAssessmentJsonPropertiesFromInitialData(const InitialData::Data& data) {
    placement->UpdateAssessmentJsonPropertiesFromInitialData(data);
  }
  void ShowTargetOverviewPopup();
  Task<void> OpenAssignments();
  Task<void> ShowMessageWhenPossible(std::string title, std::string message);  // waits for CanShowMessages

  // --- Implemented by LearningZone
  virtual bool DisplayHealthyUsageLimitDialogueIfRequired() = 0;  // true if an adult must first allow more work today
  virtual void DisplayAddAssignmentModal() = 0;
  virtual void ShowLinkParentProfilePopup(std::optional<int> currentHourOverride = {}) = 0;
  virtual Task<void> ShowSeasonalChallengeMessage() = 0;
  virtual Task<void> CheckBackToSchoolQuestProgress(std::string month) = 0;
  virtual Task<bool> FetchWorkOfOtherDevices() = 0;  // loads work from other apps and devices; true if there was any
  virtual Task<void> CheckForQuestionUpdates() = 0;
  virtual Task<void> RefreshMainMenuButtons() = 0;
  virtual void DismissActiveWalkthrough() = 0;
  virtual void ShowCreateStudentProfilePopup() = 0;
  virtual Task<void> ShowRequiredWalkthroughs() = 0;
  virtual void ShowStreakSaverWalkthroughIfRequired() = 0;

  // Returns true if the screen is free for a message. Messages that appear by themselves wait for this, so that they
  // come one after the other. The exceptions are questions after signing in and news about the streak, which are part
  // of the load.
  virtual bool CanShowMessages() const = 0;

  FIELDS(load, learningPath, placement, assignments, theme, streakNews, initialData, learningZoneManager,
         targetOverviewButton, buttonClick, okPopup, choiceModal, streakSaverModal, targetOverviewPopup,
         addedAssignmentPopup)
  ACTIONS(ShowTargetOverviewPopup, OpenAssignments)
};
