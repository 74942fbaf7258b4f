#include "state/SceneParameters.h"

#include "engine/scenes/Scenes.h"

static void StoreSceneParameters(SceneParameters::Parameters&& given) {
  using namespace SceneParameters;
  questions = std::move(given.questions);
  responses = std::move(given.responses);
  parent = std::move(given.parent);
  isYesterdaysWork = given.isYesterdaysWork;
  conceptId = given.conceptId;
  conceptStars = given.conceptStars;
  tablesQuestion = given.tablesQuestion;
  exercise = std::move(given.exercise);
  navigatingFrom = std::move(given.navigatingFrom);
  previousExerciseAttemptDate = std::move(given.previousExerciseAttemptDate);
  viewToShow = std::move(given.viewToShow);
  exerciseTimestamp = given.exerciseTimestamp;
  exerciseAttempt = given.exerciseAttempt;
  assignmentId = given.assignmentId;
  conceptTimeTaken = given.conceptTimeTaken;
  preImprovingScoreQuestionResponses = std::move(given.preImprovingScoreQuestionResponses);
  showLoadingIndicator = given.showLoadingIndicator;
  conceptType = given.conceptType;
  conceptMaxStars = given.conceptMaxStars;
  conceptStarsOnFirstAttempt = given.conceptStarsOnFirstAttempt;
}

void SceneParameters::LoadScene(const std::string& sceneName, Parameters parameters) {
  if (!sceneName.empty() && sceneLoading) return;
  StoreSceneParameters(std::move(parameters));
  if (!sceneName.empty()) LoadSceneWithExistingParameters(sceneName);
}

void SceneParameters::LoadSceneWithExistingParameters(const std::string& sceneName) {
  lastScene = Scenes::Active();
  if (!loader) return;
  sceneLoading = true;
  loader(sceneName);
}
