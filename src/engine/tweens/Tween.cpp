#include "engine/tweens/Tween.h"

#include <algorithm>

#include "engine/tweens/FiniteTweens.h"
#include "engine/tweens/TweenRun.h"

namespace {
// If two tweens change the same value, the one that was added later wins.
std::vector<std::shared_ptr<TweenRun>> runningTweens;

TweenCallback MakeCallback(EngineObject* owner, std::function<void()> function) { return {owner, std::move(function)}; }

// Iterates over a copy, because a tween's listeners may start other tweens.
template <class Test>
void StopWhere(Test test) {
  for (const auto& tween : std::vector(runningTweens))
    if (tween->IsRunning() && test(*tween)) tween->Stop();
}

template <class Test>
bool AnyRunningWhere(Test test) {
  return std::ranges::any_of(runningTweens, [&](const auto& tween) { return tween->IsRunning() && test(*tween); });
}

bool HasTarget(const TweenRun& tween, const EngineObject& target) {
  if (tween.Host() == &target) return true;
  auto entryHasTarget = [&](const TweenRun::Entry& entry) { return entry.tween && HasTarget(*entry.tween, target); };
  return std::ranges::any_of(tween.entries, entryHasTarget);
}

bool IsBelow(const TweenRun& tween, const SceneObject& top) {
  auto* component = dynamic_cast<const Component*>(tween.Host());
  auto* object = component ? component->object.Get() : dynamic_cast<const SceneObject*>(tween.Host());
  return object && object->IsInSubtreeOf(top);
}

struct SubtreeSpeed {
  Ref<SceneObject> object;
  float factor;
};
std::vector<SubtreeSpeed> speedsBelow;

float InheritedSpeed(const TweenRun& tween) {
  float factor = 1;
  for (const SubtreeSpeed& speed : speedsBelow)
    if (speed.object && IsBelow(tween, *speed.object)) factor *= speed.factor;
  return factor;
}

void ResumeTween(const std::shared_ptr<TweenRun>& tween) {
  tween->paused = tween->pausedByParent = false;
  const bool isInList = std::ranges::count(runningTweens, tween) > 0;  // tweens are removed when they end
  if (!isInList) runningTweens.push_back(tween);
}
}  // namespace

Tween& Tween::With(Ease ease) {
  (*run)->ease = ease;
  return *this;
}
Tween& Tween::Delay(float seconds) {
  (*run)->delay = seconds;
  return *this;
}
Tween& Tween::Id(TweenId id) {
  (*run)->id = std::move(id);
  return *this;
}
Tween& Tween::Keep() {
  (*run)->kept = true;
  return *this;
}
Tween& Tween::Loop(int times, bool pingPong) {
  (*run)->loops = times;
  (*run)->pingPong = pingPong;
  return *this;
}
Tween& Tween::Then(EngineObject* owner, std::function<void()> function) {
  (*run)->completed.push_back(MakeCallback(owner, std::move(function)));
  return *this;
}
Tween& Tween::WhenStopped(EngineObject* owner, std::function<void()> function) {
  (*run)->stopped.push_back(MakeCallback(owner, std::move(function)));
  return *this;
}
Tween& Tween::WhenBackAtStart(EngineObject* owner, std::function<void()> function) {
  (*run)->rewound.push_back(MakeCallback(owner, std::move(function)));
  return *this;
}
Tween& Tween::EachStep(EngineObject* owner, std::function<void()> function) {
  (*run)->stepped.push_back(MakeCallback(owner, std::move(function)));
  return *this;
}

bool Tween::IsRunning() const { return *run && (*run)->IsRunning(); }
float Tween::Length() const { return *run ? (*run)->length : 0; }
float Tween::Elapsed() const { return *run ? (*run)->Elapsed() : 0; }
void Tween::Pause() {
  if (!*run) return;
  (*run)->paused = true;
  (*run)->pausedByParent = false;
}
void Tween::Resume() {
  if (*run) (*run)->paused = false;
}
void Tween::PlayBackwards() {
  if (!*run) return;
  (*run)->PlayBackwards();
  ResumeTween(*run);
}
void Tween::Stop() {
  if (*run) (*run)->Stop();
}
void Tween::Complete(bool runCallbacks) {
  if (*run) (*run)->Complete(runCallbacks);
}
TaskAwaiter<void> Tween::operator co_await() const { return TaskAwaiter<void>(*run ? (*run)->outcome : nullptr); }

TweenSequence::TweenSequence(EngineObject* owner) : Tween(std::make_shared<TweenRun>()) {
  (*run)->ease = Ease::Linear;
  (*run)->Join(*owner);
  runningTweens.push_back(*run);
}

