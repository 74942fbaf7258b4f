// The questions of the day. Children who are still at the youngest concepts learn two of them, one after the other. All
// others get a mixture: questions at their level, slightly easier ones, and one that they have got wrong before.
#include <algorithm>

#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Random.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/ExerciseNames.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/WorkRecordManager.h"

using ExerciseBuilders::Questions;
using ExerciseBuilders::QuestionsByConceptAndNumber;

namespace {

using Pair = std::pair<int32_t, int32_t>;  // concept and question number
using Pairs = std::vector<Pair>;
using Concepts = std::vector<Concept>;
using Mistakes = std::map<int, ConceptMistakes>;

constexpr size_t minConcepts = 7, youngestConcepts = 5;

Pair PairOf(const Question& question) { return {question.concept_id, question.question_number}; }

void AddNew(Pairs& pairs, Pair pair) {
  if (pair.second >= 1 && std::ranges::count(pairs, pair) == 0) pairs.push_back(pair);
}

void Append(Questions& questions, Questions more) { std::ranges::move(more, std::back_inserter(questions)); }

// --- Learning

// Returns the number of the question at which the child resumes, leaving room for `count` questions.
int NextNumber(const Mistakes& mistakes, int conceptId, int highest, int count) {
  const auto record = mistakes.find(conceptId);
  if (record == mistakes.end()) return 1;
  return std::min(highest - count + 1, record->second.questionNumber);
}

// Returns the numbers of a concept's questions after `last`, followed by up to ten random ones before `first`.
std::vector<int> LaterAndEarlierNumbers(int first, int last, int highest) {
  constexpr size_t maxEarlier = 10;
  std::vector<int> earlierNumbers;
  for (int number = 1; number < first; ++number) earlierNumbers.push_back(number);
  Shuffle(earlierNumbers);
  earlierNumbers.resize(std::min(earlierNumbers.size(), maxEarlier));

  std::vector<int> numbers;
  for (int number = last + 1; number <= highest; ++number) numbers.push_back(number);
  numbers.insert(numbers.end(), earlierNumbers.begin(), earlierNumbers.end());
  return numbers;
}

// Adds questions about a concept until there are enough.
Task<Questions> FillUp(Questions questions, size_t questionCount, int conceptId, std::vector<int> numbers) {
  for (int number : numbers) {
    if (questions.size() >= questionCount) break;
    const auto question = co_await QuestionDAO::Instance->GetQuestionFromConceptIdAndQuestionNumber(conceptId, number);
    if (question) questions.push_back(*question);
  }
  co_return questions;
}

// Returns three questions about the first concept, two about the second, and then more about the second. If both
// concepts are the same, there is only one to learn.
Task<Questions> LearnTwoConcepts(int first, int second, Mistakes mistakes, size_t questionCount) {
  constexpr int firstCount = 3, secondCount = 2;
  auto highest = co_await QuestionDAO::Instance->GetMaximumQuestionNumbersFromConceptIds({first, second});
  const int firstNumber = NextNumber(mistakes, first, highest[first], firstCount);
  const int secondNumber = NextNumber(mistakes, second, highest[second], secondCount);

  Pairs pairs;
  if (first != second) {
    for (int i = 0; i < firstCount; ++i) AddNew(pairs, {first, firstNumber + i});
  }
  for (int i = 0; i < secondCount; ++i) AddNew(pairs, {second, secondNumber + i});
  const Questions questions = co_await QuestionsByConceptAndNumber(pairs);

  const int lastNumber = secondNumber + secondCount - 1;
  const std::vector<int> moreNumbers = LaterAndEarlierNumbers(secondNumber, lastNumber, highest[second]);
  co_return co_await FillUp(questions, questionCount, second, moreNumbers);
}

int CompletedLessonCount() {
  const Json finished =
      CurrentStateManager::GetJsonProperty("exercisesCompletedByTypeId", productSection, Json::Object());
  const int lessonType = WorkRecordManager::GetExerciseId(ExerciseNames::newThisWeek);
  return finished.Get(std::to_string(lessonType), 0);
}

// Returns the two concepts that were taught last. They are just below the child's age, because each lesson raises the
// age to that of the next concept. After the first lesson, both are the concept of that lesson. Before it, both are
// new. Returns nullopt if the child is past the youngest concepts, or starts at the last of them.
std::optional<std::pair<int, int>> ConceptsToLearn(const Concepts& youngestFirst, Decimal age) {
  constexpr int lastIndex = youngestConcepts - 1;
  int nextIndex = 0;  // of the first concept that isn't below the child's age
  while (nextIndex <= lastIndex && youngestFirst[nextIndex].kelvra_age < age) ++nextIndex;
  if (nextIndex > lastIndex) return std::nullopt;

  const int taughtCount = std::min(CompletedLessonCount(), nextIndex);
  if (taughtCount > 0) {
    const int lastTaught = nextIndex - 1;
    const int taughtBefore = taughtCount > 1 ? lastTaught - 1 : lastTaught;
    return std::pair(youngestFirst[taughtBefore].id, youngestFirst[lastTaught].id);
  }

  const bool isAtLastConcept = youngestFirst[lastIndex].kelvra_age == age;
  if (isAtLastConcept) return std::nullopt;
  const int firstNew = std::min(nextIndex, lastIndex - 1);
  return std::pair(youngestFirst[firstNew].id, youngestFirst[firstNew + 1].id);
}

// --- Mixed practice

// Walks down the list of concepts, choosing one of two neighbours each time. Starts over at the end.
struct ConceptWalk {
  const Concepts& concepts;  // oldest first
  size_t low = Beginning();  // index of the next two neighbours

