// Exercises that depend on what the child has done so far.
#include <algorithm>
#include <limits>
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
  Questions questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, 15);
  questions.resize(std::min(questions.size(), questionsOfAConcept));
  co_return questions;
}

Task<ScheduledExerciseData> TrickyQuestions(Learner learner) {
  constexpr int most = QuestionSchedulerManager::maxTrickyQuestions;
  std::vector<int64_t> ids;
  for (const auto& id : CurrentStateManager::GetJsonPropertyList<std::string>("trickyQuestions", "versioned")) {
    ids.push_back(ParseLong(id));
  }
  Questions found = co_await QuestionDAO::Instance->GetQuestionsFromIds(ids);
  int count = int(found.size());

  ScheduledExerciseData exercise;
  exercise.message = Terms::exerciseIntroTrickyQuestionsMessage();
  exercise.title = Format(Terms::exerciseIntroTrickyQuestionsTitle(), count);
  if (count > most) exercise.title = Format(Terms::exerciseIntroTrickyQuestionsTitleMax(), most);
  if (count == 1) {
    exercise.message = Terms::exerciseIntroTrickyQuestionsMessageSingular();
    exercise.title = Terms::exerciseIntroTrickyQuestionsTitleSingular();
  }

  // Leaves out questions about concepts from other countries.
  exercise.questions = ListQuery::Where(found, [&](const Question& question) {
    return std::ranges::count(learner.allConcepts, question.concept_id, &Concept::id) > 0;
  });
  if (exercise.questions.size() > most) exercise.questions.resize(most);
  co_return exercise;
}

Task<ScheduledExerciseData> NewThisWeek(Learner learner) {
  ScheduledExerciseData exercise;
  exercise.title = Terms::exerciseIntroNewThisWeekTitle();
  if (learner.allConcepts.empty()) co_return exercise;

  std::vector<Concept> concepts = ListQuery::OrderBy(learner.allConcepts, &Concept::kelvra_age);
  auto candidate = std::ranges::find_if(
      concepts, [&](const Concept& learned) { return learned.kelvra_age && *learned.kelvra_age >= learner.kelvraAge; });
  if (candidate == concepts.end()) {
    --candidate;  // the concept with the highest age
  } else {
    std::set<int> done = ConceptsWorkedOn(learner.workDuringWeek, {"newThisWeek", "addedExtra", "customAddedExtra",
                                                                   "addedExtraTest", "customAddedExtraTest"});
    for (int i = 0; i < 4 && candidate + 1 != concepts.end() && done.contains(candidate->id); ++i) {
      ++candidate;
    }
  }
  int conceptId = SceneParameters::conceptId = candidate->id;
  exercise.questions = co_await FirstQuestionsOf(conceptId);
  exercise.message = co_await VisibleTitleOf(conceptId);
  co_return exercise;
}

// Chooses the concept with the most mistakes from those just below the child's age. If there are none, keeps the
// scene's concept.
Task<ScheduledExerciseData> PowerUp(Learner learner) {
  std::set<int> done = ConceptsWorkedOn(learner.workDuringWeek,
                                        {"addedExtra", "customAddedExtra", "addedExtraTest", "customAddedExtraTest"});
  for (int id : CurrentStateManager::GetJsonPropertyList(StateKeys::powerUpsCompleted)) done.insert(id);
  auto concepts = co_await QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns();
  auto isJustBelow = [&](int conceptId) {
    auto learned = std::ranges::find(concepts, conceptId, &Concept::id);
    if (learned == concepts.end() || !learned->kelvra_age) return false;
    Decimal below = learner.kelvraAge - *learned->kelvra_age;
    return below > 0 && below < 1;
  };

  int conceptId = SceneParameters::conceptId;
  int mostMistakes = std::numeric_limits<int>::min();  // a right answer counts -1, so most counts are negative
  for (const auto& [id, mistakes] : learner.conceptMistakes) {
    if (done.contains(id) || mistakes.mistakeCount < mostMistakes || !isJustBelow(id)) continue;
    conceptId = id;
    mostMistakes = mistakes.mistakeCount;
  }
  SceneParameters::conceptId = conceptId;

  ScheduledExerciseData exercise;
  exercise.title = Terms::exerciseIntroPowerUpTitle();
  exercise.message = co_await VisibleTitleOf(conceptId);
  exercise.questions = co_await FirstQuestionsOf(conceptId);
  co_return exercise;
}

Task<ScheduledExerciseData> Words(Learner learner) {
  int quarter = CurrentStateManager::GetJsonProperty(StateKeys::currentQuarter, 1);
  ScheduledExerciseData exercise;
  if (quarter == 5) {
    exercise.title = Terms::exerciseIntroNewWordsTitle4();
  } else if (quarter >= 4) {
    exercise.title = Terms::exerciseIntroNewWordsTitle3();
    exercise.message = Terms::exerciseIntroNewWordsMessage2();
  } else {
    exercise.title = quarter == 1 ? Terms::exerciseIntroNewWordsTitle1() : Terms::exerciseIntroNewWordsTitle2();
    exercise.message = Terms::exerciseIntroNewWordsMessage1();
  }

  int conceptId = co_await QuestionDAO::Instance->GetNearestConceptIdFromKelvraAge(learner.kelvraAge);
  SceneParameters::conceptId = conceptId;
  exercise.questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, 15);
  co_return co_await AddQuarterQuestions(exercise, conceptId, quarter);
}

}  // namespace ExerciseBuilders
