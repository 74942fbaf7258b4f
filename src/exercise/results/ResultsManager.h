// The results of an exercise, and the stars for it. Both buttons only work once the exercise has been recorded.
//
// If there are too many mistakes, the child has to improve their score before they can collect the stars.
// The tuning document "MarkingParameters" says how many are allowed.
#pragma once

#include <string>
#include <vector>

#include "data/records/MarkingParameters.h"
#include "data/records/QuestionResponse.h"
#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "flow/overlays/ProductLogo.h"
#include "rewards/TargetGauge.h"
#include "ui/dialogs/ChoiceModal.h"

class ResultsManager : public Component {
 public:
  Ref<AudioSource> fanfareSound;
  Ref<CTAButton> collectStars, improveScore;
  Ref<Group> starOverlay;  // dims everything but the gauge while stars fly
  Ref<ChoiceModal> noticeModal;
  Ref<TargetGauge> starModal;
  Ref<ProductLogo> character;
  Ref<Image> prize;  // a cup, or if less than half is right, a young plant
  Ref<SceneObject> confetti;
  Ref<Text> labelAccuracy, labelPoints, labelScore, labelTime, performanceHeader, trophyName, trophyScore;

  void CollectStarsPressed();
  void ImproveScorePressed();
  void CollectStars();
  void ExtendStarCollection();  // leaves the screen; called when the stars have arrived, or if there are none
  bool CollectStarsEnabled() const;

  void Start() override { ShowResults(); }

  FIELDS(fanfareSound, collectStars, improveScore, starOverlay, noticeModal, starModal, character, prize, confetti,
         labelAccuracy, labelPoints, labelScore, labelTime, performanceHeader, trophyName, trophyScore)

 private:
  std::vector<QuestionResponse> responses;
  std::vector<Question> correctAnswers;
  MarkingParameters markingParameters;
  bool sceneLoaded = false;  // the buttons work: the exercise has been recorded, and the stars aren't flying yet

  int Total() const { return int(responses.size()); }
  int Correct() const { return int(correctAnswers.size()); }
  int Points() const;
  int AllowedMistakes() const;
  static std::string ProductIcon();

  Task<void> ShowResults();
  void ListenToButtons();
  void SetUpButtons(bool canCollect, bool canImprove);
  void SetLabelTexts();
  void ShowPrize();
  void ShowNotice(const std::string& title, Callback<> onContinue = {});
  Task<void> RecordExercise(bool canCollect);
};
