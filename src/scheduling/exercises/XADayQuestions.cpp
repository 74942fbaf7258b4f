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
  auto record = mistakes.find(conceptId);
  return record == mistakes.end() ? 1 : std::min(highest - count + 1, record->second.questionNumber);
}

// If both concepts are the same, there is only one to learn.
Task<Questions> LearnTwoConcepts(int first, int second, Mistakes mistakes, size_t aDay) {
  auto highest = co_await QuestionDAO::Instance->GetMaximumQuestionNumbersFromConceptIds({first, second});
  int firstNumber = NextNumber(mistakes, first, highest[first], 3);
  int secondNumber = NextNumber(mistakes, second, highest[second], 2);
  Pairs pairs;
  for (int i = 0; i < 3 && first != second; ++i) AddNew(pairs, {first, firstNumber + i});
  for (int i = 0; i < 2; ++i) AddNew(pairs, {second, secondNumber + i});
  Questions questions = co_await QuestionsByConceptAndNumber(pairs);

  // If there aren't enough questions yet, add more from the second concept: the next ones, and then some earlier ones.
  std::vector<int> earlier;
  for (int number = 1; number < secondNumber; ++number) earlier.push_back(number);
  Shuffle(earlier);
  earlier.resize(std::min<size_t>(earlier.size(), 10));
  for (int next = secondNumber + 2; questions.size() < aDay; ++next) {
    int number = next;
    if (next > highest[second]) {
      if (earlier.empty()) break;
      number = earlier.front();
      earlier.erase(earlier.begin());
    }
    auto question = co_await QuestionDAO::Instance->GetQuestionFromConceptIdAndQuestionNumber(second, number);
    if (question) questions.push_back(*question);
  }
  co_return questions;
}

int CompletedLessonCount() {
  const Json finished = CurrentStateManager::GetJsonProperty("exercisesCompletedByTypeId", "versioned", Json::Object());
  return finished.Get(std::to_string(WorkRecordManager::GetExerciseId(ExerciseNames::newThisWeek)), 0);
}

// Returns two concepts to learn, or nullopt if the child is past the youngest ones. They are the two that were taught
// last, and they are just below the child's age, because each lesson raises the age to that of the next concept. After
// the first lesson, both are the concept of that lesson. Before it, both are new.
std::optional<std::pair<int, int>> ConceptsToLearn(const Concepts& youngestFirst, Decimal age) {
  const auto begin = youngestFirst.begin(), end = begin + youngestConcepts;
  const auto next = std::lower_bound(begin, end, std::optional(age), [](const Concept& learned, const auto& least) {
    return learned.kelvra_age < least;
  });
  if (next == end) return std::nullopt;
  if (const int taught = std::min<int>(CompletedLessonCount(), next - begin); taught > 0)
    return std::pair((next - std::min(taught, 2))->id, (next - 1)->id);
  if ((end - 1)->kelvra_age == age) return std::nullopt;
  const auto first = std::min(next, end - 2);
  return std::pair(first->id, (first + 1)->id);
}

// --- Mixed practice

// Walks down the list of concepts, choosing one of two neighbours each time. Starts over at the end.
struct ConceptWalk {
  const Concepts& concepts;  // oldest first
  size_t low = Beginning();

  size_t Beginning() const { return concepts.size() > 6 ? 4 : 0; }
  int Draw(size_t step) {
    int id = GetSafeIndex(concepts, Random::Whole(low, low + 2)).id;
    low += step;
    if (low + 2 > concepts.size()) low = Beginning();
    return id;
  }
};

Task<std::optional<Question>> RandomMistake(Concepts concepts, Mistakes mistakes) {
  std::vector<int64_t> ids;
  for (const auto& [conceptId, record] : mistakes) {
    if (std::ranges::count(concepts, conceptId, &Concept::id) == 0) continue;
    ids.insert(ids.end(), record.mistakeIds.begin(), record.mistakeIds.end());
  }
  for (int64_t id : Shuffle(ids)) {
    if (auto question = co_await QuestionDAO::Instance->GetQuestionFromId(id)) co_return question;
  }
  co_return std::nullopt;
}

