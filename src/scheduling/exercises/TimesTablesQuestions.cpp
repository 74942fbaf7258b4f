#include <algorithm>
#include <cmath>

#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "data/QuestionDAO.h"
#include "flow/overlays/LoadingIndicator.h"
#include "scheduling/exercises/ExerciseBuilders.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"

using ExerciseBuilders::Questions;

namespace {

constexpr int tablesExerciseSize = 15;

// Brazil and Portugal have their own tables, with concept IDs that are higher by this number.
constexpr int ownTables = 400;
int ConceptOfTable(int table) {
  std::string country = CurrentStateManager::GetJsonProperty(StateKeys::countryCode, "eng");
  return country == "br" || country == "prt" ? table + ownTables : table;
}

// Skips up to 12 questions if the child did well, and goes back by up to three if not.
int StartNumber(const Json& progress) {
  int question = progress.Get("question", 0);
  if (progress["accuracyLearn"].Get("answered", 0) <= 0) return question;
  double answered = 0, correct = 0;
  for (const char* exercise : {"accuracyLearn", "accuracy60sLast", "accuracy60sPrev"}) {
    answered += progress[exercise].Get("answered", 0);
    correct += progress[exercise].Get("correct", 0);
  }
  double accuracy = correct / answered;
  return std::max(1, int(std::nearbyint(accuracy * accuracy * tablesExerciseSize + question - 3)));
}

Task<Questions> QuestionsOfMasteredTable(int conceptId, int highest) {
  int lowest = Util::LoadJson<QuestionSchedulerManager::TableThresholds>("ThresholdParametersTables", 0).okThreshold;
  if (highest - lowest + 1 < tablesExerciseSize) co_return {};
  std::vector<std::pair<int32_t, int32_t>> pairs;
  for (int number : Util::GenerateUniqueRandomNumbers(tablesExerciseSize, lowest, highest + 1)) {
    pairs.emplace_back(conceptId, number);
  }
  co_return co_await QuestionDAO::Instance->GetQuestionsFromConceptIdAndQuestionNumberPairs(pairs);
}

}  // namespace

Task<std::vector<Question>> QuestionSchedulerManager::GetTimesTablesQuestions(int tables) {
  if (LoadingIndicator::Instance) {
    LoadingIndicator::Instance->Show({}, false, LoadingIndicator::GetDefaultQuestionLoadingMessages());
  }
  SceneParameters::conceptId = tables;
  const int table = tables % ownTables;  // an assignment may pass a concept ID, such as 403
  int conceptId = ConceptOfTable(table);
  Json progress =
      CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData.In("versioned"))[std::to_string(table)];
  if (!progress.IsObject()) {
    co_return co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, tablesExerciseSize);
  }
  bool mastered = progress.Get("mastered", false);
  int start = StartNumber(progress);
  int highest = co_await QuestionDAO::Instance->GetMaximumQuestionNumberFromConceptId(conceptId);
  if (mastered) co_return co_await QuestionsOfMasteredTable(conceptId, highest);

  SceneParameters::tablesQuestion = std::min(start, highest);
  co_return co_await QuestionDAO::Instance->GetQuestionsFromConceptId(
      conceptId, std::min(start, highest - tablesExerciseSize + 1), tablesExerciseSize);
}
