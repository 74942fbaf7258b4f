// The panel of a TimedWordGame. Shows the result when the time is up, otherwise asks whether to stop.
#pragma once

#include <string>

#include "games/words/TimedWordGame.h"
#include "rewards/TargetGauge.h"
#include "ui/buttons/CTAButton.h"

class WordGamePanel : public Component {
 public:
  Ref<TargetGauge> targetGauge;
  Ref<SceneObject> card;
  Ref<Text> titleText, resultsText, quitButtonText, continueButtonText;

  int starsEarned = 0, wordsFound = 0, timeSpent = 0;

  void Open(int words);             // reads the result from the game
  void SaveRecords(int wordCount);  // updates the child's records while the game goes on
  void UpdateDisplay();
  Task<void> QuitButtonOnClick();
  Task<void> ContinueButtonOnClick();

  FIELDS(targetGauge, card, titleText, resultsText, quitButtonText, continueButtonText)
  ACTIONS(QuitButtonOnClick, ContinueButtonOnClick)

 protected:
  struct TrackingNames {
    std::string page, badgeType;
  };

  Ref<TimedWordGame> Game() const { return object->GetInParents<TimedWordGame>(); }
  virtual TrackingNames NamesForTracking() const { return {}; }
  virtual std::string ResultSentence() const { return ""; }
  virtual void UpdateRecords() {}

 private:
  bool answered = false;  // the child has pressed one of the buttons
  bool saved = false;

  void ReadResult(int words);
  void PopUp();
  void Save();
  Task<void> ShowTargetGauge();
};
