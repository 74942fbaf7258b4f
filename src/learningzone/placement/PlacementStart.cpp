// From the placement's node to its first question.
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "engine/storage/StoredSettings.h"
#include "flow/overlays/LoadingIndicator.h"
#include "learningzone/ILearningZone.h"
#include "localisation/Terms.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "state/progress/StreakManager.h"

COMPONENT(ZonePlacement)

// --- Introduction, birth date, confidence

void ZonePlacement::DisplayBaselineIntroductionModal() {
  const bool wasShown = CurrentStateManager::GetJsonProperty("baselineIntroductionShown", "versioned", false);
  if (BuildSettings::IsProduct(Constants::TABLES) || wasShown) {
    DisplayPreAssessmentModal(true);
    return;
  }
  baselineIntroPopup->ShowPopup({.primaryButtonText = Terms::labelLetsGo(),
                                 .primaryButtonImageRight = GenericButton::ButtonImage::Arrow,
                                 .primaryButtonOnClick = {this, [this] { DisplayPreAssessmentModal(true); }}});
}

// A school's list may hold the teacher's own birth date, or the day on which it was typed. The placement would begin
// years beside the child.
Task<void> ZonePlacement::DisplayPreAssessmentModal(bool requireDifficulty) {
  const std::optional<DateTime> born = ParseDateTime(CurrentStateManager::GetDateOfBirthString().value_or(""));
  if (!born || !calibrationDateOfBirthPopup->dateOfBirthPicker->Offers(*born)) {
    calibrationDateOfBirthPopup->continueCalibration = {this, [=, this] { ContinueCalibration(requireDifficulty); }};
    calibrationDateOfBirthPopup->Show();
  } else {
    co_await ContinueCalibration(requireDifficulty);
  }
}

Task<void> ZonePlacement::ContinueCalibration(bool requireDifficulty) {
  if (requireDifficulty) ShowCalibrationDifficulty();
  else co_await zone->OnLoad();
}

void ZonePlacement::ShowCalibrationDifficulty() {
  calibrationDateOfBirthPopup->ClosePopup(false);
  calibrationDifficultyTablesPopup->startCalibration = {this, [this] { StartCalibration(); }};
  if (BuildSettings::IsProduct(Constants::TABLES)) calibrationDifficultyTablesPopup->Show(false);
  else calibrationConfidencePopup->Show();
}

// --- The first question

// In unix seconds. An unknown one counts as yesterday, which is stored nowhere: the child would keep it.
static int64_t DateOfBirthForPlacement() {
  const int64_t known = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  if (known != 0) return known;
  std::string text = UserManager::student ? UserManager::student->date_of_birth : "";
  if (text.empty()) text = StoredSettings::GetText("ChildDateOfBirth");
  const std::optional<DateTime> date = ParseDateTimeExact(text, "yyyy-MM-dd");
  if (!date) return Days::TodayStart() - Days::length;
  CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(*date));
  return ToUnixSeconds(*date);
}

static Decimal AgeForPlacement() {
  return (Decimal(Days::TodayStart() - DateOfBirthForPlacement()) / Days::length / Decimal(365.242199)).Round(2);
}

namespace {

// Stays until the next scene takes it away; without one it goes.
struct PlacementCover {
  bool sceneFollows = false;
  PlacementCover() {
    if (LoadingIndicator::Instance)
      LoadingIndicator::Instance->Show({}, false, LoadingIndicator::GetDefaultQuestionLoadingMessages());
  }
  ~PlacementCover() {
    if (!sceneFollows && LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  }
};

}  // namespace

Task<void> ZonePlacement::StartCalibration() {
  calibrationConfidencePopup->ClosePopup(false);
  PlacementCover cover;
  if (BuildSettings::IsProduct(Constants::TABLES)) {
    cover.sceneFollows = true;
    co_return SceneParameters::LoadScene("ExerciseIntro", {.exercise = ExerciseNames::learn});
  }
  const int confidence = int(StoredSettings::GetNumber("CalibrationDifficulty", 3));
  const std::optional<Question> first =
      co_await AssessmentManager::StartAssessment(AgeForPlacement(), confidence, AssessmentUuid);
  if (!first) co_return;
  cover.sceneFollows = true;
  SceneParameters::questions = AssessmentManager::MakeIterationQuestions(*first);
  SceneParameters::exercise = ExerciseNames::assessment;
  SceneParameters::isYesterdaysWork = StreakManager::IsYesterdaysWork();
  UserManager::SaveStudentSoon();  // what the child has said of itself, should it leave in the first round
  SceneParameters::LoadSceneWithExistingParameters("Questions");
}
