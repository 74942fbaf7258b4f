// The results of a round of the placement assessment: praise, the progress so far, and a question about how hard it
// was. The answer changes the round's score, except after the last round, when the child gets the stars for the whole
// assessment.
#pragma once

#include <vector>

#include "data/records/QuestionResponse.h"
#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "rewards/TargetGauge.h"
#include "ui/buttons/CTAButton.h"

class ResultsBaselineManager : public Component {
 public:
  static constexpr int starsPerRound = 5;

  Ref<AudioSource> fanfareSound;
  std::vector<Ref<CTAButton>> confidenceRatings;  // the first one is for rating 1
  Color selectedIcon, unselectedIcon;
  Ref<SceneObject> confidenceLabels, confidenceSection;
  Ref<Text> performanceMessage, progressMessage;
  int selectedConfidence = -1;  // -1 if nothing is selected
  Ref<SceneObject> progressBar;
  std::vector<Ref<Image>> progressSegments;  // the last one is the end of the bar
  Picture completeEndSegment, completeSegment, incompleteEndSegment, incompleteSegment;
  Ref<CTAButton> collectStars;  // the button to continue
  Ref<TargetGauge> targetGauge;

  void SelectConfidence(int confidence);
  void ContinuePressed() { RecordRating(); }
  Task<void> RecordRating();
  void LoadMainMenu();

  void Start() override { ShowResults(); }

  FIELDS(fanfareSound, confidenceRatings, selectedIcon, unselectedIcon, confidenceLabels, confidenceSection,
         performanceMessage, progressMessage, progressBar, progressSegments, completeEndSegment, completeSegment,
         incompleteEndSegment, incompleteSegment, collectStars, targetGauge)
  ACTIONS(ContinuePressed, LoadMainMenu)

 private:
  bool isRatingPending = false;  // the round has been recorded, but not rated yet

  Task<void> ShowResults();
  void ShowPraise(const std::vector<QuestionResponse>& responses);
  void SetUpContinueButton(bool isDone);
  void ShowProgress(int finishedRounds, int allRounds);
  void ShowRatings();
  void ShowOnlyTwoRatings();
  Task<void> RecordRound(int points, std::vector<QuestionResponse> responses);
  void UpdateContinueButton() { collectStars->SetInteractable(isRatingPending && selectedConfidence >= 0); }
  void AnimateStarsToGauge(int stars);
};
