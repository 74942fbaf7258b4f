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
#include "state/progress/StreakManager.h"

COMPONENT(LZAssignmentCell)
COMPONENT(LZAssignmentSelector)

static bool IsCustom(const Concept& concept_) { return concept_.type_id == int(Constants::ConceptTypeId::Custom); }

// --- The list

static std::optional<Concept> ConceptOf(const AddedExtra& assignment, const std::vector<Concept>& concepts) {
  if (auto known = std::ranges::find(concepts, assignment.concept_id, &Concept::id); known != concepts.end())
    return *known;
  return assignment.concept_ && IsCustom(*assignment.concept_) ? assignment.concept_ : std::nullopt;
}

Task<void> LZAssignmentSelector::Show() {
  const int filling = ++fillings;
  const std::vector<AddedExtra> assignments = co_await LearningZoneManager::GetAssignments();
  std::vector<int32_t> ids;
  for (const AddedExtra& assignment : assignments) ids.push_back(assignment.concept_id);
  const auto concepts = co_await QuestionDAO::Instance->GetConceptsFromIds(ids);
  if (filling != fillings) co_return;

  for (const Ref<SceneObject>& cell : assignmentsGrid->Children()) Destroy(cell);
  const auto zone = std::chrono::round<std::chrono::minutes>(Clock::Local() - UtcToDateTime(Clock::Utc()));
  for (const AddedExtra& assignment : concepts ? assignments : std::vector<AddedExtra>()) {
    const auto concept_ = ConceptOf(assignment, *concepts);
    if (!concept_) continue;
    const UtcTime date = ParseUtcOrEarliest(assignment.date_to_show);
    if (date > Clock::Utc()) break;
    auto cell = Instantiate<LZAssignmentCell>(assignmentsCell, assignmentsGrid.Get());
    cell->object->SetAsFirstSibling();
    cell->dateToShow = Culture::Invariant().FormatDate(UtcToDateTime(date) + zone);
    cell->Show(*concept_, assignment);
  }
  ShowPopup({.title = Terms::labelAssignments()});
  modal->GetInSubtree<ScrollView>()->SetVerticalPosition(1);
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
  if (day > Clock::Local() - std::chrono::days(6))
    return ILocalizationManager::CurrentCulture().FormatDate(day, "dddd");
  return FormattedDateFromDate(day);
}

std::string LZAssignmentCell::FormattedDateFromDate(DateTime date) { return FormatDateWithOrdinal(date, "d MMMM"); }

Task<void> LZAssignmentCell::LoadQuestions() {
  using namespace RemoteConfigManager;
  const bool isQuestionOnly = assignment.question_only.value_or(false);
  SceneParameters::Parameters next = {.conceptId = concept_.id,
                                      .exercise = isQuestionOnly       ? ExerciseNames::addedExtraQuestionOnly
                                                  : IsCustom(concept_) ? ExerciseNames::customAddedExtra
                                                                       : ExerciseNames::addedExtra,
                                      .assignmentId = assignment.id};
  std::string scene = "Questions";
  if (!isQuestionOnly) {
    const bool isScrolling = co_await QuestionSchedulerManager::IsScrollingConcept(concept_.id);
    scene = isScrolling ? "ScrollingConceptExplanation" : "ExerciseIntro";
  }
  if (scene != "ExerciseIntro") {
    const int first = isQuestionOnly ? GetIntValue(questionOnlyAssignmentStartingQuestionNumber, 6) : 1;
    const int count = isQuestionOnly ? GetIntValue(questionOnlyAssignmentQuestionCount, 10) : 15;
    next.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(concept_.id, first, count);
    if (next.questions.empty())  // a grown-up's own list may have fewer than `first` questions
      next.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(concept_.id, 1, count);
    next.isYesterdaysWork = StreakManager::IsYesterdaysWork();
  }
  if (!object->IsActive()) co_return;  // the list has been closed, perhaps to sign out
  if (BuildSettings::IsCurrentProduct(Constants::SPELL) && scene != "ScrollingConceptExplanation")
    next.viewToShow = "PracticeTest";
  SceneParameters::LoadScene(scene, next);
}
