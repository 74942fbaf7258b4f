#include "exercise/results/ResultsBaselineManager.h"

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/content/AssetManager.h"
#include "flow/AppDelegate.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/StreakSaverManager.h"
#include "state/progress/WorkRecordManager.h"
#include "ui/buttons/ScopedButtonLoading.h"

COMPONENT(ResultsBaselineManager)

static void StyleAsStarButton(CTAButton& button) {
  button.fill->SetColor(Palette::star);
  button.border->SetColor(Palette::starEdge);
  button.SetContentColour(Palette::text);
  button.rightIcon->object->Find("star")->SetActive(true);
}

Task<void> ResultsBaselineManager::ShowResults() {
  targetGauge->object->SetActive(false);
  targetGauge->onStarsCollected.Add(this, [this] { LoadMainMenu(); });
  for (int i = 0; i < int(confidenceRatings.size()); ++i)
    confidenceRatings[i]->button->onClick.Add(this, [this, rating = i + 1] { SelectConfidence(rating); });

  std::vector<QuestionResponse> responses = SceneParameters::responses;
  auto correct = std::ranges::count_if(responses, &QuestionResponse::IsCorrectOnFirstAttempt);
  performanceMessage->SetText(correct >= 3 ? Terms::titleResultsBaselineGreatScore()
                                           : Terms::titleResultsBaselineSuperEffort());
  using Icon = CTAButton::ButtonIcon;
  bool isDone = CurrentStateManager::IsAssessmentDone();
  collectStars->Initialise(isDone ? Terms::buttonCollectMyKelvraStars() : Terms::buttonGoToMyLearningZone(), Icon::None,
                           isDone ? Icon::StarIcon : Icon::ArrowRight, CTAButton::ColourTheme::Custom, false);
  if (isDone) StyleAsStarButton(*collectStars);

  int allRounds = AssessmentManager::GetMaxIterations();
  int finishedRounds = int(CurrentStateManager::GetAssessmentData(true)->iterationScores.size());
  ShowProgress(std::clamp(finishedRounds, 1, 10), allRounds);
  ShowRatings();
  if (isDone) {
    StreakSaverManager::SetStreakSaverEarned(true);
    AnalyticsManager::LogEvent("exercise_completed", "exercise", SceneParameters::exercise.Name());
  }
  {
    ScopedButtonLoading loading(collectStars);
    co_await RecordRound(isDone ? allRounds * starsPerRound : 0, responses);
  }
  isRatingPending = true;
  UpdateContinueButton();
}

void ResultsBaselineManager::ShowProgress(int finishedRounds, int allRounds) {
  int last = int(progressSegments.size()) - 1;
  for (int i = 0; i < last; ++i) {
    progressSegments[i]->object->SetActive(i < allRounds - 1);
    progressSegments[i]->SetPicture(i < finishedRounds ? completeSegment : incompleteSegment);
  }
  int left = allRounds - finishedRounds;
  progressSegments[last]->SetPicture(left > 0 ? incompleteEndSegment : completeEndSegment);

  std::string message = CurrentStateManager::IsAssessmentDone() ? Terms::titleResultsBaselineComplete()
                        : left == 1                             ? Terms::titleResultsBaselineStepLeft()
                        : left <= 4                             ? Terms::titleResultsBaselineStepsLeft()
                                                                : Terms::titleResultsBaselineManyStepsLeft();
  progressMessage->SetText(Format(message, {{"%d1", left}, {"%d2", allRounds * starsPerRound}}));
}

// Younger children only choose between two faces, without words, for the ratings 1 and 3.
void ResultsBaselineManager::ShowRatings() {
  Decimal threshold = AssessmentManager::GetAssessmentParameters().ratingSliderThreshold;
  bool isOlder = Decimal(CurrentStateManager::GetActualAge()) > threshold;
  confidenceLabels->SetActive(isOlder);
  for (int i = 0; !isOlder && i < int(confidenceRatings.size()); ++i) {
    bool isShown = i == 0 || i == 2;
    if (isShown) confidenceRatings[i]->leftIcon->SetPicture(confidenceRatings.at(i + 1)->leftIcon->GetPicture());
    confidenceRatings[i]->object->SetActive(isShown);
  }
  SelectConfidence(-1);
}

void ResultsBaselineManager::SelectConfidence(int confidence) {
  selectedConfidence = confidence;
  for (int i = 0; i < int(confidenceRatings.size()); ++i) {
    bool isPressed = i == confidence - 1;
    confidenceRatings[i]->leftIcon->SetColor(isPressed || confidence == -1 ? selectedIcon : unselectedIcon);
    confidenceRatings[i]->fill->SetColor(isPressed ? BrandColor::GetBackgroundColor() : Palette::surface);
    confidenceRatings[i]->SetInteractable(!isPressed);
    confidenceRatings[i]->SetPressState(isPressed);
  }
  UpdateContinueButton();
}

Task<void> ResultsBaselineManager::RecordRound(int points, std::vector<QuestionResponse> responses) {
  co_await WorkRecordManager::RecordExerciseAttempt();
  AssessmentManager::ClearConceptCache();
  AssetManager::ReleaseQuestionSprites();
  AssetManager::ReleaseQuestionAudio();
  std::vector<Question> correctAnswers;
  for (const QuestionResponse& response : responses)
    if (response.IsCorrectOnFirstAttempt() && response.question) correctAnswers.push_back(*response.question);
  co_await WorkRecordManager::RecordExerciseInWorkRecords("assessment", points, responses, correctAnswers, 0);
  WorkRecordManager::SaveLastWorkTime();
  if (AppDelegate::Instance) co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();
  fanfareSound->Play();
}

// The rating only changes the round's score if there is another round.
Task<void> ResultsBaselineManager::RecordRating() {
  if (selectedConfidence < 0 || !isRatingPending) co_return;
  isRatingPending = false;  // stays false, even if the child taps another face while the stars are flying
  UpdateContinueButton();
  AssessmentData data = *CurrentStateManager::GetAssessmentData(true);
  size_t rounds = data.iterationScores.size();
  while (data.iterationDifficultyRatings.size() + 1 < rounds) data.iterationDifficultyRatings.push_back(-1);
  bool isDone = CurrentStateManager::IsAssessmentDone();
  if (!isDone) {
    data.iterationDifficultyRatings.push_back(selectedConfidence);
    if (rounds > 0) data = AssessmentManager::UpdateLastIterationScore(data, selectedConfidence - 1);
  }
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, data);
  WorkRecordManager::FinaliseWorkRecordExercises();
  if (isDone) AnimateStarsToGauge(int(rounds) * starsPerRound);
  else LoadMainMenu();
}

void ResultsBaselineManager::AnimateStarsToGauge(int stars) {
  int before = std::max(0, CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek) - stars);
  targetGauge->SetActiveWithoutUpdate();
  targetGauge->pointsText->SetText(std::to_string(before));
  targetGauge->PointNeedleAtStarsValue(before);
  targetGauge->AddStarsToGaugeOrHUD(stars, true, 2);
}

void ResultsBaselineManager::LoadMainMenu() { SceneParameters::LoadScene("MainMenu"); }
