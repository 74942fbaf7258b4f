#include "engine/tweens/TweenRun.h"

#include <algorithm>

void TweenRun::RunAll(std::vector<TweenCallback> callbacks) {
  for (const TweenCallback& callback : callbacks) callback.Run();
}

void TweenRun::Advance(float seconds) {
  if (paused || !IsRunning()) return;
  time += seconds * speed;
  if (time < delay) return;
  SeekTime(time, true);
  RunAll(stepped);
  if (IsRunning() && IsOver()) Finish(true);
}

void TweenRun::SeekTime(float to, bool runCalls) {
  float runTime = to - delay;
  if (runTime < 0) return;
  constexpr float tolerance = 1e-4f;  // six frames are 0.1 s
  int loopsBy = length > 0 ? int((runTime + tolerance) / length) : loopsDone + 1;
  if (loops >= 0) loopsBy = std::min(loopsBy, loops);
  // Every loop that ended on the way is brought to its end before the next begins.
  while (loopsDone < loopsBy && IsRunning()) {
    SeekPosition(EndOfLoop(loopsDone), runCalls);
    ++loopsDone;
    if (!IsOver() && !thereAndBack) RewindEntries();
  }
  if (IsOver() || !IsRunning() || length <= 0) return;
  float inLoop = std::clamp(runTime - loopsDone * length, 0.f, length);
  SeekPosition(thereAndBack && loopsDone % 2 ? length - inLoop : inLoop, runCalls);
}

void TweenRun::SeekPosition(float to, bool runCalls) {
  if (!begun) {
    begun = true;
    if (begin) begin();
  }
  if (apply) apply(Eased(ease, length > 0 ? to / length : 1));
  if (!entries.empty()) SeekEntries(to, runCalls);
  position = to;
}

void TweenRun::SeekEntries(float to, bool runCalls) {
  bool backwards = to < position;
  for (size_t n = 0; n < entries.size() && IsRunning(); ++n) {
    Entry& entry = entries[backwards ? entries.size() - 1 - n : n];
    if (backwards) {
      if (TweenRun* part = entry.tween.get(); part && part->begun)
        part->SeekPosition(std::clamp((to - entry.at) * part->speed - part->delay, 0.f, part->length), false);
      entry.over = entry.at < to && entry.over;
      continue;
    }
    if (entry.over || entry.at > to + 1e-5f) continue;
    if (!entry.tween) {
      entry.over = true;
      TweenCallback call = entry.call;
      if (runCalls) call.Run();
    } else if (!entry.tween->IsRunning()) {
      entry.over = true;  // its target is gone
    } else {
      std::shared_ptr<TweenRun> part = entry.tween;
      part->SeekTime((to - entry.at) * part->speed, runCalls);
      if (runCalls) RunAll(part->stepped);
      if (!part->IsOver()) continue;
      entry.over = true;
      if (part->IsRunning()) part->Finish(runCalls);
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
  if (outcome->state == TaskOutcome::State::Ended) return;
  time = 0;
  loopsDone = 0;
  begun = false;
  if (!outcome->IsRunning()) outcome = std::make_shared<TaskResult<void>>();
  RewindEntries();
}

void TweenRun::Finish(bool runCallbacks) {
  std::shared_ptr<TaskOutcome> finished = outcome;
  finished->state = TaskOutcome::State::Done;
  if (!kept && !isPart) Leave();
  if (runCallbacks) RunAll(completed);
  finished->ResumeWaiters();
}

void TweenRun::Complete(bool runCallbacks) {
  if (!IsRunning()) return;
  if (loops < 0) loops = loopsDone + 1;
  SeekTime(WholeLength() + 1, runCallbacks);
  if (IsRunning()) Finish(runCallbacks);
}

void TweenRun::Stop() {
  if (!IsRunning()) return;
  outcome->state = TaskOutcome::State::Ended;
  Leave();
  RunAll(stopped);
  outcome->ResumeWaitersLater();
}

void TweenRun::HostEnds() {
  if (!IsRunning()) return;
  outcome->state = TaskOutcome::State::Ended;
  outcome->ResumeWaitersLater();
}
