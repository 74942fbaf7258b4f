#include "games/words/WordGamePanel.h"

#include "badges/BadgeManager.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "localisation/Terms.h"

COMPONENT(WordGamePanel)

void WordGamePanel::Open(int words) {
  ReadResult(words);
  answered = false;
  saved = false;
  const bool isGameOver = !Game()->paused;
  if (isGameOver && starsEarned > 0) Save();  // now, without waiting for a button

  UpdateDisplay();
  PopUp();
}

void WordGamePanel::ReadResult(int words) {
  Ref<TimedWordGame> game = Game();
  wordsFound = words;
  starsEarned = game->starsEarned;
  timeSpent = game->visit.SecondsPlayed();
}

void WordGamePanel::PopUp() {
  Ref<TimedWordGame> game = Game();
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
  if (Game()->paused) {
    titleText->SetText(Terms::titleQuitGame());
    resultsText->SetText(Terms::messageAreYouSureYouWantToQuit() + " " + ResultSentence());
    continueButtonText->SetText(Terms::buttonKeepPlaying());
  } else {
    titleText->SetText(Terms::titleGameOver());
    resultsText->SetText(ResultSentence());
    continueButtonText->SetText(Terms::buttonPlayAgain());
  }

  std::string quitLabel = Terms::buttonQuit();
  if (starsEarned == 1) quitLabel = Terms::buttonCollectStarAndQuit();
  if (starsEarned > 1) quitLabel = Terms::buttonCollectStarsAndQuit();
  quitButtonText->SetText(quitLabel);
  targetGauge->canvasGroup->SetOpacity(0);
}

void WordGamePanel::Save() {
  if (saved) return;
  saved = true;
  if (starsEarned > 0) UpdateRecords();
  // The stars have been paid one by one. The time doesn't include how long the panel has been open.
  GameVisit::Record(/*stars=*/0, timeSpent);
}

Task<void> WordGamePanel::QuitButtonOnClick() {
  if (answered) co_return;
  answered = true;
  Game()->visit.LogTime(NamesForTracking().page);
  Save();
  co_await ShowTargetGauge();
  Game()->Quit();
}

Task<void> WordGamePanel::ContinueButtonOnClick() {
  if (answered) co_return;
  answered = true;
  Ref<TimedWordGame> game = Game();
  if (game->paused) {
    game->gameOverPopup->SetActive(false);
    game->KeepPlaying();
    co_return;
  }

  co_await ShowTargetGauge();
  game->gameOverPopup->SetActive(false);
  game->SetUpGame("Timed");  // only a timed game ends by itself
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
