// Questions that developers choose directly, and the check whether a concept's lesson is scrolling or paged.
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/content/CommunicateWithS3.h"
#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "engine/values/Chars.h"
#include "network/ConceptDocuments.h"
#include "network/NetworkManager.h"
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

// Only asks the content bucket if we're online and nothing else gives the answer, because the child is waiting.
Task<bool> QuestionSchedulerManager::IsScrollingConcept(int conceptId) {
  const int product = BuildSettings::Instance->productId;
  const bool hasScrollingConcepts = product == Constants::MATHS || product == Constants::ENGLISH ||
                                    (product == Constants::SPELL && BuildSettings::Instance->isDevelopmentEnabled);
  if (!hasScrollingConcepts) co_return false;
  if (Util::ConceptExists("scrolling", conceptId)) co_return true;

  const bool isOffline = NetworkManager::Instance && !NetworkManager::Instance->internetIsAvailable;
  if (isOffline) co_return false;
  co_return co_await CommunicateWithS3::Exists(Constants::ConceptBucket(), ConceptDocumentKey(conceptId, true));
}
