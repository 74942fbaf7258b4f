// The child's main screen: the path of finished work, and after it today's exercises. `OnLoad` fills it, and
// `RedrawExercises` draws the path again after something has changed. What a node does when it is tapped:
// LZUpcomingExercise.h.
//
// Positions are canvas units of `displayedExercises`, whose origin is the left end of the path at half the height of
// `buttonSafeArea`. A node's row is its distance below that.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/View.h"
#include "flow/menu/MainMenuView.h"
#include "flow/session/InitialData.h"
#include "learningzone/LearningZoneTheme.h"
#include "learningzone/assignments/LZAssignmentSelector.h"
#include "learningzone/panels/ChallengeProgress.h"
#include "learningzone/panels/LZMessageManager.h"
#include "learningzone/panels/LZTargetTab.h"
#include "learningzone/panels/StreakSaverModal.h"
#include "learningzone/path/LearningZoneActivity.h"
#include "learningzone/path/UpcomingExerciseModal.h"
#include "learningzone/placement/BaselineIntroductionPopup.h"
#include "learningzone/placement/CalibrationConfidence.h"
#include "learningzone/placement/CalibrationDateOfBirth.h"
#include "scheduling/tables/TablesCalibrationDifficulty.h"
#include "scheduling/today/LearningZoneManager.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/dialogs/OkPopup.h"

class ILearningZone : public MainMenuView {
 public:
  // --- One node of each kind, hidden: the path is made of copies
  Ref<SceneObject> NTWButton, XADayButton, addAssignmentButton, addedAssignmentButton, assessmentButton, baselineButton,
      challengeButton, learnButton, powerUpButton, reviseButton, startButton, trickyButton, wordsButton;
  Ref<SceneObject> dateLine;                       // begins a day
  Ref<SceneObject> dashedLineRendererSceneObject;  // leads to one of today's nodes

  // --- The path
  Ref<ScrollView> scrollView;
  Ref<View> scrollViewContent;
  Ref<SceneObject> displayedExercises, lineRenderersContainer, buttonSafeArea;
  Ref<SceneObject> addAssignmentButtonPosition;
  Ref<Line> lineRenderer;  // through the finished nodes
  Ref<SceneObject> touchStopper;
  Ref<View> loadingView;  // until there is a path
  Ref<Text> loadingText;
  Ref<Group> messageArea;  // beside today's nodes
  Ref<Image> backgroundLayer;
  Ref<AudioSource> buttonClick;
  Ref<Text> testGroupLabel, buildDateLabel;  // for developers
  Ref<SceneObject> targetOverviewButton;
  Ref<Text> subjectText;
  Ref<Image> loadingPicture;

  // --- Dialogs
  Ref<OkPopup> okPopup;
  Ref<ChoiceModal> choiceModal;
  Ref<LearningZonePopup> previousExerciseRecordPopup;
  Ref<UpcomingExerciseModal> upcomingExerciseModal;
  Ref<BaselineIntroductionPopup> baselineIntroPopup;
  Ref<CalibrationDateOfBirth> calibrationDateOfBirthPopup;
  Ref<CalibrationConfidence> calibrationConfidencePopup;
  Ref<TablesCalibrationDifficulty> calibrationDifficultyTablesPopup;
  Ref<StreakSaverModal> streakSaverModal;
  Ref<LZTargetTab> targetOverviewPopup;
  Ref<LZAssignmentSelector> addedAssignmentPopup;
  Ref<ChallengeProgress> challengeProgress;

  // --- State
  Ref<InitialData> initialData;
  Ref<LearningZoneManager> learningZoneManager;  // which exercises are offered
  LearningZoneThemeManager learningZoneThemeManager;
  std::vector<Ref<SceneObject>> completedExercises;  // the newest last
  std::vector<Ref<SceneObject>> availableExercises;  // today's nodes
  bool sceneLoaded = false;                          // a load has come to its end
  int64_t dayOfLoad = 0;
  std::string AssessmentUuid;  // of the placement that the child is entering

  // --- Loading (ZoneLoad.cpp). A newer load ends the one that is running.
  Task<void> OnLoad() override;

  // --- Drawing. A newer redraw ends the one that is running.
  Task<void> RedrawExercises();                                       // NextExercises.cpp
  void OnValueChange(Vec2 position);                                  // the path was scrolled
  Task<void> GetAssignments();                                        // Assignments.cpp: from the backend
  Task<void> InsertAssignments(std::vector<AddedExtra> assignments);  // the device keeps these

  // --- The way into the placement (PlacementStart.cpp): introduction, birth date, confidence, first question
  void DisplayBaselineIntroductionModal();
  Task<void> DisplayPreAssessmentModal(bool requireDifficulty);
  void ShowCalibrationDifficulty();
  Task<void> StartCalibration();

