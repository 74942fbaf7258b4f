// The child's work, day by day: "workDuringWeek" has a record for each day, which lists every finished exercise.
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

// --- The kinds of exercise by name: their IDs, and the daily totals that they count towards (ExerciseKinds.cpp)
extern const std::map<std::string, int> exerciseIds;
extern const std::map<std::string, std::string> exerciseToWorkRecordMap;
inline int GetExerciseId(ExerciseKind exercise) { return exercise.Id(); }

// --- Day records (WorkRecords.cpp)
// Also stores the exercise's time in the scene parameters, so that a repeated run can find and replace it.
Json CreateExerciseData(ExerciseKind exercise, int points, const std::vector<QuestionResponse>& responses,
                        const std::vector<Question>& correctAnswers);
Json CalculateWorkRecordPropertiesFromExercises(Json workRecord);  // updates the record's totals, and returns it
void FinaliseWorkRecordExercises();
void SaveLastWorkTime();  // so that we notice a long absence
// Removes earlier runs of exercises that the child has repeated to improve the score. Returns true if there were any.
bool RemoveReplacedExercises(Json workRecord);
// Returns the last 28 days, newest first. Today's and yesterday's work is always kept.
std::vector<Json> TrimWorkRecords(std::vector<Json> workRecords);
// Adds up today and the six days before.
int StarsOfLastSevenDays(const std::vector<Json>& workRecords);

// --- Merging two copies of the same days (WorkRecordMerge.cpp). Returns the merged list, and true if it has to be
// stored. The list is null if either document has no days.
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

// --- What a finished exercise changes (TablesProgress.cpp, LearningProgress.cpp). These tasks store everything before
// they wait for badges or the backend.
Task<void> UpdateTimesTablesLearnData(int newStars, std::vector<QuestionResponse> responses,
                                      std::vector<Question> correctAnswers, int table = SceneParameters::conceptId);
void UpdateChallengeData(const std::vector<QuestionResponse>& responses, const std::vector<Question>& correctAnswers,
                         bool newExercise);
void UpdateTimesTablesLevel(int totalStarsEarned);
Task<void> AdvanceKelvraAge(int finishedConcept = SceneParameters::conceptId);
// Completes the assignment with this concept, and reports that to the backend.
Task<void> RemoveAddedExtras(int finishedConcept = SceneParameters::conceptId);

}  // namespace WorkRecordManager
