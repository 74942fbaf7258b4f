// The child's main screen, as its nodes and dialogs see it. Each matter is a component of its own beside it:
//
//   ZoneLoad         what happens when the screen opens
//   LearningPath     finished work, and after it today's exercises
//   ZonePlacement    the way into the placement
//   ZoneAssignments  work that a grown-up has set
//   ZoneTheme        the product's look
//   StreakNews       what is told about streaks and their savers
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "flow/menu/MainMenuView.h"
#include "flow/session/InitialData.h"
#include "learningzone/ZoneLoad.h"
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
  Ref<ZoneLoad> load;
  Ref<LearningPath> learningPath;
  Ref<ZonePlacement> placement;
  Ref<ZoneAssignments> assignments;
  Ref<ZoneTheme> theme;
  Ref<StreakNews> streakNews;

  // --- What several of them use
  Ref<InitialData> initialData;
  Ref<LearningZoneManager> learningZoneManager;  // which exercises are offered
  Ref<SceneObject> targetOverviewButton;
  Ref<AudioSource> buttonClick;
  Ref<OkPopup> okPopup;
  Ref<ChoiceModal> choiceModal;
  Ref<StreakSaverModal> streakSaverModal;
  Ref<LZTargetTab> targetOverviewPopup;
  Ref<LZAssignmentSelector> addedAssignmentPopup;

  // --- What is on the screen
  bool sceneLoaded = false;  // a load has come to its end
  int64_t dayOfLoad = 0;
  std::vector<Ref<SceneObject>> completedExercises;  // the newest last
  std::vector<Ref<SceneObject>> availableExercises;  // today's nodes

  // --- What nodes and dialogs ask of its parts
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
  Task<void> ShowMessage(std::string title, std::string message);  // as soon as news can be told

  // --- What the screen adds (LearningZone.h)
  virtual bool DisplayHealthyUsageLimitDialogueIfRequired() = 0;  // true: an adult has to allow more first
  virtual void DisplayAddAssignmentModal() = 0;
  virtual void ShowLinkParentProfilePopup(std::optional<int> currentHourOverride = {}) = 0;
  virtual Task<void> ShowSeasonalChallengeMessage() = 0;
  virtual Task<void> CheckBackToSchoolQuestProgress(std::string month) = 0;
  virtual Task<bool> TakeWorkOfOthers() = 0;  // what the backend has from other apps and devices; true: something new
  virtual Task<void> CheckForQuestionUpdates() = 0;
  virtual Task<void> RefreshMainMenuButtons() = 0;
  virtual void DismissActiveWalkthrough() = 0;
  virtual void ShowCreateStudentProfilePopup() = 0;
  virtual Task<void> ShowRequiredWalkthroughs() = 0;
  virtual void ShowStreakSaverWalkthroughIfRequired() = 0;

  // The news of a streak comes with the load. All else that a child is told waits until this is true, so that one comes
  // after the other.
  virtual bool CanTellNews() const = 0;

  FIELDS(load, learningPath, placement, assignments, theme, streakNews, initialData, learningZoneManager,
         targetOverviewButton, buttonClick, okPopup, choiceModal, streakSaverModal, targetOverviewPopup,
         addedAssignmentPopup)
  ACTIONS(ShowTargetOverviewPopup, OpenAssignments)
};
