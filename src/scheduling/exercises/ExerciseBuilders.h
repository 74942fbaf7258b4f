// How the single kinds of exercise are built. QuestionSchedulerManager.cpp chooses among them.
#pragma once

#include <optional>
#include <utility>

#include "engine/values/Json.h"
#include "scheduling/QuestionSchedulerManager.h"

namespace ExerciseBuilders {

using QuestionSchedulerManager::ScheduledExerciseData;
using Questions = std::vector<Question>;

// What is known about the child when an exercise is built.
struct Learner {
  Decimal kelvraAge;
  std::map<int, ConceptMistakes> conceptMistakes;
  std::vector<Concept> allConcepts;  // of the child's country, with id and age only
  std::vector<Json> workDuringWeek;  // day records
  bool isSpellPracticeTestExercise = false;
};

// --- From the child's progress (ProgressExercises.cpp)
Task<ScheduledExerciseData> TrickyQuestions(Learner learner);
Task<ScheduledExerciseData> NewThisWeek(Learner learner);
Task<ScheduledExerciseData> PowerUp(Learner learner);
Task<ScheduledExerciseData> Words(Learner learner);

// --- Set by a grown-up (AssignmentExercises.cpp)
Task<ScheduledExerciseData> Assignment(Learner learner);
Task<ScheduledExerciseData> CustomAssignment(Learner learner);
// Counted for the assignment that was begun last. Another one starts with its first words.
int AssignmentQuarter();

Task<ScheduledExerciseData> SampleQuestions(Learner learner);

// The id behind "br" or "3"; 1 for an unknown country.
Task<int> TypedCountry(std::string countryCode);

// --- Shared steps (QuestionSchedulerManager.cpp)
ScheduledExerciseData DataNotFound();
Decimal KelvraAge(Decimal unreadable);                                             // 4 until it is known
Task<Questions> QuestionsOfPairs(std::vector<std::pair<int32_t, int32_t>> pairs);  // in the order of the pairs

// The words of a spelling concept come in four quarters. The child practises the first three one after the other; in
// the fourth stage there is a test, too, and in the fifth only the test is left.
inline bool IsPracticeEnabled(int quarter) { return quarter != 5; }
inline bool IsTestEnabled(int quarter) { return quarter >= 4; }
Task<ScheduledExerciseData> AddQuarters(ScheduledExerciseData exercise, int conceptId, int quarter);

}  // namespace ExerciseBuilders
