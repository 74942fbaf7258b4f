// A curtain opens for a few seconds. Then the child answers a question about what was behind it, or looks again.
//
// Question fields: `question` ends with a bar and what is asked afterwards. `a` is the content, and `b` has four
// options, the right one first; commas separate several items in both. `c` has the length of each view in seconds, and
// `d` is how many times the child may look again.
#pragma once

#include "engine/drawing/graphics/Group.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/QuestionStyle.h"

class QSTimer : public QuestionStyle {
 public:
  Ref<Button> revealButton, rewindButton;
  Ref<SceneObject> singleItem, itemRow;         // behind the curtain; only one of them is used
  Ref<SceneObject> squareOptions, wideOptions;  // the tiles for options with one item, and with several
  Ref<SceneObject> contentIndicator, curtainsMain;
  Ref<Graphic> curtainPole;
  Ref<Group> mcStage, stopwatchStage;
  Ref<Image> stopwatchFill;
  Ref<Text> peekAgainLabel;

  void LoadQuestion(const Question& questionData) override;
  void RevealButtonClicked();

  FIELDS(revealButton, rewindButton, singleItem, itemRow, squareOptions, wideOptions, contentIndicator, curtainsMain,
         curtainPole, mcStage, stopwatchStage, stopwatchFill, peekAgainLabel)
  ACTIONS(RevealButtonClicked)

 private:
  static constexpr int DefaultViewTime = 3;  // seconds, if the question gives no times

  QTemplate::SecondPart asked;
  bool hasSpeaker = false;  // false if the question can't be read aloud
  std::string correctOption;
  std::vector<int> viewTimes;
  int maxViews = 0;    // number of views after the first one
  int viewIndex = -1;  // index of the latest view

  void FillOptions(const Question& question);
  void HideQuestion();
  void OpenCurtain();
  Task<void> RunStopwatch();
  int ViewSeconds() const;
  void AskQuestion();
  std::string GetTriesLeft();  // returns the caption for looking again, with the number of tries left
  void Choose(SceneObject& tile, const std::string& option);
};
