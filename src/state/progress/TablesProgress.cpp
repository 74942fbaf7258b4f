#include "state/progress/TablesProgress.h"

#include <algorithm>

#include "core/Constants.h"
#include "data/QuestionDAO.h"
#include "localisation/Terms.h"
#include "state/StateConnections.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/KeptAchievements.h"
#include "state/progress/ChallengeResult.h"
#include "state/progress/RecordManager.h"
#include "state/progress/WorkRecordManager.h"

static constexpr int tableCount = 12;

static Json AnswerCounts(int answered, int correct) {
  return Json::Object({{"answered", answered}, {"correct", correct}});
}

// A table is mastered once the child has reached its last question and knows the table well. Returns true if that is
// new.
static bool UpdateMastered(Json table, int highestQuestion) {
  const bool wasMastered = table.Get("mastered", false);
  const bool hasReachedEnd =
      highestQuestion >= 1 && table.Has("question") && table.Get("question", 0) >= highestQuestion;
  if (wasMastered || !hasReachedEnd || !TableAnswers(table).AreAccurate()) return false;

  table.Set("mastered", true);
  table.Set("locked", true);  // the child goes on with the other tables
  table.Set("question", highestQuestion);
  return true;
}

// Mastered tables are locked. Once the last one is mastered, all are unlocked for practice, even if an adult had
// already unlocked some. If an adult has locked all the others, mastering the last open one also unlocks them all,
// because there would be nothing left to play.
void Achievements::UnlockTablesIfAllMasteredOrLocked(Json tables, bool justMastered) {
  bool areAllMastered = true, areAllLocked = true;
  for (int i = 1; i <= tableCount; ++i) {
    const Json table = tables[std::to_string(i)];
    if (!table.IsObject()) return;
    // A table that is only known from a 60-second challenge has neither flag. It doesn't keep the others locked.
    areAllMastered = areAllMastered && table.Get("mastered", true);
    areAllLocked = areAllLocked && table.Get("locked", true);
  }

  const bool hasMasteredLast = areAllMastered && justMastered;
  if (!areAllLocked && !hasMasteredLast) return;
  for (int i = 1; i <= tableCount; ++i) tables[std::to_string(i)].Set("locked", false);
}

static void UpdateTableRecords(const Json& tables) {
  std::string bestTable, trickiestTable;
  double highestAccuracy = -1, lowestAccuracy = 2;  // beyond any real accuracy, so that the first table replaces both
  for (auto& [number, table] : tables.Members()) {
    const TableAnswers answers(table);
    if (answers.answered < 1) continue;
    const double accuracy = answers.Accuracy();
    if (accuracy > highestAccuracy) {
      highestAccuracy = accuracy;
      bestTable = number;
    }
    if (accuracy < lowestAccuracy) {
      lowestAccuracy = accuracy;
      trickiestTable = number;
    }
  }
  if (!bestTable.empty()) RecordManager::UpdateRecord("bestTable", bestTable + "x");
  if (!trickiestTable.empty()) RecordManager::UpdateRecord("trickiestTable", trickiestTable + "x");
}

// Only counts tables that the child has answered questions on.
static int CountMastered(const Json& tables) {
  int masteredTables = 0;
  for (auto& [number, table] : tables.Members()) {
    const bool hasAnswers = TableAnswers(table).answered >= 1;
    if (hasAnswers && table.Get("mastered", false)) ++masteredTables;
  }
  return masteredTables;
}

Json NewTableProgress() {
  return Json::Object({{"locked", false},
                       {"mastered", false},
                       {"accuracy60sPrev", AnswerCounts(0, 0)},
                       {"accuracy60sLast", AnswerCounts(0, 0)},
                       {"accuracyLearn", AnswerCounts(0, 0)}});
}

// The record may also have grown because of another device, so only congratulates the child if they have just mastered
// a table.
static void UpdateMasteredTablesRecord(int masteredTables, const std::string& table, bool justMastered) {
  if (masteredTables < 1) return;
  const bool isRecord =
      RecordManager::UpdateRecord("timesTablesMastered", masteredTables, /*alwaysUpdate=*/false, productSection);
  if (!isRecord || !justMastered) return;
  const bool hasMasteredAll = masteredTables >= tableCount;
  SceneParameters::mainMenuMessageType = "tableMastered";
  SceneParameters::mainMenuMessage =
      hasMasteredAll ? Terms::messageCongratsAllTablesMastered() : Format(Terms::messageTableMastered(), table);
}

