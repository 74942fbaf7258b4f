#include "engine/tweens/TweenRun.h"

#include <algorithm>

void TweenRun::RunAll(std::vector<TweenCallback> callbacks) {
  for (const TweenCallback& callback : callbacks) callback.Run();
}

void TweenRun::Advance(float seconds) {
  if (paused || !IsRunning()) return;
  if (playsBackwards) {
    SeekBackwards(time - seconds);
    RunAll(stepped);
    if (IsRunning() && time < 1e-4f) Complete(true);
    return;
  }
  time += seconds;
  if (time < delay) return;
  SeekTime(time, true);
  if (loops < 0 && time > 1000) DropFinishedLoops();
  RunAll(stepped);
  if (IsRunning() && IsOver()) Finish(true);
}

// Subtracts finished loops from the time, because after days, a float would be too large to grow by a single frame.
// Only subtracts pairs of loops, because two loops may go there and back.
void TweenRun::DropFinishedLoops() {
  const int forgotten = loopsDone / 2 * 2;
  loopsDone -= forgotten;
  time -= float(forgotten) * length;
}

void TweenRun::SeekTime(float to, bool runCallbacks) {
  float runTime = to - delay;
  if (runTime < 0) return;
  constexpr float tolerance = 1e-4f;  // so that six frames are 0.1 s, despite rounding errors
  int loopsBy = length > 0 ? int((runTime + tolerance) / length) : loopsDone + 1;
  if (loops >= 0) loopsBy = std::min(loopsBy, loops);
  // Complete every loop that has ended in the meantime before starting the next.
  while (loopsDone < loopsBy && IsRunning()) {
    SeekPosition(PositionAtEndOfLoop(loopsDone), runCallbacks);
    ++loopsDone;
    if (!IsOver() && !pingPong) RewindEntries();
  }
  if (IsOver() || !IsRunning() || length <= 0) return;
  float inLoop = std::clamp(runTime - loopsDone * length, 0.f, length);
  SeekPosition(pingPong && loopsDone % 2 ? length - inLoop : inLoop, runCallbacks);
}

void TweenRun::SeekBackwards(float to) {
  time = std::max(to, 0.f);
  if (!begun) return;
  float runTime = std::max(time - delay, 0.f);
  loopsDone = length > 0 ? int(runTime / length) : 0;
  if (loops > 0) loopsDone = std::min(loopsDone, loops - 1);
  float inLoop = std::clamp(runTime - float(loopsDone) * length, 0.f, length);
  if (length <= 0 && apply) apply(0);
  else SeekPosition(pingPong && loopsDone % 2 ? length - inLoop : inLoop, false);
}

// Only changes parts that we pass on the way back. Otherwise, an earlier part could overwrite a later one's value.
void TweenRun::SeekEntryBackwards(Entry& entry, float to) {
  TweenRun* part = entry.tween.get();
  if (!part) {
    entry.over = entry.at < to && entry.over;
    return;
  }
  float partTime = to - entry.at;
  if (!part->Host() || !part->begun || position < entry.at || partTime > part->TotalLength()) return;
  entry.over = false;
  part->ResetOutcome();
  part->SeekBackwards(partTime);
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
  bool backwards = to < position;
  for (size_t n = 0; n < entries.size() && IsRunning(); ++n) {
    Entry& entry = entries[backwards ? entries.size() - 1 - n : n];
    if (backwards) {
      SeekEntryBackwards(entry, to);
      continue;
    }
    if (entry.over || entry.at > to + 1e-5f) continue;
    if (!entry.tween) {
      entry.over = true;
      TweenCallback call = entry.call;
      if (runCallbacks) call.Run();
    } else if (!entry.tween->IsRunning()) {
      entry.over = true;  // its target is gone
    } else {
      std::shared_ptr<TweenRun> part = entry.tween;
      part->SeekTime(to - entry.at, runCallbacks);
      if (runCallbacks) RunAll(part->stepped);
      if (!part->IsOver()) continue;
      entry.over = true;
      if (part->IsRunning()) part->Finish(runCallbacks);
    }
  }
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
  if (!IsRunning() && !playsBackwards) time = TotalLength();
  playsBackwards = true;
  ResetOutcome();
}

void TweenRun::ResetOutcome() {
  if (!IsRunning()) outcome = std::make_shared<TaskResult<void>>();
}

void TweenRun::Finish(bool runCallbacks) {
  std::shared_ptr<TaskOutcome> finished = outcome;
  finished->state = TaskOutcome::State::Done;
  if (!kept && !isInSequence) LeaveHost();
  if (runCallbacks) RunAll(playsBackwards ? rewound : completed);
  finished->ResumeWaiters();
}

void TweenRun::Complete(bool runCallbacks) {
  if (!IsRunning()) return;
  if (loops < 0) loops = loopsDone + 1;
  if (playsBackwards) SeekBackwards(0);
  else SeekTime(TotalLength() + 1, runCallbacks);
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