  // Skips the concepts that FirstPairs uses, unless there are too few others.
  size_t Beginning() const { return concepts.size() > 6 ? 4 : 0; }

  // Returns one of the two neighbours, and moves on by `step` concepts.
  int Draw(size_t step) {
    const int id = GetSafeIndex(concepts, Random::Whole(low, low + 2)).id;
    low += step;
    if (low + 2 > concepts.size()) low = Beginning();
    return id;
  }
};

Task<std::optional<Question>> RandomMistake(Concepts concepts, Mistakes mistakes) {
  std::vector<int64_t> ids;
  for (const auto& [conceptId, record] : mistakes) {
    const bool isIncluded = std::ranges::count(concepts, conceptId, &Concept::id) > 0;
    if (isIncluded) ids.insert(ids.end(), record.mistakeIds.begin(), record.mistakeIds.end());
  }
  Shuffle(ids);
  for (int64_t id : ids) {
    const auto question = co_await QuestionDAO::Instance->GetQuestionFromId(id);
    if (question) co_return question;
  }
  co_return std::nullopt;
}

struct DueQuestion {
  int number = 0, last = 0;  // its number, and that of the concept's last question
};

// Returns the next question for each concept. If the child has finished a concept, this is a random one of its last
// questions.
Task<std::map<int, DueQuestion>> DueQuestions(Concepts concepts, Mistakes mistakes) {
  constexpr int firstNumberToPractise = ConceptMistakes::firstNumberToPractise;
  const std::vector<int> ids = ListQuery::Select(concepts, &Concept::id);
  auto highest = co_await QuestionDAO::Instance->GetMaximumQuestionNumbersFromConceptIds(ids);
  std::map<int, DueQuestion> due;
  for (int id : ids) {
    const auto record = mistakes.find(id);
    const int last = highest[id];
    int number = record == mistakes.end() ? firstNumberToPractise : record->second.questionNumber;
    const bool isFinished = number > last;
    if (isFinished) number = Random::Whole(std::min(last, firstNumberToPractise), last + 1);
    due[id] = {number, last};
  }
  co_return due;
}

// Returns two questions at the child's level, and one from each of two slightly easier concepts.
Pairs FirstPairs(const Concepts& concepts, std::map<int, DueQuestion>& due) {
  Pairs pairs;
  const int levelId = concepts[0].id;
  const DueQuestion& dueAtLevel = due[levelId];
  const int number = std::min(dueAtLevel.last - 1, dueAtLevel.number);  // leaves room for the question after it
  if (number > 0) pairs = {{levelId, number}, {levelId, number + 1}};

  constexpr int nextConcept = 1;
  const int easierConcept = Random::Whole(2, 4);  // 2 or 3
  for (int index : {nextConcept, easierConcept}) {
    const int id = GetSafeIndex(concepts, index).id;
    AddNew(pairs, {id, due[id].number});
  }
  return pairs;
}

Task<Questions> PractiseMixed(Concepts concepts, Mistakes mistakes, size_t questionCount) {
  if (concepts.empty()) co_return {};
  const std::optional<Question> mistake = co_await RandomMistake(concepts, mistakes);
  concepts = ListQuery::OrderBy(concepts, [](const Concept& learned) { return -*learned.kelvra_age; });
  std::map<int, DueQuestion> due = co_await DueQuestions(concepts, mistakes);

  Questions questions;
  Pairs chosen = FirstPairs(concepts, due);
  ConceptWalk walk{concepts};
  const size_t newCount = questionCount - (mistake ? 1 : 0);
  // Some of the chosen questions may have been asked already, or not exist. The next round makes up for them.
  constexpr int maxRounds = 10;
  for (int round = 0; round < maxRounds && questions.size() < newCount; ++round) {
    // Once most questions have been found, the others come from every second pair of concepts.
    constexpr size_t mostQuestions = 7, stepToNextPair = 2, stepToSecondPair = 4;
    const size_t step = questions.size() < mostQuestions ? stepToNextPair : stepToSecondPair;
    for (size_t drawn = questions.size() + chosen.size(); drawn < newCount; ++drawn) {
      const int id = walk.Draw(step);
      const Pair pair(id, due[id].number);
      const bool isIncluded = std::ranges::count(questions, pair, PairOf) > 0;
      if (!isIncluded) AddNew(chosen, pair);
    }
    if (mistake) std::erase(chosen, PairOf(*mistake));
    Append(questions, co_await QuestionsByConceptAndNumber(chosen));
    chosen.clear();
  }
  if (mistake) questions.push_back(*mistake);
  co_return questions;
}

// Returns the concepts below the child's age, but at least the five youngest.
Concepts ConceptsToPractise(Concepts youngestFirst, Decimal age) {
  const Decimal ageOfSixth = *youngestFirst[youngestConcepts].kelvra_age;
  const Decimal maxAge = std::max(age, ageOfSixth);
  const bool hasYoungerConcepts = youngestFirst.front().kelvra_age < maxAge;  // if not, keep those at `maxAge`
  std::erase_if(youngestFirst, [&](const Concept& learned) {
    return hasYoungerConcepts ? learned.kelvra_age >= maxAge : learned.kelvra_age > maxAge;
  });
  return youngestFirst;
}

}  // namespace

Task<std::vector<Question>> QuestionSchedulerManager::GetXADayQuestions(
    std::vector<Concept> concepts, std::map<int, ConceptMistakes> conceptMistakes) {
  const Decimal age = ExerciseBuilders::KelvraAge();
  const size_t questionCount = co_await Util::GetNumberOfQuestionsInXADay();
  std::erase_if(concepts, [](const Concept& learned) { return learned.kelvra_age.value_or(0) <= 0; });
  if (concepts.size() < minConcepts) co_return {};
  concepts = ListQuery::OrderBy(concepts, &Concept::kelvra_age);

  const auto toLearn = ConceptsToLearn(concepts, age);
  if (toLearn) co_return co_await LearnTwoConcepts(toLearn->first, toLearn->second, conceptMistakes, questionCount);
  co_return co_await PractiseMixed(ConceptsToPractise(concepts, age), conceptMistakes, questionCount);
}
