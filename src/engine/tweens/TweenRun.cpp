#include "engine/tweens/TweenRun.h"

#include <algorithm>

void TweenRun::RunAll(std::vector<TweenCallback> callbacks) {
  for (const TweenCallback& callback : callbacks) callback.Run();
}

static constexpr float tweenTolerance = 1e-4f;  // so that six frames are 0.1 s, despite rounding errors

void TweenRun::AdvanceBackwards(float seconds) {
  SeekBackwards(time - seconds);
  RunAll(stepped);
  const bool isBackAtStart = time < tweenTolerance;
  if (IsRunning() && isBackAtStart) Complete(/*runCallbacks=*/true);
}

void TweenRun::Advance(float seconds) {
  if (paused || !IsRunning()) return;
  if (playsBackwards) return AdvanceBackwards(seconds);

  time += seconds;
  if (time < delay) return;
  SeekTime(time, /*runCallbacks=*/true);
  constexpr float longTime = 1000;
  if (loops < 0 && time > longTime) DropFinishedLoops();
  RunAll(stepped);
  if (IsRunning() && IsOver()) Finish(/*runCallbacks=*/true);
}

// Subtracts finished loops from the time, because after days, a float would be too large to grow by a single frame.
// Only subtracts pairs of loops, because two loops may go there and back.
void TweenRun::DropFinishedLoops() {
  const int droppedLoops = loopsDone / 2 * 2;
  loopsDone -= droppedLoops;
  time -= float(droppedLoops) * length;
}

// A tween without a length completes one loop in each step.
int TweenRun::EndedLoopsAt(float runTime) const {
  const int endedLoops = length > 0 ? int((runTime + tweenTolerance) / length) : loopsDone + 1;
  const bool isEndless = loops < 0;
  return isEndless ? endedLoops : std::min(endedLoops, loops);
}

// Doesn't change `time`. Advance does so itself, and a tween in a sequence follows the sequence's time.
void TweenRun::SeekTime(float to, bool runCallbacks) {
  const float runTime = to - delay;
  if (runTime < 0) return;

  // Complete every loop that has ended in the meantime before starting the next.
  const int endedLoops = EndedLoopsAt(runTime);
  while (loopsDone < endedLoops && IsRunning()) {
    SeekPosition(PositionAtEndOfLoop(loopsDone), runCallbacks);
    ++loopsDone;
    if (!IsOver() && !pingPong) RewindEntries();  // the next loop plays them again
  }

  if (IsOver() || !IsRunning() || length <= 0) return;
  SeekPosition(PositionInLoop(runTime), runCallbacks);
}

void TweenRun::SeekBackwards(float to) {
  time = std::max(to, 0.f);
  if (!begun) return;

  const float runTime = std::max(time - delay, 0.f);
  loopsDone = length > 0 ? int(runTime / length) : 0;
  if (loops > 0) loopsDone = std::min(loopsDone, loops - 1);
  if (length <= 0 && apply) apply(0);  // SeekPosition would apply the end value
  else SeekPosition(PositionInLoop(runTime), /*runCallbacks=*/false);
}

// With pingPong, every second loop goes back.
float TweenRun::PositionInLoop(float runTime) const {
  const float timeInLoop = std::clamp(runTime - float(loopsDone) * length, 0.f, length);
  const bool goesBack = pingPong && loopsDone % 2 == 1;
  return goesBack ? length - timeInLoop : timeInLoop;
}

void TweenRun::SeekPosition(float to, bool runCallbacks) {
  if (!begun) {
    begun = true;
    if (begin) begin();
  }
  if (apply) apply(ApplyEase(ease, length > 0 ? to / length : 1));
  if (!entries.empty()) SeekEntries(to, runCallbacks);
  position = to;
}

void TweenRun::SeekEntries(float to, bool runCallbacks) {
  const bool goesBack = to < position;
  for (size_t i = 0; i < entries.size() && IsRunning(); ++i) {
    if (goesBack) SeekEntryBackwards(entries[entries.size() - 1 - i], to);
    else SeekEntryForwards(entries[i], to, runCallbacks);
  }
}

