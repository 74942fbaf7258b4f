#include "travels/animations/SouvenirAnimation.h"

#include "engine/animation/PictureSequence.h"
#include "engine/objects/Stage.h"

void SouvenirAnimation::Animate() {
  if (isAnimating) return;
  isAnimating = true;
  object->SetActive(true);

  Timeline time(this);
  Plan(time);
  const bool endsByItself = !time.isEmpty;  // if not, ReturnToSuitcase stops it
  if (endsByItself) time.sequence.Then(this, [this] { Stop(); });
  animationSequence = time.sequence;
}

// Hiding the object also stops its sounds.
void SouvenirAnimation::Stop() {
  if (animationSequence.IsRunning()) animationSequence.Complete(/*runCallbacks=*/false);
  ResetParts();
  mySouvenir->AnimationComplete();
  object->SetActive(false);
  isAnimating = false;
}

float SouvenirAnimation::ClipLength() const { return object->GetInSubtree<PictureSequence>()->CurrentClipLength(); }

Rect SouvenirAnimation::ScreenRect() const {
  const Vec2 bottomLeft = object->CanvasToLocal({});
  const Vec2 topRight = object->CanvasToLocal(Stage::Size());
  return Rect::FromEdges(bottomLeft.x, bottomLeft.y, topRight.x, topRight.y);
}

namespace Travels {

void Timeline::Add(float from, const Tween& tween) {
  sequence.Insert(from, tween);
  isEmpty = false;
}

void Timeline::Move(float from, float to, SceneObject& part, Vec2 place, Ease ease) {
  Add(from, Tweens::MoveLocalTo(part, place, to - from).With(ease));
}

void Timeline::X(float from, float to, SceneObject& part, float x, Ease ease) {
  Add(from, Tweens::MoveLocalXTo(part, x, to - from).With(ease));
}

void Timeline::Y(float from, float to, SceneObject& part, float y, Ease ease) {
  Add(from, Tweens::MoveLocalYTo(part, y, to - from).With(ease));
}

void Timeline::Turn(float from, float to, SceneObject& part, float degrees, Ease ease) {
  Add(from, Tweens::RotateTo(part, degrees, to - from).With(ease));
}

void Timeline::TurnThrough(float from, float to, SceneObject& part, float degrees, Ease ease) {
  Add(from, Tweens::RotateToWithoutWrapping(part, degrees, to - from).With(ease));
}

void Timeline::Swing(float from, SceneObject& part, float degrees, int times, float secondsEach) {
  Add(from, Tweens::RotateTo(part, degrees, secondsEach).With(Ease::Linear).Loop(times, /*pingPong=*/true));
}

void Timeline::Scale(float from, float to, SceneObject& part, float scale, Ease ease) {
  Add(from, Tweens::ScaleTo(part, scale, to - from).With(ease));
}

void Timeline::At(float time, std::function<void()> action) {
  Add(time, TweenSequence(&*owner).Call(&*owner, std::move(action)));
}

void Timeline::Play(float time, Ref<AudioSource> sound) {
  At(time, [sound] { sound->Play(); });
}

void Timeline::Show(float time, Ref<SceneObject> part, bool shown) {
  At(time, [=] { part->SetActive(shown); });
}

void Timeline::ExtendTo(float time) {
  At(time, [] {});
}

}  // namespace Travels
