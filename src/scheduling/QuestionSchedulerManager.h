// Chooses the questions that this child gets in an exercise today, and the title and message of its intro screen.
//
//   auto exercise = co_await QuestionSchedulerManager::GetScheduledExerciseData("xADay");
//   SceneParameters::LoadScene("Questions", {.questions = exercise.questions, .exercise = "xADay"});
//
// Most exercises about a single concept store its ID in SceneParameters::conceptId, so read that after the co_await.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "data/records/Concept.h"
#include "data/records/ConceptMistakes.h"
#include "data/records/Question.h"
#include "engine/tasks/Task.h"
#include "state/progress/ExerciseKinds.h"

namespace QuestionSchedulerManager {

inline constexpr int maxTrickyQuestions = 5;

struct ScheduledExerciseData {
  std::vector<Question> practiceQuestions;  // for spelling exercises that offer both practice and a test
  std::vector<Question> questions;
  std::vector<Question> testQuestions;
  std::string message, title;  // may be empty
};

// Some exercises have no questions, title or message. If the concept or the first question can't be found, there are no
// questions, and the title and message say so.
Task<ScheduledExerciseData> GetScheduledExerciseData(ExerciseKind exerciseType);

// --- Questions for single kinds of exercise. The concepts must be those of the child's country.
Task<std::vector<Question>> GetXADayQuestions(std::vector<Concept> concepts,
                                              std::map<int, ConceptMistakes> conceptMistakes);
Task<std::vector<Question>> GetReviseQuestions(std::vector<Concept> concepts,
                                               std::map<int, ConceptMistakes> conceptMistakes);
// Returns 15 questions about a times table, at the child's level. Shows the loading overlay, which the next scene
// hides; if no scene follows, hide it yourself. Sets SceneParameters::conceptId, and also tablesQuestion if the table
// has been rated but isn't mastered yet. `tables` is the number of the table, or its concept's ID.
Task<std::vector<Question>> GetTimesTablesQuestions(int tables);

// For developers: returns a concept's questions. Without a concept, returns the questions with the given IDs ("12,34"),
// or else some questions in the given style. All parameters are as the developer typed them.
Task<std::vector<Question>> GetTestQuestions(std::string conceptId, std::string countryCode, std::string questionIds,
                                             std::string questionNumber, std::string questionType,
                                             bool showExplanation);

// Returns true if the concept's lesson is a scrolling page, and false if it's paged.
Task<bool> IsScrollingConcept(int conceptId);

// The tuning document "ThresholdParametersTables", shared by all products. Decides which question a table starts with.
struct TableThresholds {
  float beltAdditionalMultiplier = 0, beltThresholdMultiplier = 0;
  int32_t amberLightThreshold = 0;
  int32_t easyThreshold = 0;
  int32_t okThreshold = 0;  // mastered tables only use questions from this number on
  int32_t redLightThreshold = 0;
  int32_t trickyThreshold = 0;

  RECORD(beltAdditionalMultiplier, beltThresholdMultiplier, amberLightThreshold, easyThreshold, okThreshold,
         redLightThreshold, trickyThreshold)
};

}  // namespace QuestionSchedulerManager
