#include "learningzone/path/LZUpcomingExercise.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/tweens/Tween.h"
#include "engine/values/DateTime.h"
#include "flow/menu/MainMenuNavigation.h"
#include "learningzone/ILearningZone.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/StreakManager.h"

COMPONENT(LZUpcomingExercise)

// --- The node

void LZUpcomingExercise::Awake() {
  if (!BrandColor::exerciseColors.contains(exercise.Name())) return;  // keep the colours from the layout
  const BrandColor::ExerciseColors colours = BrandColor::GetExerciseColors(exercise.Name());
  if (border) border->SetColor(colours.primary);
  if (edge) edge->SetColor(BrandColor::SetShade(colours.primary, 0.25f));
  if (fill) fill->SetColor(colours.secondary);
}

Task<void> LZUpcomingExercise::Initialise(Ref<ILearningZone> learningZone, Ref<OkPopup> okPopup) {
  this->learningZone = learningZone;
  this->okPopup = okPopup;
  SetTodayDecorationVisible(true);
  SetShadowEnabled(true);
  Tweens::ScaleTo(*object, 1.05f, 0.4f).Loop(-1, true);
  if (exercise == ExerciseNames::xADay && xADayLabel) {
    const int questions = co_await Util::GetNumberOfQuestionsInXADay();
    xADayLabel->SetText(std::to_string(questions));
    if (caption) caption->SetText(fmt::format("{}-{}", questions, Terms::labelADay()));
  }
}

void LZUpcomingExercise::SetTodayDecorationVisible(bool on) {
  if (todayDecoration) todayDecoration->SetActive(on);
  if (caption) caption->object->SetActive(on);
}

void LZUpcomingExercise::SetShadowEnabled(bool on) {
  if (shadow) shadow->SetEnabled(on);
}

Color LZUpcomingExercise::BorderColour() const { return border ? border->GetColor() : Color(1, 1, 1, 1); }

void LZUpcomingExercise::SetBorderColour(const Color& colour) {
  if (border) border->SetColor(colour);
}

// --- A tap

// Returns true if the child did something else while we waited for the backend: tapped another exercise, or opened the
// menu, perhaps to sign out. Then this exercise mustn't open. It also mustn't change SceneParameters::conceptId, which
// the other exercise may need.
static bool HasLeftZone(const ILearningZone& zone) {
  const auto menu = zone.object->GetInParents<MainMenuNavigation>();
  return SceneParameters::sceneLoading || !zone.object->IsActive() || (menu && menu->drawer->IsShown());
}

Task<void> LZUpcomingExercise::OnPress() {
  if (!learningZone) co_return;
  const bool needsStartData = exercise != ExerciseNames::assessment && exercise != ExerciseNames::addedExtra;
  if (needsStartData && learningZone->initialData->data && UserManager::HasAccount())
    co_await learningZone->initialData->Refresh();
  if (HasLeftZone(*learningZone)) co_return;
  if (learningZone->DisplayHealthyUsageLimitDialogueIfRequired()) co_return;

  const bool placementIsDone = CurrentStateManager::IsAssessmentDone();
  if (exercise == ExerciseNames::assessment || (exercise == ExerciseNames::learn && !placementIsDone)) {
    co_await StartPlacement();
  } else if (exercise == ExerciseNames::learn) {
    if (!co_await MustDoAssignmentsFirst()) LoadIntro("learn");
  } else if (exercise == ExerciseNames::challenge) {
    if (co_await MustDoAssignmentsFirst()) co_return;
    SceneParameters::LoadScene("SixtySecondChallenge",
                               {.isYesterdaysWork = StreakManager::IsYesterdaysWork(), .showLoadingIndicator = false});
  } else if (exercise == ExerciseNames::addAnExtra) {
    learningZone->DisplayAddAssignmentModal();
  } else if (exercise == ExerciseNames::addedExtra) {
    co_await StartAssignment();
  } else if (exercise == ExerciseNames::words) {
    LoadIntro("words", 0, {}, "PracticeTest");
  } else if (exercise == ExerciseNames::powerUp || exercise == ExerciseNames::newThisWeek) {
    co_await LoadIntroOrConcept(exercise, SceneParameters::conceptId, SceneParameters::assignmentId, "");
  } else {
    LoadIntro(exercise);
  }
}