struct DueQuestion {
  int number = 0, last = 0;  // its number, and that of the concept's last question
};

// Returns the next question for each concept. If the child has finished a concept, this is a random one of its last
// questions.
Task<std::map<int, DueQuestion>> DueQuestions(Concepts concepts, Mistakes mistakes) {
  constexpr int unpractised = 16;
  std::vector<int> ids = ListQuery::Select(concepts, &Concept::id);
  auto highest = co_await QuestionDAO::Instance->GetMaximumQuestionNumbersFromConceptIds(ids);
  std::map<int, DueQuestion> due;
  for (const Concept& learned : concepts) {
    auto record = mistakes.find(learned.id);
    int number = record == mistakes.end() ? unpractised : record->second.questionNumber, last = highest[learned.id];
    if (number > last) number = Random::Whole(std::min(last, unpractised), last + 1);
    due[learned.id] = {number, last};
  }
  co_return due;
}

// Returns two questions at the child's level, and one from each of two slightly easier concepts.
Pairs FirstPairs(const Concepts& concepts, std::map<int, DueQuestion>& due) {
  Pairs pairs;
  int level = concepts[0].id, number = std::min(due[level].last - 1, due[level].number);
  if (number > 0) pairs = {{level, number}, {level, number + 1}};
  for (int place : {1, Random::Whole(2, 4)}) {
    int id = GetSafeIndex(concepts, place).id;
    AddNew(pairs, {id, due[id].number});
  }
  return pairs;
}

Task<Questions> PractiseMixed(Concepts concepts, Mistakes mistakes, size_t aDay) {
  if (concepts.empty()) co_return {};
  std::optional<Question> mistake = co_await RandomMistake(concepts, mistakes);
  concepts = ListQuery::OrderBy(concepts, [](const Concept& learned) { return -*learned.kelvra_age; });
  std::map<int, DueQuestion> due = co_await DueQuestions(concepts, mistakes);

  Questions questions;
  Pairs asked = FirstPairs(concepts, due);
  ConceptWalk walk{concepts};
  size_t wanted = aDay - (mistake ? 1 : 0);
  // Some of the chosen questions may have been asked already, or not exist. The next round makes up for them.
  for (int round = 0; round < 10 && questions.size() < wanted; ++round) {
    for (size_t drawn = questions.size() + asked.size(); drawn < wanted; ++drawn) {
      int id = walk.Draw(questions.size() < 7 ? 2 : 4);
      Pair pair(id, due[id].number);
      if (std::ranges::count(questions, pair, PairOf) == 0) AddNew(asked, pair);
    }
    if (mistake) std::erase(asked, PairOf(*mistake));
    Append(questions, co_await QuestionsByConceptAndNumber(asked));
    asked.clear();
  }
  if (mistake) questions.push_back(*mistake);
  co_return questions;
}

}  // namespace

Task<std::vector<Question>> QuestionSchedulerManager::GetXADayQuestions(
    std::vector<Concept> concepts, std::map<int, ConceptMistakes> conceptMistakes) {
  Decimal age = ExerciseBuilders::KelvraAge(4);
  size_t aDay = co_await Util::GetNumberOfQuestionsInXADay();
  std::erase_if(concepts, [](const Concept& learned) { return learned.kelvra_age.value_or(0) <= 0; });
  if (concepts.size() < minConcepts) co_return {};
  concepts = ListQuery::OrderBy(concepts, &Concept::kelvra_age);

  if (const auto learned = ConceptsToLearn(concepts, age))
    co_return co_await LearnTwoConcepts(learned->first, learned->second, conceptMistakes, aDay);
  Decimal maxAge = std::max(age, *concepts[youngestConcepts].kelvra_age);
  const bool keepsTheCap = concepts.front().kelvra_age >= maxAge;  // no concept is younger, so keep those at `maxAge`
  std::erase_if(concepts, [&](const Concept& learned) {
    return keepsTheCap ? learned.kelvra_age > maxAge : learned.kelvra_age >= maxAge;
  });
  co_return co_await PractiseMixed(concepts, conceptMistakes, aDay);
}
