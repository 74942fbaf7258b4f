// Chooses seven questions: some about the concepts just below the child's age, and then up to three that the child has
// got wrong. Children who have done all concepts can get questions about any of them.
#include <algorithm>

#include "core/helpers/CollectionExtensions.h"
#include "data/QuestionDAO.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/document/CurrentStateManager.h"

using ExerciseBuilders::Questions;

namespace {

constexpr int maxReviseMistakes = 3, maxReviseConcepts = 5;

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

// Returns the numbers of up to `count` of the concept's questions, without those that are already included as mistakes.
std::vector<int> RandomNumbers(int conceptId, int highest, size_t count, const Questions& mistakes) {
  std::vector<int> numbers;
  for (int number = 1; number <= highest; ++number) {
    const bool isMistake = ListQuery::Any(mistakes, [&](const Question& question) {
      return question.concept_id == conceptId && question.question_number == number;
    });
    if (!isMistake) numbers.push_back(number);
  }
  Shuffle(numbers);
  numbers.resize(std::min(numbers.size(), count));
  return numbers;
}

// Returns up to five concepts below this age, but at least one concept.
std::vector<Concept> ConceptsJustBelow(Decimal age, std::vector<Concept> concepts) {
  concepts = ListQuery::OrderBy(concepts, [&](const Concept& candidate) {
    const Decimal conceptAge = candidate.kelvra_age.value_or(0);
    const bool isBelow = conceptAge < age;
    return std::pair(!isBelow, (conceptAge - age).Abs());  // those below come first, beginning with the closest
  });
  const int belowCount = std::ranges::count_if(
      concepts, [&](const Concept& candidate) { return candidate.kelvra_age && *candidate.kelvra_age < age; });
  const int chosenCount = std::clamp(belowCount, 1, maxReviseConcepts);
  concepts.resize(std::min<size_t>(concepts.size(), chosenCount));
  return concepts;
}

std::vector<Concept> RandomConceptsUpTo(Decimal age, std::vector<Concept> concepts) {
  Shuffle(concepts);
  // Put concepts above the child's age last. They may have been added since the child completed all the others.
  concepts = ListQuery::OrderBy(concepts, [&](const Concept& each) { return each.kelvra_age.value_or(0) > age; });
  concepts.resize(std::min<size_t>(concepts.size(), maxReviseConcepts));
  return concepts;
}

// Returns random questions about these concepts, in equal shares, but none of the `mistakes`.
Task<Questions> QuestionsAbout(std::vector<int> conceptIds, size_t count, Questions mistakes) {
  auto highestNumbers = co_await QuestionDAO::Instance->GetMaximumQuestionNumbersFromConceptIds(conceptIds);
  std::vector<std::pair<int32_t, int32_t>> pairs;
  for (int conceptId : conceptIds) {
    const size_t share = (count + conceptIds.size() - 1) / conceptIds.size();  // rounded up
    for (int number : RandomNumbers(conceptId, highestNumbers[conceptId], share, mistakes))
      pairs.emplace_back(conceptId, number);
  }

  Questions questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptIdAndQuestionNumberPairs(pairs);
  Shuffle(questions);
  questions.resize(std::min(questions.size(), count));
  co_return questions;
}

}  // namespace

Task<std::vector<Question>> QuestionSchedulerManager::GetReviseQuestions(
    std::vector<Concept> concepts, std::map<int, ConceptMistakes> conceptMistakes) {
  const Decimal age = ExerciseBuilders::KelvraAge();
  const bool hasDoneAll = CurrentStateManager::GetJsonProperty(StateKeys::appCompletionMessageShown);
  concepts = hasDoneAll ? RandomConceptsUpTo(age, concepts) : ConceptsJustBelow(age, concepts);

  const Questions mistakes = co_await ReviseMistakes(conceptMistakes);
  const size_t questionCount = ExerciseBuilders::reviseSize - mistakes.size();
  const std::vector<int> conceptIds = ListQuery::Select(concepts, &Concept::id);
  Questions questions = co_await QuestionsAbout(conceptIds, questionCount, mistakes);
  questions.insert(questions.end(), mistakes.begin(), mistakes.end());
  co_return questions;
}
