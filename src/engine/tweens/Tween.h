// Movements in time: Tweens::ScaleTo(*card, 1.15f, 0.25f).With(Ease::OutSine).Then(this, [this] { … });
//
// A tween starts in the next tween step and ends with its target. Its start value is read when its turn
// comes. Stopping it never runs its completion. It can be awaited: a stopped one ends the wait too.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/tasks/Task.h"
#include "engine/tweens/Ease.h"

class Graphic;
class Group;
class TweenRun;

// A text or a number.
struct TweenId {
  std::string text;
  TweenId(std::string text = "") : text(std::move(text)) {}
  TweenId(const char* text) : text(text) {}
  TweenId(int64_t number) : text("#" + std::to_string(number)) {}
  TweenId(int number) : TweenId(int64_t(number)) {}
  bool operator==(const TweenId&) const = default;
};

class Tween {
 public:
  Tween() = default;
  explicit Tween(std::shared_ptr<TweenRun> run) : run(std::move(run)) {}

  // --- Set-up, chained on
  Tween& With(Ease ease);  // out-quad unless told otherwise
  Tween& Delay(float seconds);
  Tween& Loop(int times, bool thereAndBack = false);  // -1: for ever
  Tween& Id(TweenId id);
  Tween& Keep();                                               // it can be played again after its end
  Tween& Then(Living* owner, std::function<void()> function);  // at its end
  Tween& WhenStopped(Living* owner, std::function<void()> function);
  Tween& WhenBackAtStart(Living* owner, std::function<void()> function);  // see PlayBackwards
  Tween& EachStep(Living* owner, std::function<void()> function);

  // --- While it lives
  bool IsRunning() const;  // paused ones too
  float Length() const;    // without delay, one loop
  float Elapsed() const;
  void Pause();
  void Resume();
  // From where it is, a kept one also from its end, to its start. No call or completion runs on the way.
  void PlayBackwards();
  void Stop();
  void Complete(bool runCallbacks = true);  // jumps to the end, also from inside its own callback
  TaskAwaiter<void> operator co_await() const;

  const std::shared_ptr<TweenRun>& Run() const { return *run; }

 protected:
  LeftBehind<std::shared_ptr<TweenRun>> run;
};

// Tweens one after the other, side by side, or at a given moment.
class TweenSequence : public Tween {
 public:
  explicit TweenSequence(Living* owner = nullptr);  // ends with its owner, if it has one
  TweenSequence& Append(const Tween& tween);
  TweenSequence& Join(const Tween& tween);  // begins with the one appended last
  TweenSequence& Insert(float at, const Tween& tween);
  TweenSequence& Wait(float seconds);
  TweenSequence& Call(Living* owner, std::function<void()> function);
};

namespace Tweens {

Tween MoveTo(SceneObject& object, Vec2 worldPosition, float seconds);
Tween MoveToCanvas(SceneObject& object, Vec2 position, float seconds);
Tween MoveLocalTo(SceneObject& object, Vec2 localPosition, float seconds);
Tween MoveLocalXTo(SceneObject& object, float x, float seconds);
Tween MoveLocalYTo(SceneObject& object, float y, float seconds);
Tween MoveAnchoredTo(SceneObject& object, Vec2 anchoredPosition, float seconds);
Tween MoveAnchoredXTo(SceneObject& object, float x, float seconds);
Tween MoveAnchoredYTo(SceneObject& object, float y, float seconds);
Tween RotateTo(SceneObject& object, float degrees, float seconds);       // the short way
Tween RotateThrough(SceneObject& object, float degrees, float seconds);  // to the stated angle, through all between
Tween RotateBy(SceneObject& object, float degrees, float seconds);       // full turns too
// Swings out by `degrees` and ever less to and fro, `vibrato` times a second, and ends where it began. `elasticity`,
// from 0 to 1, is how far it swings to the other side.
Tween PunchRotation(SceneObject& object, float degrees, float seconds, int vibrato = 10, float elasticity = 1);
// About the upright axis, through all angles between: see UprightTurn.
Tween TurnUprightTo(SceneObject& object, float degrees, float seconds);
Tween TurnUprightBy(SceneObject& object, float degrees, float seconds);
Tween ScaleTo(SceneObject& object, Vec2 scale, float seconds);
inline Tween ScaleTo(SceneObject& object, float scale, float seconds) {
  return ScaleTo(object, Vec2(scale, scale), seconds);
}
Tween SizeTo(SceneObject& object, Vec2 size, float seconds);
Tween AnchorsTo(SceneObject& object, Vec2 min, Vec2 max, float seconds);

// Their target is the graphic or the group, not its object.
Tween FadeTo(Graphic& graphic, float opacity, float seconds);
Tween FadeTo(Group& group, float opacity, float seconds);
Tween ColorTo(Graphic& graphic, Color color, float seconds);

// Any value that can be blended: read when its turn comes, written in every step.
Tween Animate(Living& target, std::function<void()> begin, std::function<void(float)> apply, float seconds);
template <class T>
Tween ValueTo(Living& target, std::function<T()> get, std::function<void(T)> set, T goal, float seconds) {
  auto start = std::make_shared<T>();
  return Animate(
      target, [=] { *start = get(); }, [=](float t) { set(t == 1 ? goal : Lerp(*start, goal, t)); }, seconds);
}
inline Tween Number(Living& target, float from, float to, float seconds, std::function<void(float)> set) {
  return Animate(target, [] {}, [=](float t) { set(Lerp(from, to, t)); }, seconds);
}

void Stop(const TweenId& id);
void StopOf(const Living& target);
void StopAllBut(std::vector<TweenId> ids);
bool IsRunning(const TweenId& id);
bool IsMoving(const Living& target);
bool AnyRunning();

// All tweens of the object, of those below it, and of their components. A sequence counts by its owner.
void PauseBelow(const SceneObject& object);   // those that run now
void ResumeBelow(const SceneObject& object);  // those that PauseBelow has paused
void StopBelow(const SceneObject& object);
void SetSpeedBelow(SceneObject& object, float factor);  // for those started later too; 1 takes it back

void Update(float seconds);  // the frame loop's part

}  // namespace Tweens
