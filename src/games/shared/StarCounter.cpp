#include "games/shared/StarCounter.h"

#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"

COMPONENT(StarCounter)

void StarCounter::ResetCounter() {
  emptying.Stop();
  counterText->SetText("0");
  star->SetFill(0);
}

void StarCounter::UpdateCounter(int starsEarned, int totalScore) {
  emptying.Stop();
  counterText->SetText(std::to_string(starsEarned));
  star->SetFill(progressValues.at(size_t(totalScore) % progressValues.size()));
  const bool isFull = star->Fill() == 1;
  if (isFull) emptying = EmptyAfterDelay();
}

Routine StarCounter::EmptyAfterDelay() {
  Tweens::PunchRotation(*object, 14, 0.5f);
  co_await Seconds(0.3);
  star->SetFill(0);
}
