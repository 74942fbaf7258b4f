#include "games/words/WordGamePanel.h"

#include "badges/BadgeManager.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "localisation/Terms.h"

COMPONENT(WordGamePanel)

void WordGamePanel::Open(int words) {
  Ref<TimedWordGame> game = Game();
  wordsFound = words;
  starsEarned = game->starsEarned;
  timeSpent = game->visit.SecondsPlayed();
  answered = saved = false;
  // The game is over, so save its records now, without waiting for a button.
  if (!game->paused && starsEarned > 0) Save();
  UpdateDisplay();
  game->messagePopup->SetActive(false);
  game->gameOverPopup->SetActive(true);
  card->SetActive(true);
  card->SetScale(0.8f);
  Tweens::ScaleTo(*card, 1, 0.25f).With(Ease::OutBack);
  Input::IgnorePressesFor(0.4);  // the child may still be tapping
}

void WordGamePanel::SaveRecords(int wordCount) {
  wordsFound = wordCount;
  starsEarned = Game()->starsEarned;
  UpdateRecords();
}

void WordGamePanel::UpdateDisplay() {
  const bool paused = Game()->paused;
  titleText->SetText(paused ? Terms::titleQuitGame() : Terms::titleGameOver());
  resultsText->SetText((paused ? Terms::messageAreYouSureYouWantToQuit() + " " : "") + ResultSentence());
  quitButtonText->SetText(starsEarned < 1    ? Terms::buttonQuit()
                          : starsEarned == 1 ? Terms::buttonCollectStarAndQuit()
                                             : Terms::buttonCollectStarsAndQuit());
  continueButtonText->SetText(paused ? Terms::buttonKeepPlaying() : Terms::buttonPlayAgain());
  targetGauge->canvasGroup->SetOpacity(0);
}

void WordGamePanel::Save() {
  if (std::exchange(saved, true)) return;
  if (starsEarned > 0) UpdateRecords();
  GameVisit::Record(0, timeSpent);  // without the time that the panel has been open
}

Task<void> WordGamePanel::QuitButtonOnClick() {
  if (std::exchange(answered, true)) co_return;
  Game()->visit.LogTime(NamesForTracking().page);
  Save();
  co_await ShowTargetGauge();
  Game()->Quit();
}

Task<void> WordGamePanel::ContinueButtonOnClick() {
  if (std::exchange(answered, true)) co_return;
  Ref<TimedWordGame> game = Game();
  if (game->paused) {
    game->gameOverPopup->SetActive(false);
    game->KeepPlaying();
    co_return;
  }
  co_await ShowTargetGauge();
  game->gameOverPopup->SetActive(false);
  game->SetUpGame("Timed");
}

Task<void> WordGamePanel::ShowTargetGauge() {
  if (starsEarned > 0) card->SetActive(false);
  co_await GameVisit::AnimateAwardedStars(targetGauge, starsEarned);
  // Update the badges even without new stars. After an earlier game, the app may have been closed before its stars were
  // counted.
  co_await BadgeManager::UpdateBadgeProgress(NamesForTracking().badgeType);
  if (starsEarned < 1) co_return;
  Tweens::FadeTo(*targetGauge->canvasGroup, 0, 0.5f).Delay(0.5f);
  co_await Seconds(1);
}
