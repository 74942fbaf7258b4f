// Exercises that depend on what the child has done so far.
#include <algorithm>
#include <limits>
#include <optional>
#include <set>

#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "localisation/Terms.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/WorkRecordManager.h"

namespace ExerciseBuilders {

constexpr size_t questionsOfAConcept = 10;

static std::set<int> ConceptsWorkedOn(const std::vector<Json>& workDuringWeek,
                                      const std::vector<ExerciseKind>& exerciseTypes) {
  std::set<int> concepts;
  for (const Json& day : workDuringWeek) {
    for (const Json& exercise : day["exercises"].Items()) {
      const auto kind = ExerciseKind::WithId(exercise.Get("exerciseTypeId", 0));
      if (StateValues::Contains(exerciseTypes, kind)) concepts.insert(exercise.Get("topic", 0));
    }
  }
  return concepts;
}

// Returns the concept's title, or an empty string in the US region, where it isn't shown.
static Task<std::string> VisibleTitleOf(int conceptId) {
  if (CurrentStateManager::UserRegion() != Constants::Region::UK) co_return "";
  auto learned = co_await QuestionDAO::Instance->GetConceptFromId(conceptId);
  co_return learned ? learned->title : "";
}

static Task<Questions> FirstQuestionsOf(int conceptId) {
  Questions questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, maxQuestions);
  questions.resize(std::min(questions.size(), questionsOfAConcept));
  co_return questions;
}

Task<ScheduledExerciseData> TrickyQuestions(Learner learner) {
  constexpr int maxCount = QuestionSchedulerManager::maxTrickyQuestions;
  std::vector<int64_t> ids;
  for (const auto& id : CurrentStateManager::GetJsonPropertyList<std::string>("trickyQuestions", productSection))
    ids.push_back(ParseLong(id));
  const Questions savedQuestions = co_await QuestionDAO::Instance->GetQuestionsFromIds(ids);
  const int savedCount = int(savedQuestions.size());

  ScheduledExerciseData exercise;
  exercise.message = Terms::exerciseIntroTrickyQuestionsMessage();
  if (savedCount == 1) {
    exercise.title = Terms::exerciseIntroTrickyQuestionsTitleSingular();
    exercise.message = Terms::exerciseIntroTrickyQuestionsMessageSingular();
  } else if (savedCount > maxCount) {
    exercise.title = Format(Terms::exerciseIntroTrickyQuestionsTitleMax(), maxCount);
  } else {
    exercise.title = Format(Terms::exerciseIntroTrickyQuestionsTitle(), savedCount);
  }

  // Leaves out questions about concepts from other countries, although the title counts them.
  exercise.questions = ListQuery::Where(savedQuestions, [&](const Question& question) {
    return std::ranges::count(learner.allConcepts, question.concept_id, &Concept::id) > 0;
  });
  if (exercise.questions.size() > maxCount) exercise.questions.resize(maxCount);
  co_return exercise;
}

// Returns the youngest concept that isn't below the child's age, but skips up to four that the child has worked on
// lately. If all concepts are below the child's age, returns the oldest one.
static int NewConceptFor(const Learner& learner) {
  constexpr int maxSkipped = 4;
  const std::vector<Concept> youngestFirst = ListQuery::OrderBy(learner.allConcepts, &Concept::kelvra_age);
  const int lastIndex = int(youngestFirst.size()) - 1;
  auto isNotBelowAge = [&](const Concept& candidate) {
    return candidate.kelvra_age && *candidate.kelvra_age >= learner.kelvraAge;
  };
  int index = int(std::ranges::find_if(youngestFirst, isNotBelowAge) - youngestFirst.begin());
  if (index > lastIndex) return youngestFirst.back().id;

  const std::set<int> doneConcepts =
      ConceptsWorkedOn(learner.workDuringWeek,
                       {"newThisWeek", "addedExtra", "customAddedExtra", "addedExtraTest", "customAddedExtraTest"});
  const int maxIndex = std::min(index + maxSkipped, lastIndex);
  while (index < maxIndex && doneConcepts.contains(youngestFirst[index].id)) ++index;
  return youngestFirst[index].id;
}

