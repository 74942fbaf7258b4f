// Chooses what an exercise asks this child today, and the texts of its intro screen.
//
//   auto exercise = co_await QuestionSchedulerManager::GetScheduledExerciseData("xADay");
//   SceneParameters::LoadScene("Questions", {.questions = exercise.questions, .exercise = "xADay"});
//
// Most kinds that teach one concept leave it in SceneParameters::conceptId: read it after the wait.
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
  std::vector<Question> practiceQuestions;  // with testQuestions: spelling exercises that offer both
  std::vector<Question> questions;
  std::vector<Question> testQuestions;
  std::string message, title;  // may be empty
};

// Some kinds have neither questions nor texts. When the concept or the first question can't be found, the texts say so
// and there are no questions.
Task<ScheduledExerciseData> GetScheduledExerciseData(ExerciseKind exerciseType);

// --- Lists of single kinds. The concepts are those of the child's country.
Task<std::vector<Question>> GetXADayQuestions(std::vector<Concept> concepts,
                                              std::map<int, ConceptMistakes> conceptMistakes);
Task<std::vector<Question>> GetReviseQuestions(std::vector<Concept> concepts,
                                               std::map<int, ConceptMistakes> conceptMistakes);
// 15 questions of one table, from where the child stands in it. Covers the screen with the loading overlay, which the
// next scene takes away: hide it when none follows. Sets SceneParameters::conceptId and tablesQuestion.
Task<std::vector<Question>> GetTimesTablesQuestions(int tables);

// For developers: the questions of a concept, else those with these ids ("12,34"), else some of a style. All as typed.
Task<std::vector<Question>> GetTestQuestions(std::string conceptId, std::string countryCode, std::string questionIds,
                                             std::string questionNumber, std::string questionType,
                                             bool showExplanation);

// Whether the concept is explained by a scrolling page; the others have a paged explanation.
Task<bool> IsScrollingConcept(int conceptId);

// The tuning document "ThresholdParametersTables", one for all products: the question with which a table begins.
struct TableThresholds {
  float beltAdditionalMultiplier = 0, beltThresholdMultiplier = 0;
  int32_t amberLightThreshold = 0;
  int32_t easyThreshold = 0;
  int32_t okThreshold = 0;  // mastered tables ask from here on
  int32_t redLightThreshold = 0;
  int32_t trickyThreshold = 0;

  RECORD(beltAdditionalMultiplier, beltThresholdMultiplier, amberLightThreshold, easyThreshold, okThreshold,
         redLightThreshold, trickyThreshold)
};

}  // namespace QuestionSchedulerManager
