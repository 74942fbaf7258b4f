#include <algorithm>
#include <limits>

#include "core/Constants.h"
#include "data/QuestionDAO.h"
#include "localisation/Terms.h"
#include "state/StateConnections.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/KeptAchievements.h"
#include "state/progress/RecordManager.h"
#include "state/progress/WorkRecordManager.h"

static Json AnswerCounts(int answered, int correct) {
  return Json::Object({{"answered", answered}, {"correct", correct}});
}

// All answers that show how well the child knows a table.
struct TableAnswers {
  int answered = 0, correct = 0;

  explicit TableAnswers(const Json& table) {
    for (auto name : {"accuracyLearn", "accuracy60sLast", "accuracy60sPrev"}) {
      answered += table[name].Get("answered", 0);
      correct += table[name].Get("correct", 0);
    }
  }
  double Accuracy() const { return answered > 0 ? double(correct) / answered : 0; }
  bool IsMastered() const { return int64_t(correct) * 10 > int64_t(answered) * 9; }
};

// Returns true if the table has just been mastered.
static bool RecordTableProgress(Json table, int answered, int correct, int question, int highestQuestion) {
  table.Set("accuracyLearn", AnswerCounts(answered, correct));
  if (answered > 0 && question > 0) table.Set("question", question);
  if (table.Get("mastered", false) || !table.Has("question") || highestQuestion < 1) return false;
  if (table.Get("question", 0) < highestQuestion || !TableAnswers(table).IsMastered()) return false;
  table.Set("mastered", true);
  table.Set("locked", true);
  table.Set("question", highestQuestion);
  return true;
}

// Mastered tables are locked. Once the last one is mastered, all are unlocked for practice, even if an adult had
// already unlocked some. If an adult has locked all the others, mastering the last open one also unlocks them all,
// because there would be nothing left to play.
void Achievements::UnlockTablesIfAllMasteredOrLocked(Json tables, bool justMastered) {
  bool allMastered = true, allLocked = true;
  for (int i = 1; i <= 12; ++i) {
    Json table = tables[std::to_string(i)];
    if (!table.IsObject()) return;
    allMastered = allMastered && table.Get("mastered", true);
    allLocked = allLocked && table.Get("locked", true);
  }
  if (!allLocked && !(allMastered && justMastered)) return;
  for (int i = 1; i <= 12; ++i) tables[std::to_string(i)].Set("locked", false);
}

// Returns how many tables are mastered.
static int UpdateTableRecords(const Json& tables) {
  std::string best, trickiest;
  double highest = -1, lowest = 2;
  int mastered = 0;
  for (auto& [key, table] : tables.Members()) {
    TableAnswers answers(table);
    if (answers.answered < 1) continue;
    double accuracy = answers.Accuracy();
    if (accuracy > highest) highest = accuracy, best = key;
    if (accuracy < lowest) lowest = accuracy, trickiest = key;
    mastered += table.Get("mastered", false);
  }
  if (!best.empty()) RecordManager::UpdateRecord("bestTable", best + "x");
  if (!trickiest.empty()) RecordManager::UpdateRecord("trickiestTable", trickiest + "x");
  return mastered;
}

static Json NewTableProgress() {
  return Json::Object({{"locked", false},
                       {"mastered", false},
                       {"accuracy60sPrev", AnswerCounts(0, 0)},
                       {"accuracy60sLast", AnswerCounts(0, 0)},
                       {"accuracyLearn", AnswerCounts(0, 0)}});
}

Task<void> WorkRecordManager::UpdateTimesTablesLearnData(int points, std::vector<QuestionResponse> responses,
                                                         std::vector<Question> correctAnswers, int table) {
  if (!CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData).IsObject()) co_return;
  int question = SceneParameters::tablesQuestion;
  int highestQuestion = 0;
  if (auto questions = QuestionDAO::Instance) {
    highestQuestion = co_await questions->GetMaximumQuestionNumberFromConceptId(table);
  }

  std::string key = std::to_string(table);
  Json tables = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData).Copy();
  if (!tables[key].IsObject()) tables.Set(key, NewTableProgress());
  const bool justMastered =
      RecordTableProgress(tables[key], int(responses.size()), int(correctAnswers.size()), question, highestQuestion);
  Achievements::UnlockTablesIfAllMasteredOrLocked(tables, justMastered);
  CurrentStateManager::SetJsonProperty(StateKeys::timesTablesData, tables);

  int mastered = UpdateTableRecords(tables);
  // The record may also have grown because of another device, so only congratulate the child if `justMastered` is true.
  if (mastered > 0 && RecordManager::UpdateRecord("timesTablesMastered", mastered, false, "versioned") &&
      justMastered) {
    SceneParameters::mainMenuMessageType = "tableMastered";
    SceneParameters::mainMenuMessage =
        mastered >= 12 ? Terms::messageCongratsAllTablesMastered() : Format(Terms::messageTableMastered(), key);
  }
  // This exercise's stars aren't in the total yet.
  UpdateTimesTablesLevel(points + CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned));
  co_await AppHooks::UpdateBadgeProgress("MASTEREDTIMESTABLE");
}

void WorkRecordManager::UpdateChallengeData(const std::vector<QuestionResponse>& responses,
                                            const std::vector<Question>& correctAnswers, bool newExercise) {
  Json tables = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData).Copy();
  size_t count = std::min({responses.size(), correctAnswers.size(), size_t(12)});
  for (size_t i = 0; i < count && tables.IsObject(); ++i) {
    Json table = tables.GetOrAddObject(std::to_string(i + 1));
    Json previous = table.GetOrAddObject("accuracy60sPrev"), last = table.GetOrAddObject("accuracy60sLast");
    for (auto name : {"answered", "correct"}) {
      if (newExercise) previous.Set(name, last[name]);
    }
    last.Set("answered", responses[i].question ? responses[i].question->question_number : 0);
    last.Set("correct", correctAnswers[i].question_number);
  }
  CurrentStateManager::SetJsonProperty(StateKeys::timesTablesData, tables);

  int score = 0;
  for (auto& question : correctAnswers) score += question.question_number;
  score /= 2;  // each question counts for two tables
  UpdateTimesTablesLevel(CurrentStateManager::GetJsonProperty(StateKeys::totalStarsEarned) + score);
  RecordManager::UpdateRecord("best60Score", score, false, "tables");
}

void WorkRecordManager::UpdateTimesTablesLevel(int totalStarsEarned) {
  int current = std::max(-1, CurrentStateManager::GetJsonProperty(StateKeys::timesTablesLevel, -1));
  int level = (totalStarsEarned - Constants::tablesLevelAddition) / Constants::tablesLevelMultiplier - 1;
  level = std::min(26, level);
  CurrentStateManager::SetJsonProperty(StateKeys::timesTablesLevel, std::max(current, level));
  if (level <= current || SceneParameters::mainMenuMessageType == "tableMastered") return;
  SceneParameters::mainMenuMessageType = "beltUnlocked";
  SceneParameters::mainMenuMessage = Terms::messageBeltUnlocked();
}