Task<void> WorkRecordManager::UpdateTimesTablesLearnData(int newStars, std::vector<QuestionResponse> responses,
                                                         std::vector<Question> correctAnswers, int table) {
  if (!CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData).IsObject()) co_return;
  const int question = SceneParameters::tablesQuestion;
  int highestQuestion = 0;
  if (QuestionDAO::Instance) {
    highestQuestion = co_await QuestionDAO::Instance->GetMaximumQuestionNumberFromConceptId(table);
  }

  const std::string key = std::to_string(table);
  Json tables = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData).Copy();
  if (!tables[key].IsObject()) tables.Set(key, NewTableProgress());

  Json progress = tables[key];
  progress.Set("accuracyLearn", AnswerCounts(int(responses.size()), int(correctAnswers.size())));
  if (!responses.empty() && question > 0) progress.Set("question", question);
  const bool justMastered = UpdateMastered(progress, highestQuestion);
  Achievements::UnlockTablesIfAllMasteredOrLocked(tables, justMastered);
  CurrentStateManager::SetJsonProperty(StateKeys::timesTablesData, tables);

  UpdateTableRecords(tables);
  UpdateMasteredTablesRecord(CountMastered(tables), key, justMastered);
  // The new stars aren't in the total yet.
  UpdateTimesTablesLevel(newStars + CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned));
  co_await AppHooks::UpdateBadgeProgress("MASTEREDTIMESTABLE");
}

static void StoreChallengeAccuracy(Json table, int answered, int correct, bool newExercise) {
  Json previous = table.GetOrAddObject("accuracy60sPrev");
  Json last = table.GetOrAddObject("accuracy60sLast");
  if (newExercise) {
    previous.Set("answered", last["answered"]);
    previous.Set("correct", last["correct"]);
  }
  last.Set("answered", answered);
  last.Set("correct", correct);
}

void WorkRecordManager::UpdateChallengeData(const std::vector<QuestionResponse>& responses,
                                            const std::vector<Question>& correctAnswers, bool newExercise) {
  const ChallengeResult result(responses, correctAnswers);
  Json tables = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData).Copy();
  for (size_t i = 0; i < result.tables.size() && tables.IsObject(); ++i) {
    const auto [answered, correct] = result.tables[i];
    StoreChallengeAccuracy(tables.GetOrAddObject(std::to_string(i + 1)), answered, correct, newExercise);
  }
  CurrentStateManager::SetJsonProperty(StateKeys::timesTablesData, tables);

  // Counts each right answer like a star here, so a challenge can unlock the next belt a little early.
  UpdateTimesTablesLevel(CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned) + result.correct);
  RecordManager::UpdateRecord("best60Score", result.correct, /*alwaysUpdate=*/false, "tables");
}

// The first belt, level 0, takes 60 stars, and each further one 50 more.
static int LevelForStars(int stars) {
  constexpr int maxLevel = 26;
  const int level = (stars - Constants::tablesLevelAddition) / Constants::tablesLevelMultiplier - 1;
  return std::min(maxLevel, level);
}

void WorkRecordManager::UpdateTimesTablesLevel(int totalStarsEarned) {
  constexpr int noLevel = -1;
  const int currentLevel =
      std::max(noLevel, CurrentStateManager::GetJsonProperty(StateKeys::timesTablesLevel, noLevel));
  const int newLevel = LevelForStars(totalStarsEarned);
  CurrentStateManager::SetJsonProperty(StateKeys::timesTablesLevel, std::max(currentLevel, newLevel));

  const bool hasMoreSpecialMessage = SceneParameters::mainMenuMessageType == "tableMastered";
  if (newLevel <= currentLevel || hasMoreSpecialMessage) return;
  SceneParameters::mainMenuMessageType = "beltUnlocked";
  SceneParameters::mainMenuMessage = Terms::messageBeltUnlocked();
}
