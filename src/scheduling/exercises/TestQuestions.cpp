// Questions that developers choose directly.
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Chars.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/SceneParameters.h"

using ExerciseBuilders::Questions;

namespace {

Task<Questions> QuestionsOfTypedIds(std::string questionIds) {
  Questions questions;
  for (const std::string& id : Chars::Split(questionIds, ",")) {
    auto question = co_await QuestionDAO::Instance->GetQuestionFromId(ParseLong(id));
    if (question) questions.push_back(*question);
  }
  co_return questions;
}

}  // namespace

Task<int> ExerciseBuilders::CountryIdOrDefault(std::string countryCode) {
  if (countryCode.empty()) co_return defaultCountryId;
  const int typedId = ParseInt(countryCode);
  if (typedId != 0) co_return typedId;
  co_return co_await QuestionDAO::Instance->GetCountryIdFromCountryCode(countryCode);
}

Task<std::vector<Question>> QuestionSchedulerManager::GetTestQuestions(std::string conceptId, std::string countryCode,
                                                                       std::string questionIds,
                                                                       std::string questionNumber,
                                                                       std::string questionType, bool showExplanation) {
  const bool isFormEmpty = (conceptId + countryCode + questionIds + questionNumber + questionType).empty();
  if (isFormEmpty) co_return {};

  SceneParameters::conceptId = showExplanation ? ParseInt(conceptId) : 0;
  if (!conceptId.empty()) {
    const int firstNumber = ParseInt(questionNumber, 1);
    co_return co_await QuestionDAO::Instance->GetQuestionsFromConceptId(ParseInt(conceptId), firstNumber);
  }
  if (!questionIds.empty()) co_return co_await QuestionsOfTypedIds(questionIds);
  if (questionType.empty()) co_return {};
  const int countryId = co_await ExerciseBuilders::CountryIdOrDefault(countryCode);
  co_return co_await QuestionDAO::Instance->GetQuestionsFromQuestionType(questionType, countryId);
}