void TweenRun::SeekEntryForwards(Entry& entry, float to, bool runCallbacks) {
  constexpr float roundingError = 1e-5f;  // in the times of entries, which are sums of lengths
  const bool hasBegun = entry.at <= to + roundingError;
  if (entry.over || !hasBegun) return;

  if (entry.tween) return SeekEntryTween(entry, to, runCallbacks);
  entry.over = true;
  const TweenCallback call = entry.call;  // a copy, because the call may change the sequence
  if (runCallbacks) call.Run();
}

void TweenRun::SeekEntryTween(Entry& entry, float to, bool runCallbacks) {
  const std::shared_ptr<TweenRun> tween = entry.tween;
  if (!tween->IsRunning()) {
    entry.over = true;  // its target is gone
    return;
  }

  tween->SeekTime(to - entry.at, runCallbacks);
  if (runCallbacks) RunAll(tween->stepped);
  if (!tween->IsOver()) return;
  entry.over = true;
  if (tween->IsRunning()) tween->Finish(runCallbacks);
}

// Only changes tweens that we pass on the way back. Otherwise, an earlier tween could overwrite a later one's value.
void TweenRun::SeekEntryBackwards(Entry& entry, float to) {
  if (!entry.tween) {
    const bool isCallPassed = entry.at >= to;
    if (isCallPassed) entry.over = false;  // runs again on the way forwards
    return;
  }
  TweenRun& tween = *entry.tween;
  const float tweenTime = to - entry.at;
  const bool isPassed = position >= entry.at && tweenTime <= tween.TotalLength();
  if (!tween.Host() || !tween.begun || !isPassed) return;

  entry.over = false;
  tween.ResetOutcome();
  tween.SeekBackwards(tweenTime);
}

void TweenRun::RewindEntries() {
  position = 0;
  for (Entry& entry : entries) {
    entry.over = false;
    if (entry.tween) entry.tween->Rewind();
  }
}

void TweenRun::Rewind() {
  if (!Host()) return;  // stopped, not kept, or its target is gone
  time = 0;
  loopsDone = 0;
  begun = playsBackwards = false;
  ResetOutcome();
  RewindEntries();
}

void TweenRun::PlayBackwards() {
  if (!Host()) return;
  const bool hasEndedForwards = !IsRunning() && !playsBackwards;
  if (hasEndedForwards) time = TotalLength();
  playsBackwards = true;
  ResetOutcome();
}

void TweenRun::ResetOutcome() {
  if (!IsRunning()) outcome = std::make_shared<TaskResult<void>>();
}

void TweenRun::Finish(bool runCallbacks) {
  std::shared_ptr<TaskOutcome> finished = outcome;
  finished->state = TaskOutcome::State::Done;
  if (!kept && !isInSequence) LeaveHost();  // kept tweens and those in a sequence can play again
  if (runCallbacks) RunAll(playsBackwards ? rewound : completed);
  finished->ResumeWaiters();
}

void TweenRun::Complete(bool runCallbacks) {
  if (!IsRunning()) return;
  if (loops < 0) loops = loopsDone + 1;  // an endless tween ends with its current loop
  constexpr float margin = 1;            // beyond the end, so that rounding errors can't leave out the last loop
  if (playsBackwards) SeekBackwards(0);
  else SeekTime(TotalLength() + margin, runCallbacks);
  if (IsRunning()) Finish(runCallbacks);
}

void TweenRun::Stop() {
  if (!IsRunning()) return;
  outcome->state = TaskOutcome::State::Cancelled;
  LeaveHost();
  RunAll(stopped);
  outcome->ResumeWaitersLater();
}

void TweenRun::OnHostDestroyed() {
  if (!IsRunning()) return;
  outcome->state = TaskOutcome::State::Cancelled;
  outcome->ResumeWaitersLater();
}
