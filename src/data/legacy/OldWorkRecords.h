// The daily work records in the database of the previous generation of the app. They aren't imported yet.
#pragma once

#include <optional>
#include <string>

#include "engine/values/Decimal.h"
#include "engine/values/Members.h"

namespace OldDatabaseTables {

struct DailyWorkRecordMathsAndEnglish {
  int32_t id = 0;
  std::string studentName;
  int32_t studentId = 0, points = 0;
  std::string date;
  int64_t unixTimestamp = 0, saveTimestamp = 0;
  int32_t timesDoneOnNTW = 0, timesDoneOnXADay = 0, timesDoneOnAddedExtra = 0, timesDoneOnLessonIndex = 0,
          accuracyOnNTW = 0, accuracyOnXADay = 0, accuracyOnAddedExtras = 0, accuracyOnLessonIndex = 0, pointsOnNTW = 0,
          pointsOnXADay = 0, pointsOnAddedExtras = 0, pointsOnLessonIndex = 0, pointsOnGames = 0, secondsOnNTW = 0,
          secondsOnXADay = 0, secondsOnAddedExtras = 0, secondsOnLessonIndex = 0, secondsOnGames = 0, streakToday = 0;
  Decimal kelvraAgeToday;
  std::string newTopic, addedExtraTopic, newTopics, addedExtraTopics, lessonsCompletedFromLessonIndex;
  RECORD(id, studentName, studentId, points, date, unixTimestamp, saveTimestamp, timesDoneOnNTW, timesDoneOnXADay,
         timesDoneOnAddedExtra, timesDoneOnLessonIndex, accuracyOnNTW, accuracyOnXADay, accuracyOnAddedExtras,
         accuracyOnLessonIndex, pointsOnNTW, pointsOnXADay, pointsOnAddedExtras, pointsOnLessonIndex, pointsOnGames,
         secondsOnNTW, secondsOnXADay, secondsOnAddedExtras, secondsOnLessonIndex, secondsOnGames, streakToday,
         kelvraAgeToday, newTopic, addedExtraTopic, newTopics, addedExtraTopics, lessonsCompletedFromLessonIndex)
};

struct DailyWorkRecordTables {
  int32_t id = 0;
  std::string studentName;
  int32_t studentId = 0, points = 0;
  std::string date;
  int64_t unixTimestamp = 0, saveTimestamp = 0;
  int32_t timesDoneOnLearn = 0, timesDoneOnLessonIndex = 0, timesDoneOnChallenge = 0, accuracyOnLearn = 0,
          accuracyOnLessonIndex = 0, accuracyOnChallenge = 0, pointsOnLearn = 0, pointsOnLessonIndex = 0,
          pointsOnChallenge = 0, pointsOnGames = 0, secondsOnLearn = 0, secondsOnLessonIndex = 0,
          secondsOnChallenge = 0, secondsOnGames = 0, streakToday = 0;
  std::string lessonsCompletedFromLessonIndex;
  RECORD(id, studentName, studentId, points, date, unixTimestamp, saveTimestamp, timesDoneOnLearn,
         timesDoneOnLessonIndex, timesDoneOnChallenge, accuracyOnLearn, accuracyOnLessonIndex, accuracyOnChallenge,
         pointsOnLearn, pointsOnLessonIndex, pointsOnChallenge, pointsOnGames, secondsOnLearn, secondsOnLessonIndex,
         secondsOnChallenge, secondsOnGames, streakToday, lessonsCompletedFromLessonIndex)
};

struct DailyWorkRecordSpell {
  int32_t id = 0;
  std::string studentName;
  int32_t studentId = 0, points = 0;
  std::string date;
  int64_t unixTimestamp = 0, saveTimestamp = 0;
  int32_t timesDoneOnRevise = 0, timesDoneOnWords = 0, timesDoneOnAddedExtras = 0, timesDoneOnLessonIndex = 0,
          accuracyOnRevise = 0, accuracyOnWords = 0, accuracyOnAddedExtras = 0, accuracyOnLessonIndex = 0,
          pointsOnRevise = 0, pointsOnWords = 0, pointsOnAddedExtras = 0, pointsOnLessonIndex = 0, pointsOnGames = 0,
          secondsOnRevise = 0, secondsOnWords = 0, secondsOnAddedExtras = 0, secondsOnLessonIndex = 0,
          secondsOnGames = 0, streakToday = 0;
  Decimal kelvraAgeToday;
  std::string addedExtraTopic, addedExtraTopics, testsPassedWords, testsPassedAddedExtras,
      lessonsCompletedFromLessonIndex;
  RECORD(id, studentName, studentId, points, date, unixTimestamp, saveTimestamp, timesDoneOnRevise, timesDoneOnWords,
         timesDoneOnAddedExtras, timesDoneOnLessonIndex, accuracyOnRevise, accuracyOnWords, accuracyOnAddedExtras,
         accuracyOnLessonIndex, pointsOnRevise, pointsOnWords, pointsOnAddedExtras, pointsOnLessonIndex, pointsOnGames,
         secondsOnRevise, secondsOnWords, secondsOnAddedExtras, secondsOnLessonIndex, secondsOnGames, streakToday,
         kelvraAgeToday, addedExtraTopic, addedExtraTopics, testsPassedWords, testsPassedAddedExtras,
         lessonsCompletedFromLessonIndex)
};

struct Exercises {
  int32_t id = 0, dailyWorkRecordId = 0, exerciseTypeId = 0;
  int64_t unixTimestamp = 0;
  int32_t points = 0, timeSpent = 0, questionCount = 0;
  std::optional<int32_t> topic;
  std::string questionIds;
  RECORD(id, dailyWorkRecordId, exerciseTypeId, unixTimestamp, points, timeSpent, questionCount, topic, questionIds)
};

struct ExercisesSpell {
  int32_t id = 0, dailyWorkRecordId = 0, exerciseTypeId = 0;
  int64_t unixTimestamp = 0;
  int32_t points = 0, timeSpent = 0, questionCount = 0;
  std::optional<int32_t> topic;
  int32_t isTest = 0;
  std::string questionIds;
  RECORD(id, dailyWorkRecordId, exerciseTypeId, unixTimestamp, points, timeSpent, questionCount, topic, isTest,
         questionIds)
};

struct Questions {
  int32_t id = 0, exerciseId = 0;
  int64_t questionId = 0;
  RECORD(id, exerciseId, questionId)
};

}  // namespace OldDatabaseTables
