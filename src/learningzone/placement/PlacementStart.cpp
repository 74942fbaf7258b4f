// Leads from the placement's node on the path to its first question.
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
  const bool wasShown = CurrentStateManager::GetJsonProperty("baselineIntroductionShown", productSection, false);
  const bool hasIntroduction = !BuildSettings::IsCurrentProduct(Constants::TABLES);
  if (wasShown || !hasIntroduction) {
    DisplayPreAssessmentModal(/*requireDifficulty=*/true);
    return;
  }
  auto goOn = [this] { DisplayPreAssessmentModal(/*requireDifficulty=*/true); };
  baselineIntroPopup->ShowPopup({.primaryButtonText = Terms::labelLetsGo(),
                                 .primaryButtonImageRight = GenericButton::ButtonImage::Arrow,
                                 .primaryButtonOnClick = {this, goOn}});
}

// Asks for the date of birth if it's missing or can't be right. A school's list may have the teacher's own date of
// birth, or the day on which the list was typed. The placement would then start years above or below the child's level.
Task<void> ZonePlacement::DisplayPreAssessmentModal(bool requireDifficulty) {
  const std::optional<DateTime> dateOfBirth = ParseDateTime(CurrentStateManager::GetDateOfBirthString().value_or(""));
  const bool isPlausible = dateOfBirth && calibrationDateOfBirthPopup->dateOfBirthPicker->IsSelectable(*dateOfBirth);
  if (isPlausible) {
    co_await ContinueCalibration(requireDifficulty);
  } else {
    calibrationDateOfBirthPopup->continueCalibration = {this, [=, this] { ContinueCalibration(requireDifficulty); }};
    calibrationDateOfBirthPopup->Show();
  }
}

Task<void> ZonePlacement::ContinueCalibration(bool askForDifficulty) {
  if (askForDifficulty) ShowCalibrationDifficulty();
  else co_await zone->OnLoad();
}

void ZonePlacement::ShowCalibrationDifficulty() {
  calibrationDateOfBirthPopup->ClosePopup(false);
  if (!BuildSettings::IsCurrentProduct(Constants::TABLES)) return calibrationConfidencePopup->Show();
  calibrationDifficultyTablesPopup->onFirstRating = {this, [this] { StartCalibration(); }};
  calibrationDifficultyTablesPopup->Show(/*recalibration=*/false);
}

// --- The first question

// Looks in the child's account, and then in what was typed during the sign-up.
static std::optional<DateTime> FindDateOfBirth() {
  std::string text = UserManager::student ? UserManager::student->date_of_birth : "";
  if (text.empty()) text = StoredSettings::GetText("ChildDateOfBirth");
  return ParseDateTimeExact(text, "yyyy-MM-dd");
}

// If the child's document has no date of birth yet, adds it.
static void StoreDateOfBirthIfMissing() {
  const bool isStored = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth) != 0;
  if (isStored) return;
  const std::optional<DateTime> date = FindDateOfBirth();
  if (date) CurrentStateManager::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(*date));
}

static Decimal AgeForPlacement() {
  const int64_t storedBirth = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  const int64_t yesterday = Days::TodayStart() - Days::length;
  const int64_t birth = storedBirth != 0 ? storedBirth : yesterday;  // if it's unknown, begin with the easiest concepts
  const Decimal daysPerYear(365.242199);
  const Decimal seconds = Days::TodayStart() - birth;
  return (seconds / Days::length / daysPerYear).Round(2);
}

namespace {

// Shows the loading overlay. If `sceneFollows` is true, it stays until the next scene hides it.
struct ScopedPlacementOverlay {
  bool sceneFollows = false;
  ScopedPlacementOverlay() {
    if (LoadingIndicator::Instance)
      LoadingIndicator::Instance->Show({}, false, LoadingIndicator::GetDefaultQuestionLoadingMessages());
  }
  ~ScopedPlacementOverlay() {
    if (!sceneFollows && LoadingIndicator::Instance) LoadingIndicator::Instance->Hide();
  }
};

}  // namespace

Task<void> ZonePlacement::StartCalibration() {
  calibrationConfidencePopup->ClosePopup(/*animate=*/false);
  ScopedPlacementOverlay cover;
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) {
    cover.sceneFollows = true;
    co_return SceneParameters::LoadScene("ExerciseIntro", {.exercise = ExerciseNames::learn});
  }

  // The child may have finished the test on another device while the introduction was open here.
  if (CurrentStateManager::IsAssessmentDone()) co_return;

  StoreDateOfBirthIfMissing();
  const int confidence = int(StoredSettings::GetNumber("CalibrationDifficulty", 3));
  const std::optional<Question> firstQuestion =
      co_await AssessmentManager::StartAssessment(AgeForPlacement(), confidence, AssessmentUuid);
  if (!firstQuestion) co_return;

  cover.sceneFollows = true;
  SceneParameters::questions = AssessmentManager::MakeIterationQuestions(*firstQuestion);
  SceneParameters::exercise = ExerciseNames::assessment;
  SceneParameters::isYesterdaysWork = StreakManager::IsYesterdaysWork();
  UserManager::SaveStudentSoon();  // keeps what the child has told us, in case they leave during the first round
  SceneParameters::LoadSceneWithExistingParameters("Questions");
}
