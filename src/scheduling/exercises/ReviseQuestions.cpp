// Chooses seven questions: some about the concepts just below the child's age, and then up to three that the child has
// got wrong. Children who have done all concepts can get questions about any of them.
#include <algorithm>

#include "core/helpers/CollectionExtensions.h"
#include "data/QuestionDAO.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/document/CurrentStateManager.h"

using ExerciseBuilders::Questions;

namespace {

constexpr int reviseSize = 7, maxReviseMistakes = 3, maxReviseConcepts = 5;

Task<Questions> ReviseMistakes(std::map<int, ConceptMistakes> mistakes) {
  std::vector<int64_t> ids;
  for (const auto& [conceptId, record] : mistakes) {
    ids.insert(ids.end(), record.mistakeIds.begin(), record.mistakeIds.end());
  }
  std::ranges::sort(ids);
  ids.erase(std::ranges::unique(ids).begin(), ids.end());
  Shuffle(ids);

  // The first three are usually enough, but some questions may no longer exist.
  size_t next = std::min<size_t>(ids.size(), maxReviseMistakes);
  Questions questions = co_await QuestionDAO::Instance->GetQuestionsFromIds({ids.begin(), ids.begin() + next});
  for (; questions.size() < maxReviseMistakes && next < ids.size(); ++next) {
    if (auto question = co_await QuestionDAO::Instance->GetQuestionFromId(ids[next])) questions.push_back(*question);
  }
  co_return questions;
}

// Adds up to `count` of the concept's questions, without those that are already included as mistakes.
void AddRandomNumbers(std::vector<std::pair<int32_t, int32_t>>& pairs, int conceptId, int highest, size_t count,
                      const Questions& mistakes) {
  std::vector<int> numbers;
  for (int number = 1; number <= highest; ++number) {
    bool isMistake = ListQuery::Any(mistakes, [&](const Question& question) {
      return question.concept_id == conceptId && question.question_number == number;
    });
    if (!isMistake) numbers.push_back(number);
  }
  Shuffle(numbers);
  numbers.resize(std::min(numbers.size(), count));
  for (int number : numbers) pairs.emplace_back(conceptId, number);
}

std::vector<Concept> ConceptsJustBelow(Decimal age, std::vector<Concept> concepts) {
  concepts = ListQuery::OrderBy(concepts, [&](const Concept& learned) {
    Decimal own = learned.kelvra_age.value_or(0);
    return std::pair(own >= age, (own - age).Abs());
  });
  int below = std::ranges::count_if(
      concepts, [&](const Concept& learned) { return learned.kelvra_age && *learned.kelvra_age < age; });
  concepts.resize(std::min<size_t>(concepts.size(), std::clamp(below, 1, maxReviseConcepts)));
  return concepts;
}

std::vector<Concept> RandomConceptsUpTo(Decimal age, std::vector<Concept> concepts) {
  Shuffle(concepts);
  // Put concepts above the child's age last. They may have been added since the child completed all the others.
  concepts = ListQuery::OrderBy(concepts, [&](const Concept& each) { return each.kelvra_age.value_or(0) > age; });
  concepts.resize(std::min<size_t>(concepts.size(), maxReviseConcepts));
  return concepts;
}

}  // namespace

Task<std::vector<Question>> QuestionSchedulerManager::GetReviseQuestions(
    std::vector<Concept> concepts, std::map<int, ConceptMistakes> conceptMistakes) {
  const Decimal age = ExerciseBuilders::KelvraAge(4);
  const bool hasDoneAll = CurrentStateManager::GetJsonProperty(StateKeys::appCompletionMessageShown);
  concepts = hasDoneAll ? RandomConceptsUpTo(age, concepts) : ConceptsJustBelow(age, concepts);

  Questions mistakes = co_await ReviseMistakes(conceptMistakes);
  size_t others = reviseSize - mistakes.size();
  std::vector<int> ids = ListQuery::Select(concepts, &Concept::id);
  auto highest = co_await QuestionDAO::Instance->GetMaximumQuestionNumbersFromConceptIds(ids);
  std::vector<std::pair<int32_t, int32_t>> pairs;
  for (const Concept& learned : concepts) {
    size_t share = (others + concepts.size() - 1) / concepts.size();  // rounded up
    AddRandomNumbers(pairs, learned.id, highest[learned.id], share, mistakes);
  }
  Questions questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptIdAndQuestionNumberPairs(pairs);
  Shuffle(questions);
  questions.resize(std::min(questions.size(), others));
  questions.insert(questions.end(), mistakes.begin(), mistakes.end());
  co_return questions;
}
