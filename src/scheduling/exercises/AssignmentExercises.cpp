// Exercises about concepts that a grown-up has assigned.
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

constexpr int setWithoutAConceptTitle = 4;  // a value of set_by_type_id

// Returns the scene's concept, or else that of the child's first assignment of this type.
static Task<std::optional<Concept>> AssignedConcept(int userId, Constants::ConceptTypeId type) {
  if (SceneParameters::conceptId == 0) {
    auto assignments = co_await QuestionDAO::Instance->GetAssignments(userId, type);
    if (!assignments.empty()) SceneParameters::conceptId = assignments[0].concept_id;
  }
  co_return co_await QuestionDAO::Instance->GetConceptFromId(SceneParameters::conceptId);
}

static Task<bool> ShouldShowConceptTitle(int userId, std::string conceptTitle) {
  std::optional<int> started = SceneParameters::assignmentId;
  auto assignments = co_await QuestionDAO::Instance->GetAssignments(userId);
  bool hidesTitle = ListQuery::Any(assignments, [&](const AddedExtra& assignment) {
    return assignment.id == started && assignment.set_by_type_id == setWithoutAConceptTitle;
  });
  co_return !hidesTitle && !Chars::IsBlank(conceptTitle);
}

// Returns the title, the message and the concept's ID. If there is no such concept, the title and message say so, and
// the ID is 0.
static Task<std::pair<ScheduledExerciseData, int>> MakeAssignmentIntro(Constants::ConceptTypeId type) {
  int userId = UserManager::student ? UserManager::student->id : 0;
  auto assigned = co_await AssignedConcept(userId, type);
  if (!assigned) co_return {DataNotFoundExercise(), 0};

  ScheduledExerciseData exercise;
  exercise.title = Terms::exerciseIntroAssignmentsTitle();
  if (co_await ShouldShowConceptTitle(userId, assigned->title)) {
    exercise.title = Terms::exerciseIntroLetsJumpInto();
    exercise.message = TopicName(assigned->id, assigned->title);
  }
  co_return {exercise, assigned->id};
}

int QuarterReachedInAssignment() {
  const int begun = CurrentStateManager::GetJsonProperty(StateKeys::currentAddedExtraId);
  if (begun > 0 && begun != SceneParameters::conceptId) return 1;
  return CurrentStateManager::GetJsonProperty(StateKeys::currentQuarterAddedExtras, 1);
}

Task<ScheduledExerciseData> Assignment(Learner learner) {
  auto [exercise, conceptId] = co_await MakeAssignmentIntro(Constants::Standard);
  if (conceptId == 0) co_return exercise;
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) {
    exercise.questions = co_await QuestionSchedulerManager::GetTimesTablesQuestions(conceptId);
  } else if (learner.isSpellPracticeTestExercise) {
    co_return co_await AddQuarterQuestions(exercise, conceptId, QuarterReachedInAssignment());
  } else {
    exercise.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, 15);
  }
  co_return exercise;
}

// Returns a random style from those that exist and suit the word.
static std::string RandomPracticeStyle(Question question) {
  constexpr int maxTouchableLength = 24;  // in longer sentences, the letters are too small for a finger
  std::string word = Chars::ReplaceAll(question.question, "’", "'");
  int length = Chars::Length(word);
  bool hasApostrophe = word.contains('\'');
  std::pair<const char*, bool> styles[] = {
      {"lcwc", true},
      {"ws", length <= maxTouchableLength},
      {"mazespell", length >= 6 && length <= 8},
      {"ftrace", length <= 6 && !hasApostrophe && word == Culture::Invariant().Lower(word)},
      {"type3", length <= 14},
      {"svac", length <= maxTouchableLength && !hasApostrophe},
  };
  std::vector<std::string> suitable;
  for (auto [code, suits] : styles) {
    question.question_type = code;
    if (suits && StyleTable::Has(question.StyleCode())) suitable.push_back(code);
  }
  return suitable.empty() ? "lcwc" : GetRandomIndex(suitable);
}

Task<ScheduledExerciseData> CustomAssignment(Learner learner) {
  auto [exercise, conceptId] = co_await MakeAssignmentIntro(Constants::Custom);
  if (conceptId == 0) co_return exercise;
  exercise.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, 15);
  if (!learner.isSpellPracticeTestExercise) co_return exercise;
  // Tablet keyboards add a space after each word. In a word search, the child would have to find that, too.
  for (Question& question : exercise.questions) question.question = Chars::Trim(question.question);

  if (IsPracticeEnabled(QuarterReachedInAssignment())) {
    exercise.practiceQuestions = exercise.questions;
    for (Question& question : exercise.practiceQuestions) {
      question.question_type = RandomPracticeStyle(question);
      question.concept_id = question.show_hide = 0;
      question.updated_at.clear();
    }
  }
  if (IsTestEnabled(QuarterReachedInAssignment())) {
    for (Question& question : exercise.questions) question.question_type = "lcwc";
    exercise.testQuestions = exercise.questions;
  }
  co_return exercise;
}

}  // namespace ExerciseBuilders
