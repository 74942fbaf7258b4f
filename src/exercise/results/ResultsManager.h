// The end of an exercise: how well it went, and its stars. Records the exercise first; until then both buttons wait.
//
// With too many mistakes the stars can only be collected after the questions have been improved. MarkingParameters.h
// has how many are too many.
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
  Ref<Image> prize;  // a cup, or below half a young plant
  Ref<SceneObject> confetti;
  Ref<Text> labelAccuracy, labelPoints, labelScore, labelTime, performanceHeader, trophyName, trophyScore;

  void CollectStarsPressed();
  void ImproveScorePressed();
  void CollectStars();
  void ExtendStarCollection();  // the stars have arrived: leaves the screen
  bool CollectStarsEnabled() const;

  void Start() override { ShowResults(); }

  FIELDS(fanfareSound, collectStars, improveScore, starOverlay, noticeModal, starModal, character, prize, confetti,
         labelAccuracy, labelPoints, labelScore, labelTime, performanceHeader, trophyName, trophyScore)

 private:
  std::vector<QuestionResponse> responses;
  std::vector<Question> correctAnswers;
  MarkingParameters markingParameters;
  bool sceneLoaded = false;  // everything is recorded: the buttons work

  int Total() const { return int(responses.size()); }
  int Correct() const { return int(correctAnswers.size()); }
  int Points() const;
  static std::string ProductIcon();

  Task<void> ShowResults();
  void ListenToButtons();
  void ShowLabels();
  void ShowPraise();
  void ShowNotice(const std::string& title, Callback<> onContinue = {});
  Task<void> RecordExercise(bool canCollect);
  void ReleaseExercise();
};
