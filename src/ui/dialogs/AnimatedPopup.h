// How the animated dialogs open and close: the card grows in and shrinks away while the background fades. The
// background takes no press while a dialog opens, and nothing does while it closes: that is a second tap. One that is
// shown again meanwhile opens anew. A card that is higher than the screen is made smaller as a whole.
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
  void Open();  // with the new content in place

  virtual SceneObject& Card() const = 0;
  virtual float CardScale() const { return 1; }
  virtual void FadeBackground(float part) {}  // 0: unseen, 1: as dark as it gets
  virtual void OnCardGrown() {}
  virtual void OnOpened() {}

 private:
  Tween closing;
  float cardPart = 0, backgroundPart = 0;  // how much of them is shown
  float fittingScale = 1;

  void PlayOpening();
  void StopTweens();
  void FitCard();
  void ScaleCard(float part);
  Tween ScaleCardTo(float part, float seconds);
  Tween FadeBackgroundTo(float part);
  void TakePresses(bool on);
};
