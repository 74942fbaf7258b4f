#include "games/words/TimedWordGame.h"

#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "state/progress/RecordManager.h"

COMPONENT(TimedWordGame)

void TimedWordGame::Quit() {
  countdown.Stop();
  GameVisit::LoadGamesMenu();
}

void TimedWordGame::BeginGame(const std::string& mode) {
  countdown.Stop();
  gameMode = mode;
  paused = false;
  dragging = false;
  starsEarned = 0;
  starCounter->ResetCounter();

  const size_t hintCount = IsTimed() ? 3 : 4;
  for (size_t i = 0; i < hintButtons.size(); ++i) {
    hintButtons[i]->object->SetActive(i < hintCount);
    hintButtons[i]->SetPressable(true);
  }
  timer->SetActive(IsTimed());
  introView->Hide(/*animated=*/false);
  visit.Begin();
}

Routine TimedWordGame::TimerCountdown(int seconds, float delay, Ref<AudioSource> timerSound) {
  timerText->SetText(std::to_string(seconds));
  if (delay > 0) co_await Seconds(delay);

  while (seconds > 0) {
    co_await Seconds(1);
    co_await Until([this] { return !paused; });
    --seconds;
    timerText->SetText(std::to_string(seconds));
    const bool isAlmostOver = seconds <= 10;
    if (!isAlmostOver) continue;
    timerSound->Play();
    Tweens::PunchRotation(*timer, 6, 0.4f);
  }
  ShowGameOver(/*pauseGame=*/false);
}

bool TimedWordGame::Score(int score, const std::string& game) {
  constexpr int pointsPerStar = 5;
  const bool earnsStar = starsEarned < score / pointsPerStar;
  if (earnsStar) {
    ++starsEarned;
    SaveRecords();
    GameVisit::AwardOneStar(game);  // paid now, because a relaxed game has no end, and the child may just close the app
  }
  starCounter->UpdateCounter(starsEarned, score);
  return earnsStar;
}

void TimedWordGame::Sparkle(Vec2 canvasPosition) {
  sparkles->object->SetPosition(canvasPosition);
  sparkles->Play();
}

void TimedWordGame::ShowMessage(const std::string& message) {
  messageText->SetText(message);
  messagePopup->SetActive(true);
}

void TimedWordGame::ShowRecord(Text& text, const std::string& record, StateSection section) const {
  text.SetText(std::to_string(RecordManager::GetRecord<int>(record + gameMode, section)));
}
