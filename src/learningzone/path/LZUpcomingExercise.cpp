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
#include "state/progress/FinishedLesson.h"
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

  if (exercise == ExerciseNames::xADay && xADayLabel) co_await ShowQuestionCount();
}

Task<void> LZUpcomingExercise::ShowQuestionCount() {
  const int questionCount = co_await Util::GetNumberOfQuestionsInXADay();
  xADayLabel->SetText(std::to_string(questionCount));
  if (caption) caption->SetText(fmt::format("{}-{}", questionCount, Terms::labelADay()));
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
  const bool isMenuOpen = menu && menu->drawer->IsShown();
  return SceneParameters::sceneLoading || !zone.object->IsActive() || isMenuOpen;
}

Task<void> LZUpcomingExercise::OnPress() {
  if (!learningZone) co_return;
  const bool needsInitialData = exercise != ExerciseNames::assessment && exercise != ExerciseNames::addedExtra;
  if (needsInitialData && learningZone->initialData->data && UserManager::HasAccount())
    co_await learningZone->initialData->Refresh();
  if (HasLeftZone(*learningZone)) co_return;
  if (learningZone->DisplayHealthyUsageLimitDialogueIfRequired()) co_return;

  const bool needsPlacement = exercise == ExerciseNames::learn && !CurrentStateManager::IsAssessmentDone();
  if (exercise == ExerciseNames::assessment || needsPlacement) {
    co_await StartPlacement();
  } else if (exercise == ExerciseNames::learn || exercise == ExerciseNames::challenge) {
    co_await StartTablesExercise();
  } else if (exercise == ExerciseNames::addAnExtra) {
    learningZone->DisplayAddAssignmentModal();
  } else if (exercise == ExerciseNames::addedExtra) {
    co_await StartAssignment();
  } else if (exercise == ExerciseNames::words) {
    LoadIntro("words", 0, {}, "PracticeTest");
  } else if (exercise == ExerciseNames::powerUp || exercise == ExerciseNames::newThisWeek) {
    // Both are usually still empty. Then the exercise chooses the concept.
    co_await LoadIntroOrConcept(exercise, SceneParameters::conceptId, SceneParameters::assignmentId, "");
  } else {
    LoadIntro(exercise);
  }
}

// If there are assignments, tells the child to do these first.
Task<void> LZUpcomingExercise::StartTablesExercise() {
  const int assignmentCount = co_await learningZone->learningZoneManager->GetNumberOfAssignments(true);
  if (assignmentCount > 0) {
    okPopup->ShowPopup({.title = Terms::labelError(), .message = Terms::messageMustCompleteAssignmentsFirst()});
    okPopup->object->SetLocalPosition({});  // in the middle, wherever it was shown before
    co_return;
  }

  if (exercise == ExerciseNames::learn) {
    LoadIntro("learn");
  } else {
    SceneParameters::LoadScene("SixtySecondChallenge",
                               {.isYesterdaysWork = StreakManager::IsYesterdaysWork(), .showLoadingIndicator = false});
  }
}

Task<void> LZUpcomingExercise::SendDateOfBirth(std::string dateOfBirth) {
  if (UserManager::HasAccount()) {
    co_await NetworkManager::Instance->UpdateMySettings(UserManager::student->id, UserManager::student->api_token,
                                                        {.date_of_birth = dateOfBirth});
  }
  if (UserManager::student) UserManager::student->date_of_birth = dateOfBirth;
}

// Starts the placement, or the self-assessment in times tables.
Task<void> LZUpcomingExercise::StartPlacement() {
  const int64_t birth = CurrentStateManager::GetJsonProperty(StateKeys::dateOfBirth);
  const bool startsFromAge = exercise == ExerciseNames::assessment;  // the self-assessment doesn't
  if (startsFromAge && birth != 0 && UserManager::student) {
    co_await SendDateOfBirth(Culture::Invariant().FormatDate(FromUnixSeconds(birth), "yyyy-MM-dd"));
    if (HasLeftZone(*learningZone)) co_return;
  }

  const bool hasBegun = CurrentStateManager::GetAssessmentData().has_value();
  if (hasBegun) LoadIntro(exercise);
  else learningZone->DisplayBaselineIntroductionModal();
}

// In spelling, continues the assignment that the child has started. Otherwise, the child chooses one.
Task<void> LZUpcomingExercise::StartAssignment() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Assignment");
  const int startedConceptId = CurrentStateManager::GetJsonProperty(StateKeys::currentAddedExtraId);
  const bool canContinue =
      startedConceptId >= 1 && BuildSettings::IsCurrentProduct(Constants::SPELL) && UserManager::student;
  if (!canContinue) co_return co_await learningZone->OpenAssignments();

  const std::vector<AddedExtra> assignments = co_await QuestionDAO::Instance->GetAssignments(UserManager::student->id);
  const std::optional<Concept> startedConcept = co_await QuestionDAO::Instance->GetConceptFromId(startedConceptId);
  const auto assignment = std::ranges::find(assignments, startedConceptId, &AddedExtra::concept_id);
  if (!startedConcept || assignment == assignments.end()) {
    CurrentStateManager::RemoveJsonProperty(StateKeys::currentAddedExtraId);
    co_return co_await learningZone->OpenAssignments();
  }

  const bool isCustom = assignment->concept_.has_value();
  const ExerciseKind kind = isCustom ? ExerciseNames::customAddedExtra : ExerciseNames::addedExtra;
  co_await LoadIntroOrConcept(kind, startedConceptId, assignment->id, "PracticeTest");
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
  // This is necessary even if the intro chooses the questions again, because it also stores the exercise's concept in
  // SceneParameters::conceptId.
  const auto scheduled = co_await QuestionSchedulerManager::GetScheduledExerciseData(exercise);
  const bool isConceptGiven = conceptId != 0;
  if (!isConceptGiven) conceptId = SceneParameters::conceptId;
  const bool isScrolling = co_await QuestionSchedulerManager::IsScrollingConcept(conceptId);
  if (HasLeftZone(*learningZone)) co_return;  // while we asked the content bucket
  if (!isScrolling) co_return LoadIntro(exercise, conceptId, assignmentId, viewToShow);

  FinishedLesson::OpenLessonOrQuestions({.questions = scheduled.questions,
                                         .isYesterdaysWork = StreakManager::IsYesterdaysWork(),
                                         .conceptId = conceptId,
                                         .exercise = exercise,
                                         .assignmentId = assignmentId});
}
