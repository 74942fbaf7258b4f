#include "learningzone/path/LearningZoneActivity.h"

#include "learningzone/ILearningZone.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/WorkRecordManager.h"

COMPONENT(LearningZoneActivity)
COMPONENT(LearningZonePopup)

void LearningZoneActivity::Start() {
  const bool isXADay = activityType == WorkRecordManager::GetExerciseId("xADay");
  const Ref<Text> label = object->GetInSubtree<Text>();
  if (isXADay && label) label->SetText(std::to_string(xADayValue));

  const Ref<Button> button = object->GetInSubtree<Button>();
  button->onClick.RemoveAllListeners();
  button->onClick.ClearLayoutActions();
  button->onClick.Add(this, [this] {
    ShowPopup();
    learningZone->buttonClick->Play();
  });
}

void LearningZoneActivity::ShowPopup() { popup->ShowPopup(*this); }

// --- The record of one exercise

std::string LearningZonePopup::FormatTime(int seconds) {
  if (seconds < 60) return Format(Terms::labelShortSeconds(), seconds);
  return Format(Terms::labelShortMinutes(), seconds / 60, seconds % 60);
}

// Returns "2nd Mar 2026", or "Mar 2nd 2026" in the US.
static std::string DateWithOrdinal(DateTime date) {
  const bool inUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  return FormatDateWithOrdinal(date, inUS ? "MMM d yyyy" : "d MMM yyyy");
}

void LearningZonePopup::ShowPopup(LearningZoneActivity& activity) {
  AnalyticsManager::LogEvent("completed_exercise_modal_show");
  const DateTime completionDate = ParseDateTime(activity.completionDate).value_or(earliestDateTime);
  completionDateText->SetText(DateWithOrdinal(completionDate));
  timeText->SetText(FormatTime(activity.time));

  if (instantiatedActivityIcon) Destroy(*instantiatedActivityIcon);
  instantiatedActivityIcon = Duplicate(*activity.object, activityIcon.Get());
  instantiatedActivityIcon->SetLocalPosition({});
  instantiatedActivityIcon->SetScale(activityIcon->Width() / instantiatedActivityIcon->Width());
  for (const Ref<Button>& button : instantiatedActivityIcon->GetAllInSubtree<Button>(true)) button->SetEnabled(false);

  const bool hasScore = activity.activityType != WorkRecordManager::GetExerciseId("assessment");
  accuracyRow->SetActive(hasScore);
  starsRow->SetActive(hasScore);
  accuracyText->SetText(fmt::format("{}%", std::lround(activity.accuracy)));
  starsText->SetText(std::to_string(activity.stars));
  ShowPopup({.title = activity.topicTitle.empty() ? activity.ActivityName : activity.topicTitle});
}

void LearningZonePopup::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  AnalyticsManager::LogEvent("completed_exercise_modal_close_button");
}

void LearningZonePopup::BackgroundPressed() {
  ChoiceModal::BackgroundPressed();
  AnalyticsManager::LogEvent("completed_exercise_modal_close_overlay");
}
