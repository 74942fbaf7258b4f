// The results of a sixty-second challenge. The stars are stored straight away, so collecting them is only a
// celebration.
#pragma once

#include "games/challenge/SixtySecondChallenge.h"
#include "rewards/TargetGauge.h"

class SixtySecondChallengeResults : public Component {
 public:
  Ref<AudioSource> fanfareSound;
  Ref<CTAButton> collectStars, playAgain;
  Ref<Text> labelAccuracy, labelScore, labelPoints, performanceHeader, trophyName, trophyScore;
  Ref<SceneObject> confetti;
  Ref<TargetGauge> targetGauge;
  Ref<ChoiceModal> choiceModal;
  Ref<View> introView;
  std::string tablesIcon;

  Task<void> UpdateResults(ChallengeScore result);
  Task<void> CollectStarsPressed();
  Task<void> PlayAgainPressed();
  void LoadMainMenu();

  FIELDS(fanfareSound, collectStars, playAgain, labelAccuracy, labelScore, labelPoints, performanceHeader, trophyName,
         trophyScore, confetti, targetGauge, choiceModal, introView, tablesIcon)
  ACTIONS(CollectStarsPressed, PlayAgainPressed)

 private:
  ChallengeScore score;

  bool CanCollectStars() const;
  void UpdateTexts();
  void UpdateButtons();
  void SetButtonsInteractable(bool on);
  void OfferAnotherTry();
  Task<void> Record();
  Task<void> CollectStars();
};
