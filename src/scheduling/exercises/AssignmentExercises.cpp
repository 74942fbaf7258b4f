// Exercises of concepts that a grown-up has set.
#include <algorithm>

#include "core/BuildSettings.h"
#include "core/helpers/CollectionExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "questionstyles/StyleTable.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

namespace ExerciseBuilders {

constexpr int setWithoutAConceptTitle = 4;  // a set_by_type_id

// The scene's concept, else the one of the child's first assignment of this type.
static Task<std::optional<Concept>> AssignedConcept(int userId, Constants::ConceptTypeId type) {
  if (SceneParameters::conceptId == 0) {
    auto assignments = co_await QuestionDAO::Instance->GetAssignments(userId, type);
    if (!assignments.empty()) SceneParameters::conceptId = assignments[0].concept_id;
  }
  co_return co_await QuestionDAO::Instance->GetConceptFromId(SceneParameters::conceptId);
}

static Task<bool> ShowsConceptTitle(int userId, std::string conceptTitle) {
  std::optional<int> started = SceneParameters::assignmentId;
  auto assignments = co_await QuestionDAO::Instance->GetAssignments(userId);
  bool hidesTitle = ListQuery::Any(assignments, [&](const AddedExtra& assignment) {
    return assignment.id == started && assignment.set_by_type_id == setWithoutAConceptTitle;
  });
  co_return !hidesTitle && !Chars::IsBlank(conceptTitle);
}

// Title, message and concept; without a concept the texts say that it can't be found.
static Task<std::pair<ScheduledExerciseData, int>> BeginAssignment(Constants::ConceptTypeId type) {
  int userId = UserManager::student ? UserManager::student->id : 0;
  auto assigned = co_await AssignedConcept(userId, type);
  if (!assigned) co_return {DataNotFound(), 0};

  ScheduledExerciseData exercise;
  exercise.title = Terms::exerciseIntroAssignmentsTitle();
  if (co_await ShowsConceptTitle(userId, assigned->title)) {
    exercise.title = Terms::exerciseIntroLetsJumpInto();
    exercise.message = TopicName(assigned->id, assigned->title);
  }
  co_return {exercise, assigned->id};
}

int AssignmentQuarter() {
  const int begun = CurrentStateManager::GetJsonProperty(StateKeys::currentAddedExtraId);
  if (begun > 0 && begun != SceneParameters::conceptId) return 1;
  return CurrentStateManager::GetJsonProperty(StateKeys::currentQuarterAddedExtras, 1);
}

Task<ScheduledExerciseData> Assignment(Learner learner) {
  auto [exercise, conceptId] = co_await BeginAssignment(Constants::Standard);
  if (conceptId == 0) co_return exercise;
  if (BuildSettings::IsProduct(Constants::TABLES)) {
    exercise.questions = co_await QuestionSchedulerManager::GetTimesTablesQuestions(conceptId);
  } else if (learner.isSpellPracticeTestExercise) {
    co_return co_await AddQuarters(exercise, conceptId, AssignmentQuarter());
  } else {
    exercise.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, 15);
  }
  co_return exercise;
}

// One of the styles that suit the word, if somebody has built them.
static std::string PracticeStyle(Question question) {
  constexpr int longestToTouch = 24;  // the letters of a longer sentence are too small for a finger
  std::string word = Chars::ReplaceAll(question.question, "’", "'");
  int length = Chars::Length(word);
  bool hasApostrophe = word.contains('\'');
  std::pair<const char*, bool> styles[] = {
      {"lcwc", true},
      {"ws", length <= longestToTouch},
      {"mazespell", length >= 6 && length <= 8},
      {"ftrace", length <= 6 && !hasApostrophe && word == Culture::Neutral().Lower(word)},
      {"type3", length <= 14},
      {"svac", length <= longestToTouch && !hasApostrophe},
  };
  std::vector<std::string> suitable;
  for (auto [code, suits] : styles) {
    question.question_type = code;
    if (suits && StyleTable::Has(question.StyleCode())) suitable.push_back(code);
  }
  return suitable.empty() ? "lcwc" : GetRandomIndex(suitable);
}

Task<ScheduledExerciseData> CustomAssignment(Learner learner) {
  auto [exercise, conceptId] = co_await BeginAssignment(Constants::Custom);
  if (conceptId == 0) co_return exercise;
  exercise.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, 15);
  if (!learner.isSpellPracticeTestExercise) co_return exercise;
  // A tablet's keyboard puts a blank after each word. In the word search it would have to be found, too.
  for (Question& question : exercise.questions) question.question = Chars::Trim(question.question);

  if (IsPracticeEnabled(AssignmentQuarter())) {
    exercise.practiceQuestions = exercise.questions;
    for (Question& question : exercise.practiceQuestions) {
      question.question_type = PracticeStyle(question);
      question.concept_id = question.show_hide = 0;
      question.updated_at.clear();
    }
  }
  if (IsTestEnabled(AssignmentQuarter())) {
    for (Question& question : exercise.questions) question.question_type = "lcwc";
    exercise.testQuestions = exercise.questions;
  }
  co_return exercise;
}

}  // namespace ExerciseBuilders
