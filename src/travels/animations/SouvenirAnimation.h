// The animation that a souvenir plays after landing on the table. Its object is hidden inside the souvenir, and
// replaces the souvenir's own picture while it plays. Override Plan to say what happens when:
//
//   void Plan(Timeline& time) override {
//     time.Turn(0, 0.4f, *tail, -25, Ease::InSine);
//     time.Play(0.2f, purr);
//   }
//
// The animation ends with the last entry of its timeline. If there are none, it goes on until the suitcase is closed.
#pragma once

#include <functional>

#include "engine/audio/AudioSource.h"
#include "engine/tweens/Tween.h"
#include "travels/suitcase/Souvenir.h"

namespace Travels {

// Times are in seconds from the start. Positions are local.
class Timeline {
 public:
  static constexpr Ease usual = Ease::OutQuad;
  explicit Timeline(EngineObject* owner) : sequence(owner), owner(owner) {}

  void Move(float from, float to, SceneObject& part, Vec2 place, Ease ease = usual);
  void X(float from, float to, SceneObject& part, float x, Ease ease = usual);
  void Y(float from, float to, SceneObject& part, float y, Ease ease = usual);
  void Turn(float from, float to, SceneObject& part, float degrees, Ease ease = usual);  // the shorter way round
  void TurnThrough(float from, float to, SceneObject& part, float degrees, Ease ease = usual);
  void Swing(float from, SceneObject& part, float degrees, int times, float secondsEach);  // 2 times: there and back
  void Scale(float from, float to, SceneObject& part, float scale, Ease ease = usual);
  template <class GraphicOrGroup>
  void Fade(float from, float to, GraphicOrGroup& part, float opacity, Ease ease = usual) {
    Add(from, Tweens::FadeTo(part, opacity, to - from).With(ease));
  }
  void Add(float from, const Tween& tween);
  void At(float time, std::function<void()> action);
  void Play(float time, Ref<AudioSource> sound);
  void Show(float time, Ref<SceneObject> part, bool shown = true);
  void ExtendTo(float time);

  TweenSequence sequence;
  bool isEmpty = true;

 private:
  Ref<EngineObject> owner;
};

}  // namespace Travels

class SouvenirAnimation : public Component {
 public:
  bool isAnimating = false;
  Ref<Souvenir> mySouvenir;

  virtual void Animate();
  virtual void Stop();  // called at the end, or if the suitcase is closed before that

 protected:
  using Timeline = Travels::Timeline;
  virtual void Plan(Timeline& time) = 0;  // also puts the parts into their initial state
  virtual void ResetParts() {}            // called after all tweens have jumped to their ends

  float ClipLength() const;  // returns the length of the first visible picture sequence
  Rect ScreenRect() const;   // returns the screen's area in local coordinates

 private:
  Tween animationSequence;
};
