#include "badges/BadgeManager.h"
#include "engine/tweens/Tween.h"
#include "games/spaceman/Spaceman.h"
#include "localisation/Terms.h"

COMPONENT(SpacemanGameOver)

void SpacemanGameOver::UpdateDisplay(bool hasWon) {
  success->SetActive(hasWon);
  failure->SetActive(!hasWon);
  if (hasWon) successSound->Play();
  else failureSound->Play();

  Tweens::StopTweensOf(*targetGauge->canvasGroup);
  targetGauge->canvasGroup->SetOpacity(0);
  successMessageText->SetText(Terms::spacemanSuccessSingular());
  failureMessageText->SetText(Format(Terms::spacemanFailure(), {{"%w", "<b>" + wordToFind + "</b>"}}));
  if (hasWon) ShowTargetGauge();
}

Task<void> SpacemanGameOver::ShowTargetGauge() {
  co_await GameVisit::AnimateAwardedStars(targetGauge, starsEarned);
  co_await BadgeManager::UpdateBadgeProgress("SPACEMANSTARS");
  Tweens::FadeTo(*targetGauge->canvasGroup, 0, 0.5f).Delay(1);
}
