// What a souvenir does when it has landed on the table. Its object lies hidden below the souvenir and stands in for the
// souvenir's own picture while it plays. A member says what happens when:
//
//   void Plan(Timeline& time) override {
//     time.Turn(0, 0.4f, *tail, -25, Ease::InSine);
//     time.Play(0.2f, purr);
//   }
//
// It ends with the last thing on its timeline; one that plans nothing goes on until the suitcase is closed.
#pragma once

#include <functional>

#include "engine/audio/AudioSource.h"
#include "engine/tweens/Tween.h"
#include "travels/suitcase/Souvenir.h"

namespace Travels {

// Times are seconds from the start; places are local.
class Timeline {
 public:
  static constexpr Ease usual = Ease::OutQuad;
  explicit Timeline(Living* owner) : sequence(owner), owner(owner) {}

  void Move(float from, float to, SceneObject& part, Vec2 place, Ease ease = usual);
  void X(float from, float to, SceneObject& part, float x, Ease ease = usual);
  void Y(float from, float to, SceneObject& part, float y, Ease ease = usual);
  void Turn(float from, float to, SceneObject& part, float degrees, Ease ease = usual);  // the short way
  void FullTurn(float from, float to, SceneObject& part, float degrees, Ease ease = usual);
  void Swing(float from, SceneObject& part, float degrees, int times, float secondsEach);  // there and back
  void Scale(float from, float to, SceneObject& part, float scale, Ease ease = usual);
  template <class GraphicOrGroup>
  void Fade(float from, float to, GraphicOrGroup& part, float opacity, Ease ease = usual) {
    Add(from, Tweens::FadeTo(part, opacity, to - from).With(ease));
  }
  void Add(float from, const Tween& tween);
  void At(float time, std::function<void()> action);
  void Play(float time, Ref<AudioSource> sound);
  void Show(float time, Ref<SceneObject> part, bool shown = true);
  void LastUntil(float time);

  TweenSequence sequence;
  bool isEmpty = true;

 private:
  Ref<Living> owner;
};

}  // namespace Travels

class SouvenirAnimation : public Component {
 public:
  bool isAnimating = false;
  Ref<Souvenir> mySouvenir;

  virtual void Animate();
  virtual void Stop();  // at its end, or when the suitcase is closed before that

 protected:
  using Timeline = Travels::Timeline;
  virtual void Plan(Timeline& time) = 0;  // puts the parts in their start state, too
  virtual void ResetParts() {}            // after all moves have jumped to their ends

  float ClipLength() const;  // of the first picture sequence that is shown
  Rect ScreenRect() const;   // as the parts see it

 private:
  Tween animationSequence;
};