Task<bool> LZUpcomingExercise::MustDoAssignmentsFirst() {
  if (co_await learningZone->learningZoneManager->GetNumberOfAssignments(true) < 1) co_return false;
  okPopup->ShowPopup({.title = Terms::labelError(),
                      .message = Terms::messageMustCompleteAssignmentsFirst(),
                      .position = object->PositionInWorldUnits()});
  okPopup->object->SetLocalPosition({});
  co_return true;
}

// Sends the date of birth to the backend before the placement, which starts from the child's age.
Task<void> LZUpcomingExercise::StartPlacement() {
  const int64_t birth = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  if (exercise == ExerciseNames::assessment && birth != 0 && UserManager::student) {
    const std::string date = Culture::Invariant().FormatDate(FromUnixSeconds(birth), "yyyy-MM-dd");
    if (UserManager::HasAccount()) {
      co_await NetworkManager::Instance->UpdateMySettings(UserManager::student->id, UserManager::student->api_token,
                                                          {.date_of_birth = date});
    }
    if (UserManager::student) UserManager::student->date_of_birth = date;
    if (HasLeftZone(*learningZone)) co_return;
  }
  if (CurrentStateManager::GetAssessmentData()) LoadIntro(exercise);
  else learningZone->DisplayBaselineIntroductionModal();
}

// In spelling, continues the assignment that the child has started. Otherwise, the child chooses one.
Task<void> LZUpcomingExercise::StartAssignment() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Assignment");
  const int concept_ = CurrentStateManager::GetJsonProperty(StateKeys::currentAddedExtraId);
  if (concept_ < 1 || !BuildSettings::IsCurrentProduct(Constants::SPELL) || !UserManager::student) {
    co_return co_await learningZone->OpenAssignments();
  }
  const std::vector<AddedExtra> assignments = co_await QuestionDAO::Instance->GetAssignments(UserManager::student->id);
  const bool isKnown = (co_await QuestionDAO::Instance->GetConceptFromId(concept_)).has_value();
  auto assignment = std::ranges::find(assignments, concept_, &AddedExtra::concept_id);
  if (!isKnown || assignment == assignments.end()) {
    CurrentStateManager::RemoveJsonProperty(StateKeys::currentAddedExtraId);
    co_return co_await learningZone->OpenAssignments();
  }
  co_await LoadIntroOrConcept(assignment->concept_ ? ExerciseNames::customAddedExtra : ExerciseNames::addedExtra,
                              concept_, assignment->id, "PracticeTest");
}

// --- Opening the exercise

void LZUpcomingExercise::LoadIntro(ExerciseKind exercise, int conceptId, std::optional<int> assignmentId,
                                   const std::string& viewToShow) {
  SceneParameters::LoadScene("ExerciseIntro", {.conceptId = conceptId,
                                               .exercise = exercise,
                                               .viewToShow = viewToShow,
                                               .assignmentId = assignmentId,
                                               .showLoadingIndicator = false});
}

Task<void> LZUpcomingExercise::LoadIntroOrConcept(ExerciseKind exercise, int conceptId, std::optional<int> assignmentId,
                                                  std::string viewToShow) {
  auto scheduled = co_await QuestionSchedulerManager::GetScheduledExerciseData(exercise);
  const int concept_ = conceptId != 0 ? conceptId : SceneParameters::conceptId;
  if (!co_await QuestionSchedulerManager::IsScrollingConcept(concept_)) {
    co_return LoadIntro(exercise, concept_, assignmentId, viewToShow);
  }
  SceneParameters::LoadScene("ScrollingConceptExplanation", {.questions = scheduled.questions,
                                                             .isYesterdaysWork = StreakManager::IsYesterdaysWork(),
                                                             .conceptId = concept_,
                                                             .exercise = exercise,
                                                             .assignmentId = assignmentId});
}
