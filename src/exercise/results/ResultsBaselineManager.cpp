#include "exercise/results/ResultsBaselineManager.h"

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "exercise/ExerciseAssets.h"
#include "exercise/results/CorrectQuestions.h"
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
  const std::vector<QuestionResponse> responses = SceneParameters::responses;
  const bool isDone = CurrentStateManager::IsAssessmentDone();
  const int allRounds = AssessmentManager::GetMaxIterations();
  const int scoreCount = int(CurrentStateManager::GetAssessmentData(true)->iterationScores.size());
  // The child has just finished a round, so there is at least one.
  const int finishedRounds = std::clamp(scoreCount, 1, int(progressSegments.size()));
  targetGauge->object->SetActive(false);
  targetGauge->onStarsCollected.Add(this, [this] { LoadMainMenu(); });

  ShowPraise(responses);
  SetUpContinueButton(isDone);
  ShowProgress(finishedRounds, allRounds);
  ShowRatings();
  if (isDone) {
    StreakSaverManager::SetStreakSaverEarned(true);  // the reward for finishing the placement
    AnalyticsManager::LogEvent("exercise_completed", "exercise", SceneParameters::exercise.Name());
  }
  const int newStars = isDone ? allRounds * starsPerRound : 0;  // the child gets the stars of all rounds at the end
  {
    ScopedButtonLoading loading(collectStars);
    co_await RecordRound(newStars, responses);
  }
  isRatingPending = true;
  UpdateContinueButton();
}

void ResultsBaselineManager::ShowPraise(const std::vector<QuestionResponse>& responses) {
  constexpr int greatScore = 3;
  const auto correctCount = std::ranges::count_if(responses, &QuestionResponse::IsCorrectOnFirstAttempt);
  const bool isGreat = correctCount >= greatScore;
  performanceMessage->SetText(isGreat ? Terms::titleResultsBaselineGreatScore()
                                      : Terms::titleResultsBaselineSuperEffort());
}

void ResultsBaselineManager::SetUpContinueButton(bool isDone) {
  using enum CTAButton::ButtonIcon;
  const std::string label = isDone ? Terms::buttonCollectMyKelvraStars() : Terms::buttonGoToMyLearningZone();
  collectStars->Initialise(label, None, isDone ? StarIcon : ArrowRight, CTAButton::ColourTheme::Custom,
                           /*interactable=*/false);
  if (isDone) StyleAsStarButton(*collectStars);
}

static std::string ProgressMessage(int roundsLeft) {
  if (CurrentStateManager::IsAssessmentDone()) return Terms::titleResultsBaselineComplete();
  if (roundsLeft == 1) return Terms::titleResultsBaselineStepLeft();
  if (roundsLeft <= 4) return Terms::titleResultsBaselineStepsLeft();
  return Terms::titleResultsBaselineManyStepsLeft();
}

// Shows a segment for each round. The last one has its own pictures, because it's the end of the bar.
void ResultsBaselineManager::ShowProgress(int finishedRounds, int allRounds) {
  const int endSegment = int(progressSegments.size()) - 1;
  const int roundsLeft = allRounds - finishedRounds;
  for (int i = 0; i < endSegment; ++i) {
    progressSegments[i]->object->SetActive(i < allRounds - 1);
    progressSegments[i]->SetPicture(i < finishedRounds ? completeSegment : incompleteSegment);
  }
  progressSegments[endSegment]->SetPicture(roundsLeft > 0 ? incompleteEndSegment : completeEndSegment);

  const int allStars = allRounds * starsPerRound;
  progressMessage->SetText(Format(ProgressMessage(roundsLeft), {{"%d1", roundsLeft}, {"%d2", allStars}}));
}

void ResultsBaselineManager::ShowRatings() {
  for (int i = 0; i < int(confidenceRatings.size()); ++i)
    confidenceRatings[i]->button->onClick.Add(this, [this, rating = i + 1] { SelectConfidence(rating); });

  const Decimal maxAgeWithoutWords = AssessmentManager::GetAssessmentParameters().ratingSliderThreshold;
  const bool isOlder = Decimal(CurrentStateManager::GetActualAge()) > maxAgeWithoutWords;
  confidenceLabels->SetActive(isOlder);
  if (!isOlder) ShowOnlyTwoRatings();
  SelectConfidence(-1);
}

