#include "games/crossword/CrosswordResults.h"

#include "badges/BadgeManager.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"
#include "games/shared/GameVisit.h"
#include "localisation/Terms.h"

COMPONENT(CrosswordResults)

void CrosswordResults::UpdateDisplay() {
  resultsText->SetText(starsEarned < 2 ? Terms::crosswordGameOverSingular()
                                       : Format(Terms::crosswordGameOver(), starsEarned));
  targetGauge->canvasGroup->SetOpacity(0);
}

void CrosswordResults::StartFireworks() {
  sounds.clear();
  positions.clear();
  overlay->SetActive(true);
  firing = Fire();
}

Routine CrosswordResults::Fire() {
  for (int i = 0; i < 7; ++i) {
    co_await Seconds(0.2);
    Ref<Emitter> firework = fireworks[Random::Whole(0, int(fireworks.size()))];
    firework->object->SetPosition(PickWithoutRepeats(positions, possiblePositions)->Position());
    firework->Play();
    PickWithoutRepeats(sounds, fireworkSounds)->Play();
  }
  co_await Seconds(2.5);
  ShowTargetGauge();
}

void CrosswordResults::OverlayOnClick() {
  firing.Stop();
  ShowTargetGauge();
}

Task<void> CrosswordResults::ShowTargetGauge() {
  overlay->SetActive(false);
  co_await GameVisit::AnimateAwardedStars(targetGauge, starsEarned);
  co_await BadgeManager::UpdateBadgeProgress("XWORDSSTARS");
  Tweens::FadeTo(*targetGauge->canvasGroup, 0, 0.5f).Delay(1);
}
