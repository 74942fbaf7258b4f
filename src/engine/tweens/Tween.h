// Animations: Tweens::ScaleTo(*card, 1.15f, 0.25f).With(Ease::OutSine).Then(this, [this] { … });
//
// A tween starts in the next tween step, and ends with its target. It reads its start value only when it starts to
// play: after its delay, and in a sequence when its turn comes. Stopping a tween doesn't call its completion, but tasks
// that await it continue.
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

// Identifies a tween by a name or a number.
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

  // --- Set-up, can be chained
  Tween& With(Ease ease);  // default: out-quad
  Tween& Delay(float seconds);
  Tween& Loop(int times, bool pingPong = false);  // -1: forever
  Tween& Id(TweenId id);
  Tween& Keep();                                                     // can be played backwards after it has ended
  Tween& Then(EngineObject* owner, std::function<void()> function);  // called on completion
  Tween& WhenStopped(EngineObject* owner, std::function<void()> function);
  Tween& WhenBackAtStart(EngineObject* owner, std::function<void()> function);  // see PlayBackwards
  Tween& EachStep(EngineObject* owner, std::function<void()> function);

  // --- While it is running
  bool IsRunning() const;  // also true while paused
  float Length() const;    // of one loop, without the delay
  float Elapsed() const;
  void Pause();
  void Resume();
  // Plays back to the start, without running calls or completions on the way. A tween with `Keep` can do so even after
  // it has ended.
  void PlayBackwards();
  void Stop();
  void Complete(bool runCallbacks = true);  // jumps to the end; can be called from its own callback
  TaskAwaiter<void> operator co_await() const;

  const std::shared_ptr<TweenRun>& Run() const { return *run; }

 protected:
  ResetOnCopy<std::shared_ptr<TweenRun>> run;
};

// Plays tweens one after another, at the same time, or at given times.
class TweenSequence : public Tween {
 public:
  explicit TweenSequence(EngineObject* owner);  // ends with its owner
  TweenSequence& Append(const Tween& tween);
  TweenSequence& Join(const Tween& tween);  // starts together with the last Append or Wait
  TweenSequence& Insert(float at, const Tween& tween);
  TweenSequence& Wait(float seconds);
  TweenSequence& Call(EngineObject* owner, std::function<void()> function);
};

namespace Tweens {

Tween MoveTo(SceneObject& object, Vec2 positionInWorldUnits, float seconds);
Tween MoveToCanvasPosition(SceneObject& object, Vec2 position, float seconds);
Tween MoveLocalTo(SceneObject& object, Vec2 localPosition, float seconds);
Tween MoveLocalXTo(SceneObject& object, float x, float seconds);
Tween MoveLocalYTo(SceneObject& object, float y, float seconds);
Tween MoveAnchoredTo(SceneObject& object, Vec2 anchoredPosition, float seconds);
Tween MoveAnchoredXTo(SceneObject& object, float x, float seconds);
Tween MoveAnchoredYTo(SceneObject& object, float y, float seconds);
Tween RotateTo(SceneObject& object, float degrees, float seconds);                 // the shorter way round
Tween RotateToWithoutWrapping(SceneObject& object, float degrees, float seconds);  // through all angles in between
Tween RotateBy(SceneObject& object, float degrees, float seconds);                 // can be full turns
// Swings to and fro, first by `degrees`, then less and less, and ends where it began. `elasticity` is how far it
// swings to the other side, from 0 to 1.
Tween PunchRotation(SceneObject& object, float degrees, float seconds, int swingsPerSecond = 10, float elasticity = 1);
// Rotates around the vertical axis, through all angles in between: see YAxisRotation.
Tween RotateAboutYTo(SceneObject& object, float degrees, float seconds);
Tween RotateAboutYBy(SceneObject& object, float degrees, float seconds);
Tween ScaleTo(SceneObject& object, Vec2 scale, float seconds);
inline Tween ScaleTo(SceneObject& object, float scale, float seconds) {
  return ScaleTo(object, Vec2(scale, scale), seconds);
}
Tween SizeTo(SceneObject& object, Vec2 size, float seconds);
Tween AnchorsTo(SceneObject& object, Vec2 min, Vec2 max, float seconds);

// These tweens belong to the graphic or the group itself, not to its object.
Tween FadeTo(Graphic& graphic, float opacity, float seconds);
Tween FadeTo(Group& group, float opacity, float seconds);
Tween ColorTo(Graphic& graphic, Color color, float seconds);

// Animates any value that can be interpolated. Calls `begin` when the tween starts to play, and `apply` in every step.
Tween Animate(EngineObject& target, std::function<void()> begin, std::function<void(float)> apply, float seconds);
template <class T>
Tween ValueTo(EngineObject& target, std::function<T()> get, std::function<void(T)> set, T goal, float seconds) {
  auto start = std::make_shared<T>();
  return Animate(
      target, [=] { *start = get(); }, [=](float t) { set(t == 1 ? goal : Lerp(*start, goal, t)); }, seconds);
}
inline Tween Number(EngineObject& target, float from, float to, float seconds, std::function<void(float)> set) {
  return Animate(target, [] {}, [=](float t) { set(Lerp(from, to, t)); }, seconds);
}

void Stop(const TweenId& id);
void StopTweensOf(const EngineObject& target);
void StopAllBut(std::vector<TweenId> ids);
bool IsRunning(const TweenId& id);
bool IsTweening(const EngineObject& target);
bool IsAnyTweenRunning();

// These affect all tweens of the object, its descendants, and their components. A sequence is only affected if its
// owner is.
void PauseInSubtree(const SceneObject& object);   // pauses the tweens that are running now
void ResumeInSubtree(const SceneObject& object);  // resumes the tweens that PauseInSubtree has paused
void StopInSubtree(const SceneObject& object);
void SetSpeedInSubtree(SceneObject& object, float factor);  // also for tweens started later; 1 resets it

void Update(float seconds);  // called by the frame loop

}  // namespace Tweens
