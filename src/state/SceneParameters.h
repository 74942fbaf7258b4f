// Passes data from one scene to the next. All scenes must be loaded through this:
//
//   SceneParameters::LoadScene("Questions", {.questions = questions, .exercise = "xADay"});
//
// A load replaces all parameters, so copy what you need before your first co_await. Omitted strings and lists are
// empty.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/Constants.h"
#include "data/records/Parent.h"
#include "data/records/Question.h"
#include "data/records/QuestionResponse.h"
#include "state/progress/ExerciseKinds.h"

namespace SceneParameters {

struct Parameters {
  std::vector<Question> questions = {};
  std::vector<QuestionResponse> responses = {};
  std::optional<Parent> parent = {};  // whose children the login scene shows
  bool isYesterdaysWork = false;      // the exercise counts for yesterday
  int conceptId = 0;
  int conceptStars = 0;
  int tablesQuestion = 0;
  ExerciseKind exercise = {};
  std::string navigatingFrom = {};
  std::string previousExerciseAttemptDate = {};
  std::string viewToShow = {};  // the view that the next scene opens first
  // If the child repeats an exercise to improve the score, this is the timestamp of the earlier run, which the new run
  // replaces. For a first run, it's -1.
  int64_t exerciseTimestamp = -1;
  int exerciseAttempt = 1;
  std::optional<int> assignmentId = {};
  int conceptTimeTaken = 0;                                               // seconds
  std::vector<QuestionResponse> preImprovingScoreQuestionResponses = {};  // from that earlier run
  bool showLoadingIndicator = true;
  std::optional<Constants::ConceptType> conceptType = {};
  int conceptMaxStars = 0;
  int conceptStarsOnFirstAttempt = 0;
};

// The parameters of the last load. Each one can also be used by its own name, such as SceneParameters::questions.
inline Parameters given;

inline auto& questions = given.questions;
inline auto& responses = given.responses;
inline auto& parent = given.parent;
inline auto& isYesterdaysWork = given.isYesterdaysWork;
inline auto& conceptId = given.conceptId;
inline auto& conceptStars = given.conceptStars;
inline auto& tablesQuestion = given.tablesQuestion;
inline auto& exercise = given.exercise;
inline auto& navigatingFrom = given.navigatingFrom;
inline auto& previousExerciseAttemptDate = given.previousExerciseAttemptDate;
inline auto& viewToShow = given.viewToShow;
inline auto& exerciseTimestamp = given.exerciseTimestamp;
inline auto& exerciseAttempt = given.exerciseAttempt;
inline auto& assignmentId = given.assignmentId;
inline auto& conceptTimeTaken = given.conceptTimeTaken;
inline auto& preImprovingScoreQuestionResponses = given.preImprovingScoreQuestionResponses;
inline auto& showLoadingIndicator = given.showLoadingIndicator;
inline auto& conceptType = given.conceptType;
inline auto& conceptMaxStars = given.conceptMaxStars;
inline auto& conceptStarsOnFirstAttempt = given.conceptStarsOnFirstAttempt;

// --- Not reset by a load
inline std::string lastScene;
// The message that the learning zone shows when it opens next.
inline std::string mainMenuMessageType, mainMenuMessage;
inline bool sceneLoading = false;

// Stores all parameters and loads the scene. Does nothing if another scene is already loading. Without a scene name,
// only stores the parameters.
void LoadScene(const std::string& sceneName, Parameters parameters = {});
// Loads the scene with the current parameters.
void LoadSceneWithExistingParameters(const std::string& sceneName);

// Loads the scene, including the loading overlay and the clean-up, and sets `sceneLoading` to false at the end.
// app/Connections.cpp sets this function.
inline std::function<void(const std::string& sceneName)> loader;

}  // namespace SceneParameters
