// What one scene hands to the next, and the only way to load a scene:
//
//   SceneParameters::LoadScene("Questions", {.questions = questions, .exercise = "xADay"});
//
// A load replaces all of it: copy what you read before your first wait. Texts and lists that were not given are empty.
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
  std::string viewToShow = {};     // the view that the next scene opens first
  int64_t exerciseTimestamp = -1;  // of the exercise that an improved run replaces; -1 for a first run
  int exerciseAttempt = 1;
  std::optional<int> assignmentId = {};
  int conceptTimeTaken = 0;                                               // seconds
  std::vector<QuestionResponse> preImprovingScoreQuestionResponses = {};  // of the run that is being improved
  bool showLoadingIndicator = true;
  std::optional<Constants::ConceptType> conceptType = {};
  int conceptMaxStars = 0;
  int conceptStarsOnFirstAttempt = 0;
};

// What the last load was given, and each part of it by its own name.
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

// --- What a load leaves as it is
inline std::string lastScene;
inline std::string mainMenuMessageType, mainMenuMessage;  // what the learning zone tells the child when it opens next
inline bool sceneLoading = false;

// Stores all parameters and loads the scene. Is ignored while another scene is being loaded. Without a name it only
// stores them.
void LoadScene(const std::string& sceneName, Parameters parameters = {});
// With everything as it stands.
void LoadSceneWithExistingParameters(const std::string& sceneName);

// How a scene is loaded, with the loading overlay and the clean-up: set by the folder `flow`. It has to set
// `sceneLoading` to false in the end.
inline std::function<void(const std::string& sceneName)> loader;

}  // namespace SceneParameters
