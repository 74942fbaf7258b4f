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
  exercise.title = Format(Terms::exerciseIntroXADayTitle(), 7);
  exercise.questions =
      co_await QuestionSchedulerManager::GetReviseQuestions(learner.allConcepts, learner.conceptMistakes);
  co_return exercise;
}

static Task<ScheduledExerciseData> Assessment(Learner) {
  auto record = CurrentStateManager::GetAssessmentData();
  auto first = co_await AssessmentManager::GetNextAvailableQuestion(record ? record->iterationStartAge : 0);
  if (!first) co_return DataNotFoundExercise();
  ScheduledExerciseData exercise;
  exercise.questions = AssessmentManager::MakeIterationQuestions(*first);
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
  return Decimal::Parse(CurrentStateManager::GetJsonPropertyAs<std::string>(StateKeys::kelvraAge, "4"), unreadable);
}

Task<Questions> QuestionsByConceptAndNumber(std::vector<std::pair<int32_t, int32_t>> pairs) {
  Questions questions = co_await QuestionDAO::Instance->GetQuestionsFromConceptIdAndQuestionNumberPairs(pairs);
  co_return ListQuery::OrderBy(questions, [&](const Question& question) {
    return std::ranges::find(pairs, std::pair(question.concept_id, question.question_number)) - pairs.begin();
  });
}

static Task<Questions> QuestionsOfQuarter(int conceptId, int quarterIndex, int size) {
  Questions questions =
      co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, quarterIndex * size + 1, 15);
  questions.resize(std::min<size_t>(questions.size(), size));
  co_return questions;
}

Task<ScheduledExerciseData> AddQuarterQuestions(ScheduledExerciseData exercise, int conceptId, int quarter) {
  int size = co_await QuestionDAO::Instance->GetMaximumQuestionNumberFromConceptId(conceptId) / 4;
  if (IsPracticeEnabled(quarter)) {
    int block = IsTestEnabled(quarter) ? Random::Whole(0, 3) : quarter - 1;
    exercise.practiceQuestions = co_await QuestionsOfQuarter(conceptId, block, size);
  }
  if (IsTestEnabled(quarter)) exercise.testQuestions = co_await QuestionsOfQuarter(conceptId, 3, size);
  co_return exercise;
}

}  // namespace ExerciseBuilders

Task<ScheduledExerciseData> QuestionSchedulerManager::GetScheduledExerciseData(ExerciseKind exerciseType) {
  auto builder = ExerciseBuilders::builders.find(exerciseType);
  if (builder == ExerciseBuilders::builders.end()) co_return ScheduledExerciseData();

  ExerciseBuilders::Learner learner;
  learner.kelvraAge = ExerciseBuilders::KelvraAge(0);
  learner.conceptMistakes = CurrentStateManager::GetConceptMistakes();
  learner.workDuringWeek = CurrentStateManager::GetJsonPropertyList(StateKeys::workDuringWeek);
  learner.isSpellPracticeTestExercise =
      SceneParameters::viewToShow == "PracticeTest" && BuildSettings::IsCurrentProduct(Constants::SPELL);
  learner.allConcepts = co_await QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns({}, -1, true, true);
  co_return co_await builder->second(std::move(learner));
}
