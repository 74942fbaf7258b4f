#include "FourWeeks.h"

#include "state/ExerciseNames.h"
#include "state/progress/Days.h"

static Json ExercisesAbout(int conceptId) {
  using namespace ExerciseNames;
  Json questionIds = Json::List();
  for (int number = 1; number <= 10; ++number) questionIds.Add(conceptId * 1000 + number);
  Json exercises = Json::List();
  for (const ExerciseKind exercise : {xADay, newThisWeek, trickyQuestions, powerUp, xADay, addedExtra}) {
    exercises.Add(Json::Object({{"exerciseTypeId", exercise.Id()},
                                {"topic", conceptId},
                                {"points", 9},
                                {"questionCount", 10},
                                {"allQuestionIds", questionIds}}));
  }
  return exercises;
}

Json FourWeeksOfWork(int firstConcept) {
  Json days = Json::List();
  for (int daysAgo = 0; daysAgo < 28; ++daysAgo) {
    days.Add(Json::Object({{"unixTimestamp", Days::TodayStart() - daysAgo * Days::length},
                           {"exercises", ExercisesAbout(firstConcept + daysAgo)}}));
  }
  return days;
}
