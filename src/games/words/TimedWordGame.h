// Base of the word search and muddle games: two game modes, a timer, hint buttons, a star for every five points, and
// the panel that asks whether to stop.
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
  std::string gameMode;             // "Timed" or "Relaxed"
  bool interactionEnabled = false;  // the child can use the board and the buttons
  bool paused = false;              // while the panel asks whether to stop
  bool dragging = false;            // while a finger selects letters
  int starsEarned = 0;

  virtual void SetUpGame(std::string mode) = 0;
  virtual void ShowGameOver(bool pauseGame) = 0;  // if true, only pauses the game and asks whether to stop
  virtual void KeepPlaying() = 0;
  void Quit();

  FIELDS(dictionaries, introView, starCounter, hintButtons, timer, gameOverPopup, messagePopup, timerText, messageText,
         mostStarsText, mostWordsText, sparkles)
  ACTIONS(SetUpGame, ShowGameOver, Quit)

 protected:
  Routine countdown;

  bool IsTimed() const { return gameMode == "Timed"; }
  void BeginGame(const std::string& mode);  // also ends the previous game
  Routine TimerCountdown(int seconds, float delay, Ref<AudioSource> timerSound);
  // Returns true if this score earns a star, and saves the star straight away. `game` is the name of the game's own
  // star counter, if it has one.
  bool Score(int score, const std::string& game = "");
  virtual void SaveRecords() = 0;  // updates the child's records while the game goes on
  void Sparkle(Vec2 canvasPosition);
  void ShowMessage(const std::string& message);
  void ShowRecord(Text& text, const std::string& record, StateSection section) const;
};
