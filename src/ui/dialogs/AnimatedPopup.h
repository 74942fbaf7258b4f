// Opens and closes the animated dialogs: the card grows in or shrinks away, while the background fades. Only the card
// takes presses while a dialog opens, and nothing does while it closes, because children often tap twice. If a dialog
// is shown while it closes, it opens again. A card that is taller than the screen is scaled down.
#pragma once

#include "engine/objects/Component.h"
#include "engine/tweens/Tween.h"

class AnimatedPopup : public Component {
 public:
  static constexpr float fadeTime = 0.3f, scaleTime = 0.25f;

  virtual void ClosePopup(bool animate = true);
  bool IsClosing() const { return closing.IsRunning(); }

  void OnEnable() override;  // opens
  void OnDisable() override;

 protected:
  void Open();  // call this once the new content is in place

  virtual SceneObject& Card() const = 0;
  virtual float CardScale() const { return 1; }
  virtual void SetBackgroundFade(float fraction) {}  // 0: invisible, 1: fully dark
  virtual void OnCardGrown() {}
  virtual void OnOpened() {}

 private:
  Tween closing;
  float cardFraction = 0, backgroundFraction = 0;  // how far each is shown
  float fittingScale = 1;

  void PlayOpening();
  void PlayClosing();
  void StopTweens();
  void FitCard();
  void ScaleCard(float fraction);
  Tween ScaleCardTo(float fraction, float seconds);
  Tween FadeBackgroundTo(float fraction);
  void SetPressable(bool on);
};
