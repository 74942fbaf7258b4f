// The learning zone of the main menu. Adds the following to the path: a tour on the first visit, the daily limit of
// stars, adding assignments, questions after signing in, and a daily check for new content.
#pragma once

#include "learningzone/ILearningZone.h"
#include "learningzone/assignments/LZAddAssignment.h"
#include "scheduling/tables/TablesSelection.h"
#include "settings/UpdateDatabase.h"
#include "settings/parent/LinkParentAccountModal.h"
#include "ui/adultcheck/ParentalGate.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/dialogs/YesOrNoPopup.h"
#include "ui/tours/Walkthrough.h"

struct ChallengeSeason;

class LearningZone : public ILearningZone {
 public:
  Ref<Walkthrough> walkthrough;
  Ref<PinModalManager> pinModalManager;
  Ref<ParentalGate> parentalGate;
  Ref<YesOrNoPopup> yesOrNoPopup;
  Ref<ChoiceModal> noticeModal;
  Ref<LZAddAssignment> addAssignmentPopup;
  OptionalRef<LinkParentAccountModal> linkParentAccountModal;
  OptionalRef<UpdateDatabase> updateDatabase;
  OptionalRef<TablesSelectionModal> tablesSelection;

  bool DisplayHealthyUsageLimitDialogueIfRequired() override;
  Task<void> OverrideHealthyUsage();  // lets the child keep working today, despite the limit

  void DisplayAddAssignmentModal() override;
  void OpenAddAssignments();
  void ShowAssignmentAddedTodayModal();

  // After signing in
  void ShowLinkParentProfilePopup(std::optional<int> currentHourOverride = {}) override;
  void ShowCreateStudentProfilePopup() override;

  Task<bool> FetchWorkOfOtherDevices() override;
  Task<void> CheckForQuestionUpdates() override;
  Task<void> RefreshMainMenuButtons() override;
  bool CanShowMessages() const override;
  void ShowTablesSelection();
  Task<void> LoadCalibrationLearningZone();

  // --- Tours (ZoneWalkthroughs.cpp)
  Task<void> ShowRequiredWalkthroughs() override;
  void ShowStreakSaverWalkthroughIfRequired() override;
  void DismissActiveWalkthrough() override;

  // --- Seasonal challenges (SeasonalMessages.cpp)
  Task<void> ShowSeasonalChallengeMessage() override;
  Task<void> CheckBackToSchoolQuestProgress(std::string monthOfBTSBadge) override;  // "january" or "september"

  void Awake() override;
  void Start() override;

  FIELDS(walkthrough, pinModalManager, parentalGate, yesOrNoPopup, noticeModal, addAssignmentPopup,
         linkParentAccountModal, updateDatabase, tablesSelection)
  ACTIONS(ShowTablesSelection, LoadCalibrationLearningZone)

 private:
  Vec2 lastPointerPosition;
  bool hasOfferedParentLink = false;
  static inline int64_t lastFetchTime =
      0;  // for FetchWorkOfOtherDevices; static, because an exercise destroys this object

  bool IsDialogOpen() const;
  bool HasPointerMoved();
  bool TryBeginFetch();
  Task<void> KeepPathUpToDate();
  Task<bool> FetchPlansOfGrownUps();
  void ShowChallengeCompleted(const ChallengeSeason& season);
  void InviteToChallenge(const ChallengeSeason& season);
  void OpenChallengeRegistration();
  void OpenParentDetails();

  void ShowLearningZoneWalkthrough();
  void ShowTargetGaugeStep();
  Task<void> ShowMenuStepAfterTarget();
  Task<void> DismissStepWhenDialogOpens();
  Task<void> DismissStepWhenTargetCloses();
  void AddButtonStep(WalkthroughItem step, Ref<SceneObject> highlighted, float pulseScale, Callback<> onComplete);
};
