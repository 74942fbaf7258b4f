// The child's work, day by day: every finished exercise stands in the record of its day, in "workDuringWeek".
//
//   co_await WorkRecordManager::RecordExerciseAttempt();                          // for the backend
//   co_await WorkRecordManager::RecordExerciseInWorkRecords(exercise, …);         // in the document
//   …save the student; once the stars are collected: FinaliseWorkRecordExercises()
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "data/records/Question.h"
#include "data/records/QuestionResponse.h"
#include "engine/tasks/Task.h"
#include "engine/values/Json.h"
#include "state/SceneParameters.h"
#include "state/progress/ExerciseAttempt.h"
#include "state/progress/ExerciseKinds.h"

namespace WorkRecordManager {

// --- The kinds of exercise by name: their ids, and the day's totals they count for (ExerciseKinds.cpp)
extern const std::map<std::string, int> exerciseIds;
extern const std::map<std::string, std::string> exerciseToWorkRecordMap;
inline int GetExerciseId(ExerciseKind exercise) { return exercise.Id(); }

// --- Day records (WorkRecords.cpp)
Json CreateExerciseData(ExerciseKind exercise, int points, const std::vector<QuestionResponse>& responses,
                        const std::vector<Question>& correctAnswers);
Json CalculateWorkRecordPropertiesFromExercises(Json workRecord);
void FinaliseWorkRecordExercises();
void RememberTimeOfWork();  // from which a long absence is counted
// Those that an improved run replaced. Whether there were any.
bool RemoveReplacedExercises(Json workRecord);
// The last 28 days, newest first. Today's and yesterday's work always stays.
std::vector<Json> TrimWorkRecords(std::vector<Json> workRecords);
// Today and the six days before. The records stand newest first.
int StarsOfLastSevenDays(const std::vector<Json>& workRecords);

// --- Two copies of the same days (WorkRecordMerge.cpp). The list, and whether it has to be stored; null when one of
// the documents has no days.
std::pair<Json, bool> CompareAndMergeWorkRecords(const Json& baseCurrentState, const Json& currentStateToCompareAgainst,
                                                 const std::string& productName);

// --- Attempts for the backend (ExerciseAttempts.cpp)
std::filesystem::path AttemptsFilePath();
Task<void> RecordExerciseAttempt();
std::vector<ExerciseAttempt> GetExercisesInBacklog();
void DeleteExercisesInBacklog();
void RecordExerciseUploadFailure(const ExerciseAttempt& exercise, const std::string& message);

// --- A finished exercise (ExerciseRecording.cpp)
Task<void> RecordExerciseInWorkRecords(ExerciseKind exercise, int points, std::vector<QuestionResponse> responses,
                                       std::vector<Question> correctAnswers, int topic);

// --- What follows from one (TablesProgress.cpp, LearningProgress.cpp). What is stored is stored before the first wait;
// the tasks go on for the badges and the backend.
Task<void> UpdateTimesTablesLearnData(int points, std::vector<QuestionResponse> responses,
                                      std::vector<Question> correctAnswers, int table = SceneParameters::conceptId);
void UpdateChallengeData(const std::vector<QuestionResponse>& responses, const std::vector<Question>& correctAnswers,
                         bool newExercise);
void UpdateTimesTablesLevel(int totalStarsEarned);
Task<void> AdvanceKelvraAge(int finishedConcept = SceneParameters::conceptId);
Task<void> RemoveAddedExtras(int finishedConcept = SceneParameters::conceptId);

}  // namespace WorkRecordManager
