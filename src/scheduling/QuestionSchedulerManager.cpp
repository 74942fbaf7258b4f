#include "scheduling/QuestionSchedulerManager.h"

#include <algorithm>
#include <functional>

#include "core/BuildSettings.h"
#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Decimal.h"
#include "engine/values/Random.h"
#include "localisation/Terms.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"

using QuestionSchedulerManager::ScheduledExerciseData;

namespace ExerciseBuilders {

static Task<ScheduledExerciseData> XADay(Learner learner) {
  ScheduledExerciseData exercise;
  exercise.title = Format(Terms::exerciseIntroXADayTitle(), co_await Util::GetNumberOfQuestionsInXADay());
  exercise.questions =
      co_await QuestionSchedulerManager::GetXADayQuestions(learner.allConcepts, learner.conceptMistakes);
  co_return exercise;
}

static Task<ScheduledExerciseData> Revise(Learner learner) {
  ScheduledExerciseData exercise;
  exercise.title = Format(Terms::exerciseIntroXADayTitle(), reviseSize);
  exercise.questions =
      co_await QuestionSchedulerManager::GetReviseQuestions(learner.allConcepts, learner.conceptMistakes);
  co_return exercise;
}

static Task<ScheduledExerciseData> Assessment(Learner) {
  const auto record = CurrentStateManager::GetAssessmentData();
  const Decimal startAge = record ? record->iterationStartAge : 0;
  const auto firstQuestion = co_await AssessmentManager::GetNextAvailableQuestion(startAge);
  if (!firstQuestion) co_return DataNotFoundExercise();

  ScheduledExerciseData exercise;
  exercise.questions = AssessmentManager::MakeIterationQuestions(*firstQuestion);
  // The title says how many questions are in this round.
  exercise.title = Format(Terms::exerciseIntroAssessmentTitle(), exercise.questions.size());
  co_return exercise;
}

static const std::map<ExerciseKind, std::function<Task<ScheduledExerciseData>(Learner)>> builders = {
    {ExerciseNames::xADay, XADay},
    {ExerciseNames::revise, Revise},
    {ExerciseNames::assessment, Assessment},
    {ExerciseNames::trickyQuestions, TrickyQuestions},
    {ExerciseNames::newThisWeek, NewThisWeek},
    {ExerciseNames::powerUp, PowerUp},
    {ExerciseNames::words, Words},
    {ExerciseNames::addedExtra, Assignment},
    {ExerciseNames::addedExtraTest, Assignment},
    {ExerciseNames::addedExtraQuestionOnly, Assignment},
    {ExerciseNames::customAddedExtra, CustomAssignment},
    {ExerciseNames::customAddedExtraTest, CustomAssignment},
    {ExerciseNames::sampleQuestions, SampleQuestions},
};

ScheduledExerciseData DataNotFoundExercise() {
  return {.message = Terms::messageExerciseDataNotFound(), .title = Terms::titleExerciseDataNotFound()};
}

Decimal KelvraAge(Decimal unreadable) {
  const auto storedAge =
      CurrentStateManager::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge, std::to_string(defaultKelvraAge));
  return Decimal::Parse(storedAge, unreadable);
}

Task<Questions> QuestionsByConceptAndNumber(std::vector<std::pair<int32_t, int32_t>> pairs) {
  auto indexInPairs = [&](const Question& question) {
    const std::pair pair(question.concept_id, question.question_number);
    return std::ranges::find(pairs, pair) - pairs.begin();
  };
  const Questions questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptIdAndQuestionNumberPairs(pairs);
  co_return ListQuery::OrderBy(questions, indexInPairs);
}

static Task<Questions> QuestionsOfQuarter(int conceptId, int quarterIndex, int quarterSize) {
  const int firstNumber = quarterIndex * quarterSize + 1;
  Questions questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, firstNumber, maxQuestions);
  questions.resize(std::min<size_t>(questions.size(), quarterSize));
  co_return questions;
}

Task<ScheduledExerciseData> AddQuarterQuestions(ScheduledExerciseData exercise, int conceptId, int quarter) {
  constexpr int lastQuarterIndex = 3;
  const int questionCount = co_await QuestionDAO::Instance->GetMaximumQuestionNumberFromConceptId(conceptId);
  const int quarterSize = questionCount / 4;  // rounded down, so up to three words at the end are left out
  const bool hasTest = IsTestEnabled(quarter);
  if (IsPracticeEnabled(quarter)) {
    int practisedIndex = quarter - 1;
    if (hasTest) practisedIndex = Random::Whole(0, lastQuarterIndex);  // 0, 1 or 2: the last quarter is for the test
    exercise.practiceQuestions = co_await QuestionsOfQuarter(conceptId, practisedIndex, quarterSize);
  }
  if (hasTest) exercise.testQuestions = co_await QuestionsOfQuarter(conceptId, lastQuarterIndex, quarterSize);
  co_return exercise;
}

}  // namespace ExerciseBuilders

Task<ScheduledExerciseData> QuestionSchedulerManager::GetScheduledExerciseData(ExerciseKind exerciseType) {
  const auto builder = ExerciseBuilders::builders.find(exerciseType);
  if (builder == ExerciseBuilders::builders.end()) co_return ScheduledExerciseData();

  ExerciseBuilders::Learner learner;
  learner.kelvraAge = ExerciseBuilders::KelvraAge(/*unreadable=*/0);
  learner.conceptMistakes = CurrentStateManager::GetConceptMistakes();
  learner.workDuringWeek = CurrentStateManager::GetJsonPropertyList(StateKeys::workDuringWeek);
  learner.isSpellPracticeTestExercise =
      SceneParameters::viewToShow == "PracticeTest" && BuildSettings::IsCurrentProduct(Constants::SPELL);
  learner.allConcepts = co_await QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns(
      /*columns=*/{}, /*countryId=*/-1, /*shouldReattempt=*/true, /*includeAssignmentOnly=*/true);
  co_return co_await builder->second(std::move(learner));
}
