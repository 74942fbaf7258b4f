#include <algorithm>
#include <cmath>

#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "data/QuestionDAO.h"
#include "flow/overlays/LoadingIndicator.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/TablesProgress.h"

using ExerciseBuilders::Questions;

namespace {

constexpr int tablesExerciseSize = 15;

// Brazil and Portugal have their own tables, with concept IDs that are higher by this number.
constexpr int ownTables = 400;
int ConceptOfTable(int table) {
  std::string country = CurrentStateManager::GetJsonProperty(StateKeys::countryCode, "eng");
  return country == "br" || country == "prt" ? table + ownTables : table;
}

// Skips up to 12 questions if the child did well, and goes back by up to three if not. The square keeps most steps
// small: with every answer right, the child skips 12 questions, and with half of them right, only one.
int StartNumber(const Json& progress) {
  constexpr int stepBack = 3;
  const int question = progress.Get("question", 0);
  const bool hasAnswered = progress["accuracyLearn"].Get("answered", 0) > 0;
  if (!hasAnswered) return question;

  const double accuracy = TableAnswers(progress).Accuracy();
  const double start = accuracy * accuracy * tablesExerciseSize + question - stepBack;
  return std::max(1, int(std::nearbyint(start)));
}

// Returns random questions from the harder part of the table.
Task<Questions> QuestionsOfMasteredTable(int conceptId, int highest) {
  const auto thresholds = Util::LoadJson<QuestionSchedulerManager::TableThresholds>("ThresholdParametersTables", 0);
  const int lowest = thresholds.okThreshold;
  const bool hasEnough = highest - lowest + 1 >= tablesExerciseSize;
  if (!hasEnough) co_return {};

  std::vector<std::pair<int32_t, int32_t>> pairs;
  for (int number : Util::GenerateUniqueRandomNumbers(tablesExerciseSize, lowest, highest + 1))
    pairs.emplace_back(conceptId, number);
  co_return co_await QuestionDAO::Instance->GetQuestionsFromConceptIdAndQuestionNumberPairs(pairs);
}

}  // namespace

Task<std::vector<Question>> QuestionSchedulerManager::GetTimesTablesQuestions(int tables) {
  if (LoadingIndicator::Instance)
    LoadingIndicator::Instance->Show({}, false, LoadingIndicator::GetDefaultQuestionLoadingMessages());
  SceneParameters::conceptId = tables;
  const int table = tables % ownTables;  // from 1 to 12, although an assignment may pass a concept ID, such as 403
  const int conceptId = ConceptOfTable(table);
  const Json allProgress = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData.In(productSection));
  const Json progress = allProgress[std::to_string(table)];
  const bool isRated = progress.IsObject();
  if (!isRated) co_return co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, tablesExerciseSize);

  const bool isMastered = progress.Get("mastered", false);
  const int startNumber = StartNumber(progress);
  const int highest = co_await QuestionDAO::Instance->GetMaximumQuestionNumberFromConceptId(conceptId);
  if (isMastered) co_return co_await QuestionsOfMasteredTable(conceptId, highest);

  SceneParameters::tablesQuestion = std::min(startNumber, highest);
  const int lastPossibleStart = highest - tablesExerciseSize + 1;  // later, there wouldn't be enough questions
  const int firstNumber = std::min(startNumber, lastPossibleStart);
  co_return co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, firstNumber, tablesExerciseSize);
}