  // --- For buttons and nodes
  void ShowTargetOverviewPopup();
  Task<void> OpenAssignments();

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

  void Awake() override;

  FIELDS(NTWButton, XADayButton, addAssignmentButton, addedAssignmentButton, assessmentButton, baselineButton,
         challengeButton, learnButton, powerUpButton, reviseButton, startButton, trickyButton, wordsButton, dateLine,
         dashedLineRendererSceneObject, scrollView, scrollViewContent, displayedExercises, lineRenderersContainer,
         buttonSafeArea, addAssignmentButtonPosition, lineRenderer, touchStopper, loadingView, loadingText, messageArea,
         backgroundLayer, buttonClick, testGroupLabel, buildDateLabel, targetOverviewButton, subjectText,
         loadingPicture, okPopup, choiceModal, previousExerciseRecordPopup, upcomingExerciseModal, baselineIntroPopup,
         calibrationDateOfBirthPopup, calibrationConfidencePopup, calibrationDifficultyTablesPopup, streakSaverModal,
         targetOverviewPopup, addedAssignmentPopup, challengeProgress, initialData, learningZoneManager)
  ACTIONS(ShowTargetOverviewPopup, OpenAssignments, OnValueChange)

 private:
  // --- The steps of a load
  using StartData = std::shared_ptr<const InitialData::Data>;
  StartData startData;  // of this load; null: offline, or a guest
  struct LoadingSign;
  int loads = 0;
  bool updatedAssignments = false;  // during this load

  Task<void> TakeMissedWork();
  Task<void> GetStartData();
  Task<void> CheckReassessment();
  Task<void> ApplyStartData();
  Task<void> CheckQuests();
  Task<void> StoreRewardsAndTarget();
  Task<void> ShowPrompts();
  Task<void> UpdateBadges();
  Task<void> TidySpellingAssignment();
  Task<void> ShowStreakSaver();
  Task<void> SaveAndRefreshMessage();
  Task<void> ShowLastMessages();
  Task<void> TellPage();  // around the app
  Task<void> FetchSpeechOfNextExercises();

  void KeepStartData();
  void ShowChallengeCard(const std::string& family, const Json& progress);
  void ChooseCountry();
  Task<void> ShowWinterMessage();
  void TellOfEarnedSaver();
  void AskToKeepStreak();
  void TellOfLostStreak();
  void CheckClock();
  Task<void> ShowMessage(std::string title, std::string message);

  // --- The placement is repeated (Reassessment.cpp)
  Task<bool> ReportFinishedPlacement(bool inReassessment);
  Task<bool> EnterPlacementAfterLongAbsence();
  Task<bool> SetReassessment(bool enter, std::optional<Decimal> kelvraAge, std::optional<std::string> uuid);
  void UpdateAssessmentJsonPropertiesFromInitialData(const InitialData::Data& data);
  Task<void> ContinueCalibration(bool requireDifficulty);

  // --- Drawing
  using Rows = std::vector<float>;  // four distances below the middle, the lowest row first
  struct RedrawEnd;
  int redraws = 0;
  float buttonPadding = 0;  // from one finished node to the next
  float xAxis = 0;          // of the next one
  std::vector<Vec2> lineRenderPositions;
  Ref<SceneObject> addAssignmentButtonSceneObject, backgroundAnimation;
  float pastPositionForBackgroundAnimation = 0;
  Tween scrolling;  // to today's nodes

  void SetLearningZoneTheme();  // ZoneTheme.cpp
  void ColourLines(const LearningZoneTheme& theme);
  void ColourBackground(const LearningZoneTheme& theme);

  static Ref<SceneObject> Copy(const Ref<SceneObject>& pattern, const Ref<SceneObject>& into);
  Rows SetUpPositions();  // CompletedPath.cpp
  Task<std::vector<Concept>> GetTopicsOfWork();
  void DrawPreviousExercises(const std::vector<Concept>& topics, const Rows& rows);
  void AddDay(const Json& day, const std::vector<Concept>& topics);
  Ref<SceneObject> AddCompletedExercise(const Json& exercise, const Json& day, const std::vector<Concept>& topics);
  void AddCompletedExercisesToScreen(const std::vector<Ref<SceneObject>>& nodes, const Rows& rows);

  Task<std::vector<Ref<SceneObject>>> GetNextAvailableExercises();
  void AddAvailableExercisesToScreen(const std::vector<Ref<SceneObject>>& patterns, const Rows& rows);
  void AddDots(Vec2 from, Vec2 to);
  void PositionAddAssignmentButton(bool didLearningZoneScroll);
  void ScrollToNextExercises();
  Task<void> FinishRedraw(bool scrolled);
};