TweenSequence& TweenSequence::Insert(float at, const Tween& tween) {
  const std::shared_ptr<TweenRun> inserted = tween.Run();
  std::erase(runningTweens, inserted);  // from now on, the sequence advances it
  inserted->isInSequence = true;

  TweenRun& sequence = **run;
  const auto nextEntry = std::ranges::upper_bound(sequence.entries, at, {}, &TweenRun::Entry::at);
  sequence.entries.insert(nextEntry, {at, inserted, {}});
  sequence.length = std::max(sequence.length, at + inserted->TotalLength());
  return *this;
}
TweenSequence& TweenSequence::Append(const Tween& tween) {
  (*run)->lastAppended = (*run)->length;
  return Insert((*run)->length, tween);
}
TweenSequence& TweenSequence::Join(const Tween& tween) { return Insert((*run)->lastAppended, tween); }
TweenSequence& TweenSequence::Wait(float seconds) {
  (*run)->lastAppended = (*run)->length;
  (*run)->length += seconds;
  return *this;
}
TweenSequence& TweenSequence::Call(EngineObject* owner, std::function<void()> function) {
  (*run)->entries.push_back({(*run)->length, nullptr, MakeCallback(owner, std::move(function))});
  return *this;
}

Tween Tweens::Animate(EngineObject& target, std::function<void()> begin, std::function<void(float)> apply,
                      float seconds) {
  auto run = std::make_shared<TweenRun>();
  run->begin = std::move(begin);
  run->apply = std::move(apply);
  run->length = seconds;
  run->Join(target);
  runningTweens.push_back(run);
  return Tween(run);
}

void Tweens::Stop(const TweenId& id) {
  StopWhere([&](const TweenRun& tween) { return tween.id == id; });
}
void Tweens::StopTweensOf(const EngineObject& target) {
  StopWhere([&](const TweenRun& tween) { return HasTarget(tween, target); });
}
void Tweens::StopAllBut(std::vector<TweenId> ids) {
  StopWhere([&](const TweenRun& tween) { return std::find(ids.begin(), ids.end(), tween.id) == ids.end(); });
}
bool Tweens::IsRunning(const TweenId& id) {
  return AnyRunningWhere([&](const TweenRun& tween) { return tween.id == id; });
}
bool Tweens::IsTweening(const EngineObject& target) {
  return AnyRunningWhere([&](const TweenRun& tween) { return HasTarget(tween, target); });
}
bool Tweens::IsAnyTweenRunning() {
  return AnyRunningWhere([](const TweenRun& tween) { return !tween.paused; });
}

static bool IsFinite(const TweenRun& tween) {
  auto isEntryFinite = [](const TweenRun::Entry& entry) { return !entry.tween || IsFinite(*entry.tween); };
  return !tween.paused && tween.loops >= 0 && std::ranges::all_of(tween.entries, isEntryFinite);
}
bool Tweens::IsAnyFiniteTweenRunning() { return AnyRunningWhere(IsFinite); }
bool Tweens::HasFiniteTween(const EngineObject& target) {
  return AnyRunningWhere([&](const TweenRun& tween) { return HasTarget(tween, target) && IsFinite(tween); });
}

void Tweens::PauseInSubtree(const SceneObject& object) {
  for (const auto& tween : runningTweens)
    if (!tween->paused && IsBelow(*tween, object)) tween->paused = tween->pausedByParent = true;
}
void Tweens::ResumeInSubtree(const SceneObject& object) {
  for (const auto& tween : runningTweens)
    if (tween->pausedByParent && IsBelow(*tween, object)) tween->paused = tween->pausedByParent = false;
}
void Tweens::StopInSubtree(const SceneObject& object) {
  StopWhere([&](const TweenRun& tween) { return IsBelow(tween, object); });
}
void Tweens::SetSpeedInSubtree(SceneObject& object, float factor) {
  std::erase_if(speedsBelow, [&](const SubtreeSpeed& speed) { return !speed.object || speed.object.Get() == &object; });
  if (factor != 1) speedsBelow.push_back({&object, factor});
}

void Tweens::Update(float seconds) {
  for (const auto& tween : std::vector(runningTweens)) {
    if (!tween->isInSequence && tween->Host())
      CallAndLogErrors(*tween->Host(), [&] { tween->Advance(seconds * InheritedSpeed(*tween)); });
  }
  std::erase_if(runningTweens, [](auto& tween) { return !tween->IsRunning(); });
}