Task<ScheduledExerciseData> NewThisWeek(Learner learner) {
  ScheduledExerciseData exercise;
  exercise.title = Terms::exerciseIntroNewThisWeekTitle();
  if (learner.allConcepts.empty()) co_return exercise;

  const int conceptId = NewConceptFor(learner);
  SceneParameters::conceptId = conceptId;
  exercise.questions = co_await FirstQuestionsOf(conceptId);
  exercise.message = co_await VisibleTitleOf(conceptId);
  co_return exercise;
}

std::optional<int> ConceptToRepeat(const std::vector<Concept>& concepts, Decimal learningAge) {
  // Despite its name, `workDuringWeek` has the work of four weeks.
  std::set<int> doneConcepts =
      ConceptsWorkedOn(CurrentStateManager::GetJsonPropertyList(StateKeys::workDuringWeek),
                       {"addedExtra", "customAddedExtra", "addedExtraTest", "customAddedExtraTest"});
  for (int id : CurrentStateManager::GetJsonPropertyList(StateKeys::powerUpsCompleted)) doneConcepts.insert(id);
  auto isJustBelowAge = [&](int conceptId) {
    const auto candidate = std::ranges::find(concepts, conceptId, &Concept::id);
    if (candidate == concepts.end() || !candidate->kelvra_age) return false;
    const Decimal yearsBelow = learningAge - *candidate->kelvra_age;
    return yearsBelow > 0 && yearsBelow < 1;
  };

  std::optional<int> conceptId;
  int mostMistakes = std::numeric_limits<int>::min();  // a right answer counts -1, so most counts are negative
  for (const auto& [id, mistakes] : CurrentStateManager::GetConceptMistakes()) {
    const bool hasFewerMistakes = mistakes.mistakeCount < mostMistakes;
    if (hasFewerMistakes || doneConcepts.contains(id) || !isJustBelowAge(id)) continue;
    conceptId = id;
    mostMistakes = mistakes.mistakeCount;
  }
  return conceptId;
}

// If there's no concept to repeat, keeps the scene's concept.
Task<ScheduledExerciseData> PowerUp(Learner learner) {
  const auto concepts = co_await QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns();
  const std::optional<int> conceptToRepeat = ConceptToRepeat(concepts, learner.kelvraAge);
  if (conceptToRepeat) SceneParameters::conceptId = *conceptToRepeat;
  const int conceptId = SceneParameters::conceptId;

  ScheduledExerciseData exercise;
  exercise.title = Terms::exerciseIntroPowerUpTitle();
  exercise.message = co_await VisibleTitleOf(conceptId);
  exercise.questions = co_await FirstQuestionsOf(conceptId);
  co_return exercise;
}

Task<ScheduledExerciseData> Words(Learner learner) {
  const int quarter = CurrentStateManager::GetJsonProperty(StateKeys::currentQuarter, 1);
  ScheduledExerciseData exercise;
  if (!IsPracticeEnabled(quarter)) {
    exercise.title = Terms::exerciseIntroNewWordsTitle4();
  } else if (IsTestEnabled(quarter)) {
    exercise.title = Terms::exerciseIntroNewWordsTitle3();
    exercise.message = Terms::exerciseIntroNewWordsMessage2();
  } else {
    const bool isFirstQuarter = quarter == 1;
    exercise.title = isFirstQuarter ? Terms::exerciseIntroNewWordsTitle1() : Terms::exerciseIntroNewWordsTitle2();
    exercise.message = Terms::exerciseIntroNewWordsMessage1();
  }

  const int conceptId = co_await QuestionDAO::Instance->GetNearestConceptIdFromKelvraAge(learner.kelvraAge);
  SceneParameters::conceptId = conceptId;
  exercise.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, maxQuestions);
  co_return co_await AddQuarterQuestions(exercise, conceptId, quarter);
}

}  // namespace ExerciseBuilders
