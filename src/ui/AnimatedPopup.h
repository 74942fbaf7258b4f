// How the animated dialogs open and close: the card grows in and shrinks away while the background fades. A
// dialog that closes takes no presses, and one that is shown again meanwhile opens anew.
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
  void Open();

  virtual SceneObject& Card() const = 0;
  virtual float CardScale() const { return 1; }
  virtual void FadeBackground(float part) {}  // 0: unseen, 1: as dark as it gets
  virtual void OnCardGrown() {}
  virtual void OnOpened() {}

 private:
  Tween closing;
  float backgroundPart = 0;

  void PlayOpening();
  void StopTweens();
  Tween FadeBackgroundTo(float part);
  void TakePresses(bool on);
};
