#include "learningzone/assignments/LZAssignmentSelector.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "data/QuestionDAO.h"
#include "engine/ui/ScrollView.h"
#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/SubjectName.h"
#include "network/RemoteConfigManager.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "scheduling/today/LearningZoneManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/progress/FinishedLesson.h"
#include "state/progress/StreakManager.h"

COMPONENT(LZAssignmentCell)
COMPONENT(LZAssignmentSelector)

static bool IsCustom(const Concept& concept_) { return concept_.type_id == int(Constants::ConceptTypeId::Custom); }

// --- The list

static std::optional<Concept> ConceptOf(const AddedExtra& assignment, const std::vector<Concept>& concepts) {
  const auto known = std::ranges::find(concepts, assignment.concept_id, &Concept::id);
  if (known != concepts.end()) return *known;
  const bool hasOwnQuestions = assignment.concept_ && IsCustom(*assignment.concept_);
  return hasOwnQuestions ? assignment.concept_ : std::nullopt;
}

Task<void> LZAssignmentSelector::Show() {
  const int filling = ++fillings;
  const std::vector<AddedExtra> assignments = co_await LearningZoneManager::GetAssignments();
  std::vector<int32_t> conceptIds;
  for (const AddedExtra& assignment : assignments) conceptIds.push_back(assignment.concept_id);
  const auto concepts = co_await QuestionDAO::Instance->GetConceptsFromIds(conceptIds);
  const bool isLatestFilling = filling == fillings;
  if (!isLatestFilling) co_return;

  for (const Ref<SceneObject>& cell : assignmentsGrid->Children()) Destroy(cell);
  if (concepts) AddCells(assignments, *concepts);
  ShowPopup({.title = Terms::labelAssignments()});
  modal->GetInSubtree<ScrollView>()->SetVerticalPosition(1);
}

// Uses the current offset from UTC, so the result is an hour off if summer time has begun or ended in between.
static DateTime ToLocalTime(UtcTime time) {
  // Rounded, because the two clocks are read one after the other.
  const auto aheadOfUtc = std::chrono::round<std::chrono::minutes>(Clock::Local() - UtcToDateTime(Clock::Utc()));
  return UtcToDateTime(time) + aheadOfUtc;
}

// The assignments must be in the order of their dates.
void LZAssignmentSelector::AddCells(const std::vector<AddedExtra>& assignments, const std::vector<Concept>& concepts) {
  for (const AddedExtra& assignment : assignments) {
    const std::optional<Concept> assignedConcept = ConceptOf(assignment, concepts);
    if (!assignedConcept) continue;
    const UtcTime date = ParseUtcOrEarliest(assignment.date_to_show);
    if (date > Clock::Utc()) break;

    const auto cell = Instantiate<LZAssignmentCell>(assignmentsCell, assignmentsGrid.Get());
    cell->object->SetAsFirstSibling();
    cell->dateToShow = Culture::Invariant().FormatDate(ToLocalTime(date));
    cell->Show(*assignedConcept, assignment);
  }
}

// --- One assignment

void LZAssignmentCell::Show(const Concept& shownConcept, const AddedExtra& shownAssignment) {
  concept_ = shownConcept;
  assignment = shownAssignment;
  conceptTitle->SetText(TopicName(concept_.id, concept_.title));
  AddedByLabel->SetText(Format(Terms::labelAddedOnDay(), DayFromDate(dateToShow)));
}

std::string LZAssignmentCell::DayFromDate(const std::string& date) {
  const DateTime day = ParseDateTime(date).value_or(earliestDateTime);
  const bool isRecent = day > Clock::Local() - std::chrono::days(6);
  return isRecent ? ILocalizationManager::CurrentCulture().FormatDate(day, "dddd") : FormattedDateFromDate(day);
}

std::string LZAssignmentCell::FormattedDateFromDate(DateTime date) { return FormatDateWithOrdinal(date, "d MMMM"); }

static ExerciseKind ExerciseFor(const Concept& assignedConcept, bool isQuestionOnly) {
  if (isQuestionOnly) return ExerciseNames::addedExtraQuestionOnly;
  return IsCustom(assignedConcept) ? ExerciseNames::customAddedExtra : ExerciseNames::addedExtra;
}

// Returns the questions for a scene that doesn't choose them itself.
static Task<std::vector<Question>> QuestionsOfAssignment(int conceptId, bool isQuestionOnly) {
  using namespace RemoteConfigManager;
  int firstNumber = 1, count = 15;
  if (isQuestionOnly) {
    firstNumber = GetIntValue(questionOnlyAssignmentStartingQuestionNumber, 6);
    count = GetIntValue(questionOnlyAssignmentQuestionCount, 10);
  }
  const auto questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, firstNumber, count);
  if (!questions.empty()) co_return questions;
  // A grown-up's own list may have fewer than `firstNumber` questions.
  co_return co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, count);
}

Task<void> LZAssignmentCell::LoadQuestions() {
  const bool isQuestionOnly = assignment.question_only.value_or(false);  // without the concept's lesson
  bool hasScrollingLesson = false;
  if (!isQuestionOnly) hasScrollingLesson = co_await QuestionSchedulerManager::IsScrollingConcept(concept_.id);
  const bool beginsWithIntro = !isQuestionOnly && !hasScrollingLesson;

  SceneParameters::Parameters next = {
      .conceptId = concept_.id, .exercise = ExerciseFor(concept_, isQuestionOnly), .assignmentId = assignment.id};
  if (!beginsWithIntro) {  // the intro chooses the questions itself
    next.questions = co_await QuestionsOfAssignment(concept_.id, isQuestionOnly);
    next.isYesterdaysWork = StreakManager::IsYesterdaysWork();
  }
  if (!object->IsActive()) co_return;  // the list has been closed, perhaps to sign out

  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  if (isSpelling && !hasScrollingLesson) next.viewToShow = "PracticeTest";
  if (hasScrollingLesson) FinishedLesson::OpenLessonOrQuestions(next);
  else SceneParameters::LoadScene(beginsWithIntro ? "ExerciseIntro" : "Questions", next);
}