// Younger children only choose between two faces, without words, for the ratings 1 and 3. The faces are those of the
// next higher ratings.
void ResultsBaselineManager::ShowOnlyTwoRatings() {
  for (int i = 0; i < int(confidenceRatings.size()); ++i) {
    const int rating = i + 1;
    const bool isShown = rating == 1 || rating == 3;
    if (isShown) confidenceRatings[i]->leftIcon->SetPicture(confidenceRatings.at(i + 1)->leftIcon->GetPicture());
    confidenceRatings[i]->object->SetActive(isShown);
  }
}

void ResultsBaselineManager::SelectConfidence(int confidence) {
  selectedConfidence = confidence;
  const bool isNothingSelected = confidence == -1;
  for (int i = 0; i < int(confidenceRatings.size()); ++i) {
    const Ref<CTAButton>& button = confidenceRatings[i];
    const bool isSelected = i + 1 == confidence;
    button->leftIcon->SetColor(isSelected || isNothingSelected ? selectedIcon : unselectedIcon);
    button->fill->SetColor(isSelected ? BrandColor::GetBackgroundColor() : Palette::surface);
    button->SetInteractable(!isSelected);
    button->SetPressState(isSelected);
  }
  UpdateContinueButton();
}

Task<void> ResultsBaselineManager::RecordRound(int points, std::vector<QuestionResponse> responses) {
  co_await WorkRecordManager::RecordExerciseAttempt();
  ReleaseExerciseAssets();

  co_await WorkRecordManager::RecordExerciseInWorkRecords("assessment", points, responses,
                                                          QuestionsCorrectAtFirst(responses), /*topic=*/0);
  WorkRecordManager::SaveLastWorkTime();
  if (AppDelegate::Instance) co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();
  fanfareSound->Play();
}

// Adds the rating of the latest round, and adjusts that round's score to it.
static AssessmentData AddRating(AssessmentData data, int rating) {
  data.iterationDifficultyRatings.push_back(rating);
  if (data.iterationScores.empty()) return data;
  const int ratingIndex = rating - 1;
  return AssessmentManager::UpdateLastIterationScore(data, ratingIndex);
}

// The rating adjusts the round's score, and with it the age for which the next round starts. So after the last round,
// it isn't stored.
Task<void> ResultsBaselineManager::RecordRating() {
  if (selectedConfidence < 0 || !isRatingPending) co_return;
  isRatingPending = false;  // stays false, even if the child taps another face while the stars are flying
  UpdateContinueButton();

  AssessmentData data = *CurrentStateManager::GetAssessmentData(true);
  const size_t roundCount = data.iterationScores.size();
  const bool isDone = CurrentStateManager::IsAssessmentDone();
  std::vector<int32_t>& ratings = data.iterationDifficultyRatings;
  while (ratings.size() + 1 < roundCount) ratings.push_back(-1);  // for earlier rounds that weren't rated
  if (!isDone) data = AddRating(data, selectedConfidence);
  CurrentStateManager::SetJsonProperty(StateKeys::assessmentData, data);
  WorkRecordManager::FinaliseWorkRecordExercises();

  if (isDone) AnimateStarsToGauge(int(roundCount) * starsPerRound);
  else LoadMainMenu();
}

// The new stars have been saved already, so the gauge first goes back to the number without them.
void ResultsBaselineManager::AnimateStarsToGauge(int stars) {
  const int starsBefore = std::max(0, CurrentStateManager::GetJsonProperty(StateKeys::starsThisWeek) - stars);
  targetGauge->SetActiveWithoutUpdate();
  targetGauge->pointsText->SetText(std::to_string(starsBefore));
  targetGauge->PointNeedleAtStarsValue(starsBefore);
  targetGauge->AddStarsToGaugeOrHUD(stars, /*starsAlreadyAdded=*/true, /*speedFactor=*/2);
}

void ResultsBaselineManager::LoadMainMenu() { SceneParameters::LoadScene("MainMenu"); }
