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

namespace SceneParameters {

// --- The exercise
inline std::vector<Question> questions;
inline std::vector<QuestionResponse> responses;
inline std::vector<QuestionResponse> preImprovingScoreQuestionResponses;  // of the run that is being improved
inline std::string exercise;                                              // "xADay"
inline int exerciseAttempt = 1;
inline int64_t exerciseTimestamp = -1;  // of the exercise that an improved run replaces; -1 for a first run
inline std::string previousExerciseAttemptDate;
inline std::optional<int> assignmentId;
inline int tablesQuestion = 0;
inline bool isYesterdaysWork = false;  // the exercise counts for yesterday

// --- Its concept page
inline int conceptId = 0;
inline int conceptStars = 0, conceptMaxStars = 0, conceptStarsOnFirstAttempt = 0;
inline int conceptTimeTaken = 0;  // seconds
inline std::optional<Constants::ConceptType> conceptType;

// --- The way
inline std::optional<Parent> parent;  // whose children the login scene shows
inline std::string lastScene, navigatingFrom;
inline std::string viewToShow;  // the view that the next scene opens first
// What the learning zone tells the child when it opens next.
inline std::string mainMenuMessageType, mainMenuMessage;

// --- Loading
inline bool sceneLoading = false;
inline bool showLoadingIndicator = true;

struct Parameters {
  std::vector<Question> questions = {};
  std::vector<QuestionResponse> responses = {};
  std::optional<Parent> parent = {};
  bool isYesterdaysWork = false;
  int conceptId = 0;
  int conceptStars = 0;
  int tablesQuestion = 0;
  std::string exercise = {};
  std::string navigatingFrom = {};
  std::string previousExerciseAttemptDate = {};
  std::string viewToShow = {};
  int64_t exerciseTimestamp = -1;
  int exerciseAttempt = 1;
  std::optional<int> assignmentId = {};
  int conceptTimeTaken = 0;
  std::vector<QuestionResponse> preImprovingScoreQuestionResponses = {};
  bool showLoadingIndicator = true;
  std::optional<Constants::ConceptType> conceptType = {};
  int conceptMaxStars = 0;
  int conceptStarsOnFirstAttempt = 0;
};

// Stores all parameters and loads the scene. Is ignored while another scene is being loaded. Without a name it only
// stores them.
void LoadScene(const std::string& sceneName, Parameters parameters = {});
// With everything as it stands.
void LoadSceneWithExistingParameters(const std::string& sceneName);

// How a scene is loaded, with the loading overlay and the clean-up: set by the folder `flow`. It has to set
// `sceneLoading` to false in the end.
inline std::function<void(const std::string& sceneName)> loader;

}  // namespace SceneParameters
