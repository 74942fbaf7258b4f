// Exercises about concepts that a grown-up has assigned.

#include "core/BuildSettings.h"
#include "core/helpers/CollectionExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "questionstyles/StyleTable.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

namespace ExerciseBuilders {

// Returns the scene's concept. If the scene has none, first gives it that of the child's first assignment of this type.
static Task<std::optional<Concept>> AssignedConcept(int userId, Constants::ConceptTypeId type) {
  const bool hasConcept = SceneParameters::conceptId != 0;
  if (!hasConcept) {
    const auto assignments = co_await QuestionDAO::Instance->GetAssignments(userId, type);
    if (!assignments.empty()) SceneParameters::conceptId = assignments.front().concept_id;
  }
  co_return co_await QuestionDAO::Instance->GetConceptFromId(SceneParameters::conceptId);
}

// Assignments that the child has added themselves have no title.
static Task<bool> ShouldShowConceptTitle(int userId, std::string conceptTitle) {
  const std::optional<int> currentId = SceneParameters::assignmentId;
  const auto assignments = co_await QuestionDAO::Instance->GetAssignments(userId);
  const bool wasAddedByChild = ListQuery::Any(assignments, [&](const AddedExtra& assignment) {
    return assignment.id == currentId && assignment.set_by_type_id == int(Constants::Student);
  });
  co_return !wasAddedByChild && !Chars::IsBlank(conceptTitle);
}

// Returns the title, the message and the concept's ID. If there is no such concept, the title and message say so, and
// the ID is 0.
static Task<std::pair<ScheduledExerciseData, int>> MakeAssignmentIntro(Constants::ConceptTypeId type) {
  const int userId = UserManager::student ? UserManager::student->id : 0;
  const auto assigned = co_await AssignedConcept(userId, type);
  if (!assigned) co_return {DataNotFoundExercise(), 0};

  ScheduledExerciseData exercise;
  exercise.title = Terms::exerciseIntroAssignmentsTitle();
  const bool showsConceptTitle = co_await ShouldShowConceptTitle(userId, assigned->title);
  if (showsConceptTitle) {
    exercise.title = Terms::exerciseIntroLetsJumpInto();
    exercise.message = TopicName(assigned->id, assigned->title);
  }
  co_return {exercise, assigned->id};
}

int QuarterReachedInAssignment() {
  const int lastStartedId = CurrentStateManager::GetJsonProperty(StateKeys::currentAddedExtraId);
  const bool isOtherAssignment = lastStartedId > 0 && lastStartedId != SceneParameters::conceptId;
  if (isOtherAssignment) return 1;
  return CurrentStateManager::GetJsonProperty(StateKeys::currentQuarterAddedExtras, 1);
}

Task<ScheduledExerciseData> Assignment(Learner learner) {
  auto [exercise, conceptId] = co_await MakeAssignmentIntro(Constants::Standard);
  if (conceptId == 0) co_return exercise;

  if (learner.isSpellPracticeTestExercise)
    co_return co_await AddQuarterQuestions(exercise, conceptId, QuarterReachedInAssignment());
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) {
    exercise.questions = co_await QuestionSchedulerManager::GetTimesTablesQuestions(conceptId);
  } else {
    exercise.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, maxQuestions);
  }
  co_return exercise;
}

// Returns a random style from those that exist and suit the word.
static std::string RandomPracticeStyle(Question question) {
  constexpr int maxTouchableLength = 24;  // in longer sentences, the letters are too small for a finger
  const std::string word = Chars::ReplaceAll(question.question, "’", "'");
  const int length = Chars::Length(word);
  const bool hasApostrophe = word.contains('\'');
  const bool isLowerCase = word == Culture::Invariant().Lower(word);
  const std::pair<const char*, bool> styles[] = {
      {"lcwc", true},                                            // look, cover, write, check
      {"ws", length <= maxTouchableLength},                      // word search
      {"mazespell", length >= 6 && length <= 8},                 // a maze of letters
      {"ftrace", length <= 6 && !hasApostrophe && isLowerCase},  // tracing
      {"type3", length <= 14},                                   // typing three times
      {"svac", length <= maxTouchableLength && !hasApostrophe},  // sorting vowels and consonants
  };

  std::vector<std::string> candidates;
  for (const auto& [code, suitsWord] : styles) {
    question.question_type = code;  // StyleCode leaves out the digit of "type3"
    const bool exists = StyleTable::Has(question.StyleCode());
    if (suitsWord && exists) candidates.push_back(code);
  }
  return candidates.empty() ? "lcwc" : GetRandomIndex(candidates);
}

// Returns the word for practice in a random style. The copy belongs to no concept.
static Question PracticeQuestion(Question question) {
  question.question_type = RandomPracticeStyle(question);
  question.concept_id = 0;
  question.show_hide = 0;
  question.updated_at.clear();
  return question;
}

// Returns a grown-up's word as the child can type or find it. Tablet keyboards add a space after each word, some people
// type an accent for an apostrophe, and pasted words can contain invisible characters.
static std::string TypeableWord(const std::string& word) {
  static const Pattern invisible(R"(\p{Cf})"), accent("[`´]");
  return Chars::Trim(accent.Replace(invisible.Replace(word, ""), "'"));
}

Task<ScheduledExerciseData> CustomAssignment(Learner learner) {
  auto [exercise, conceptId] = co_await MakeAssignmentIntro(Constants::Custom);
  if (conceptId == 0) co_return exercise;
  exercise.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, maxQuestions);
  if (!learner.isSpellPracticeTestExercise) co_return exercise;

  for (Question& question : exercise.questions) question.question = TypeableWord(question.question);

  const int quarter = QuarterReachedInAssignment();
  if (IsPracticeEnabled(quarter)) {
    exercise.practiceQuestions = ListQuery::Select(exercise.questions, PracticeQuestion);
  }
  if (IsTestEnabled(quarter)) {
    for (Question& question : exercise.questions) question.question_type = "lcwc";
    exercise.testQuestions = exercise.questions;
  }
  co_return exercise;
}

}  // namespace ExerciseBuilders
