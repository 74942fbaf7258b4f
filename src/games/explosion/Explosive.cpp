#include "games/explosion/ExplosionGame.h"

COMPONENT(Explosive)

void Explosive::Light(int answer, float seconds) {
  label->SetText(std::to_string(answer));
  fuseAnimation = Tweens::SizeTo(*fuseRect, {fuseRect->Width(), 5}, seconds).With(Ease::Linear);

  // The flames flicker at slightly different speeds, depending on the answer.
  const float flickerSeconds = 0.18f + 0.02f * float(answer % 5);
  Tweens::ScaleTo(*flame, Vec2(0.85f, 1.15f), flickerSeconds).Loop(-1, /*pingPong=*/true);

  object->SetScale(0.6f);
  Tweens::ScaleTo(*object, 1, 0.3f).With(Ease::OutBack);
}

void Explosive::Extinguish() {
  fuseAnimation.Stop();
  flame->SetActive(false);
  button->SetPressable(false);
}

void Explosive::SetPaused(bool paused) {
  flame->SetActive(!paused && IsBurning());
  label->object->SetActive(!paused);
}

void Explosive::OnPress() {
  Ref<ExplosionGame> explosionGame = object->GetInParents<ExplosionGame>();
  const bool isCorrect = label->GetText() == explosionGame->CurrentAnswer();
  if (!isCorrect) {
    Input::IgnoreSecondTap();  // a double tap isn't a second mistake
    if (!Tweens::IsTweening(*object)) Tweens::PunchRotation(*object, 10, 0.4f);
    return explosionGame->MarkIncorrect();
  }

  Extinguish();
  puff->SetActive(true);
  explosionGame->MarkCorrect();
  Tweens::FadeTo(*canvasGroup, 0.5f, 1);
}
