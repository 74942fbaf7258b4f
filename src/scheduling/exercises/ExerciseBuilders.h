// Builds each kind of exercise. QuestionSchedulerManager.cpp chooses between them.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/values/Json.h"
#include "scheduling/QuestionSchedulerManager.h"

namespace ExerciseBuilders {

using QuestionSchedulerManager::ScheduledExerciseData;
using Questions = std::vector<Question>;

inline constexpr int maxQuestions = 15;  // in an exercise, because the question screen has this many slots for stars
inline constexpr int reviseSize = 7;     // the number of questions in a revision
inline constexpr int defaultKelvraAge = 4;
inline constexpr int defaultCountryId = 1;

// What we know about the child when we build an exercise.
struct Learner {
  Decimal kelvraAge;
  std::map<int, ConceptMistakes> conceptMistakes;
  std::vector<Concept> allConcepts;  // for the child's country, with only ID and age
  std::vector<Json> workDuringWeek;  // day records
  bool isSpellPracticeTestExercise = false;
};

// --- From the child's progress (ProgressExercises.cpp)
Task<ScheduledExerciseData> TrickyQuestions(Learner learner);
Task<ScheduledExerciseData> NewThisWeek(Learner learner);
Task<ScheduledExerciseData> PowerUp(Learner learner);
Task<ScheduledExerciseData> Words(Learner learner);
// Returns the concept that a power-up would repeat: the one with the most mistakes of those that are less than a year
// below the learning age. Leaves out concepts that the child has just repeated, in a power-up or an assignment.
std::optional<int> ConceptToRepeat(const std::vector<Concept>& concepts, Decimal learningAge);

// --- Set by a grown-up (AssignmentExercises.cpp)
Task<ScheduledExerciseData> Assignment(Learner learner);
Task<ScheduledExerciseData> CustomAssignment(Learner learner);
// Returns the quarter that the child has reached in the assignment (see IsPracticeEnabled). It's only stored for the
// assignment started last; all others start at 1.
int QuarterReachedInAssignment();

Task<ScheduledExerciseData> SampleQuestions(Learner learner);

// Converts "br" or "3" to the country's ID. Returns `defaultCountryId` if the country is unknown.
Task<int> CountryIdOrDefault(std::string countryCode);

// --- Shared steps (QuestionSchedulerManager.cpp)
ScheduledExerciseData DataNotFoundExercise();
// Returns the child's learning age: the default if none is stored, or `unreadable` if it isn't a number.
Decimal KelvraAge(Decimal unreadable = defaultKelvraAge);
// Returns the questions in the order of the pairs.
Task<Questions> QuestionsByConceptAndNumber(std::vector<std::pair<int32_t, int32_t>> pairs);

// A spelling concept's words are split into quarters. The child practises the first three, one after the other. When
// `quarter` is 4, there's a test as well as more practice, and when it's 5, only the test is left.
inline bool IsPracticeEnabled(int quarter) { return quarter != 5; }
inline bool IsTestEnabled(int quarter) { return quarter >= 4; }
Task<ScheduledExerciseData> AddQuarterQuestions(ScheduledExerciseData exercise, int conceptId, int quarter);

}  // namespace ExerciseBuilders
