#include "ui/AnimatedPopup.h"

#include "engine/drawing/Group.h"

COMPONENT(AnimatedPopup)

void AnimatedPopup::Open() {
  if (IsClosing()) PlayOpening();
  object->SetActive(true);
}

void AnimatedPopup::OnEnable() { PlayOpening(); }

void AnimatedPopup::PlayOpening() {
  StopTweens();
  TakePresses(true);
  FadeBackground(backgroundPart = 0);
  FadeBackgroundTo(1);
  Card().SetScale(0);
  Tweens::ScaleTo(Card(), CardScale() * 1.15f, scaleTime).Then(this, [this] {
    Tweens::ScaleTo(Card(), CardScale(), fadeTime - scaleTime).Then(this, [this] { OnOpened(); });
    OnCardGrown();
  });
}

void AnimatedPopup::ClosePopup(bool animate) {
  if (!object->ActiveSelf()) return;
  if (!animate) return object->SetActive(false);
  if (IsClosing()) return;
  StopTweens();
  TakePresses(false);
  TweenSequence sequence(&Card());
  sequence.Append(Tweens::ScaleTo(Card(), 0, scaleTime)).Insert(0, FadeBackgroundTo(0));
  sequence.Then(this, [this] { object->SetActive(false); });
  closing = sequence;
}

// Hidden with its screen while it closes, it must not come back with it.
void AnimatedPopup::OnDisable() {
  bool wasClosing = IsClosing();
  StopTweens();
  if (wasClosing) object->SetActive(false);
}

void AnimatedPopup::StopTweens() {
  closing.Stop();
  Tweens::StopOf(Card());
}

Tween AnimatedPopup::FadeBackgroundTo(float part) {
  return Tweens::Number(Card(), backgroundPart, part, fadeTime, [this](float now) { FadeBackground(backgroundPart = now); });
}

void AnimatedPopup::TakePresses(bool on) { object->GetOrAdd<Group>()->takesPresses = on; }
