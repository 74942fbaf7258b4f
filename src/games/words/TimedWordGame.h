// What the word search and muddle share: two ways to play, a clock, hint buttons, stars for every five points, and the
// panel that asks whether to stop.
#pragma once

#include <string>
#include <vector>

#include "core/content/Dictionaries.h"
#include "engine/animation/Emitter.h"
#include "engine/audio/AudioSource.h"
#include "engine/text/Text.h"
#include "engine/ui/View.h"
#include "engine/widgets/Button.h"
#include "games/shared/GameVisit.h"
#include "games/shared/StarCounter.h"
#include "state/document/StateSection.h"

class TimedWordGame : public Component {
 public:
  Ref<Dictionaries> dictionaries;
  Ref<View> introView;
  Ref<StarCounter> starCounter;
  std::vector<Ref<Button>> hintButtons;
  Ref<SceneObject> timer, gameOverPopup, messagePopup;
  Ref<Text> timerText, messageText, mostStarsText, mostWordsText;
  Ref<Emitter> sparkles;

  GameVisit visit;
  std::string gameMode;  // "Timed" or "Relaxed"
  bool interactionEnabled = false, paused = false, dragging = false;
  int starsEarned = 0;

  virtual void SetUpGame(std::string mode) = 0;
  virtual void ShowGameOver(bool pauseGame) = 0;  // true: asks whether to stop
  virtual void KeepPlaying() = 0;
  void Quit();

  FIELDS(dictionaries, introView, starCounter, hintButtons, timer, gameOverPopup, messagePopup, timerText, messageText,
         mostStarsText, mostWordsText, sparkles)
  ACTIONS(SetUpGame, ShowGameOver, Quit)

 protected:
  Routine countdown;

  bool IsTimed() const { return gameMode == "Timed"; }
  void BeginGame(const std::string& mode);  // ends the one before
  Routine TimerCountdown(int seconds, float delay, Ref<AudioSource> timerSound);
  // True when it has brought a star, which is paid at once. `game` names its counter of stars, if it has one.
  bool Score(int score, const std::string& game = "");
  virtual void KeepRecords() = 0;  // of the game so far
  void Sparkle(Vec2 canvasPosition);
  void ShowMessage(const std::string& message);
  void ShowRecord(Text& text, const std::string& record, StateSection section) const;
};
