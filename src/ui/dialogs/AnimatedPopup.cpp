#include "ui/dialogs/AnimatedPopup.h"

#include <algorithm>

#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/ui/Layout.h"

COMPONENT(AnimatedPopup)

void AnimatedPopup::Open() {
  if (IsClosing()) PlayOpening();
  else if (object->ActiveSelf()) FitCard();
  else object->SetActive(true);
}

void AnimatedPopup::OnEnable() { PlayOpening(); }

void AnimatedPopup::PlayOpening() {
  constexpr float overshoot = 1.15f;  // the card grows a little too large first, which makes it bounce
  StopTweens();
  SetPressable(true);
  Input::IgnorePressesFor(fadeTime, &Card());
  Input::IgnoreSecondTap();

  backgroundFraction = 0;
  SetBackgroundFade(backgroundFraction);
  FadeBackgroundTo(1);
  cardFraction = 0;
  FitCard();
  ScaleCardTo(overshoot, scaleTime).Then(this, [this] {
    ScaleCardTo(1, fadeTime - scaleTime).Then(this, [this] { OnOpened(); });
    OnCardGrown();
  });
}

void AnimatedPopup::FitCard() {
  constexpr float margin = 32;  // above and below the card, together
  LayoutNow(Card());
  fittingScale = std::min(1.f, (Stage::Size().y - margin) / std::max(Card().Height(), 1.f));
  ScaleCard(cardFraction);
}

void AnimatedPopup::ScaleCard(float fraction) {
  cardFraction = fraction;
  Card().SetScale(fraction * CardScale() * fittingScale);
}

Tween AnimatedPopup::ScaleCardTo(float fraction, float seconds) {
  return Tweens::Number(Card(), cardFraction, fraction, seconds, [this](float current) { ScaleCard(current); });
}

void AnimatedPopup::ClosePopup(bool animate) {
  if (!object->ActiveSelf()) return;
  const bool isVisible = object->IsActive();
  if (isVisible && !IsClosing()) Input::IgnorePressesFor(fadeTime);
  if (!animate) object->SetActive(false);
  else if (!IsClosing()) PlayClosing();
}

void AnimatedPopup::PlayClosing() {
  StopTweens();
  SetPressable(false);
  TweenSequence sequence(&Card());
  sequence.Append(ScaleCardTo(0, scaleTime)).Insert(0, FadeBackgroundTo(0));
  sequence.Then(this, [this] { object->SetActive(false); });
  closing = sequence;
}

// If the screen is hidden while the dialog closes, the dialog mustn't come back with the screen.
void AnimatedPopup::OnDisable() {
  const bool wasClosing = IsClosing();
  StopTweens();
  if (wasClosing) object->SetActive(false);
}

void AnimatedPopup::StopTweens() {
  closing.Stop();
  Tweens::StopTweensOf(Card());
}

Tween AnimatedPopup::FadeBackgroundTo(float fraction) {
  return Tweens::Number(Card(), backgroundFraction, fraction, fadeTime, [this](float current) {
    backgroundFraction = current;
    SetBackgroundFade(current);
  });
}

void AnimatedPopup::SetPressable(bool on) { object->GetOrAdd<Group>()->interactable = on; }
