// A running tween or sequence. Only used in this folder.
#pragma once

#include <vector>

#include "engine/objects/Guard.h"
#include "engine/tweens/Tween.h"

struct TweenCallback {
  Ref<Living> owner;
  std::function<void()> function;
  void Run() const {
    if (function && owner) Guarded(*owner, function);
  }
};

class TweenRun : public Companion {
 public:
  // An entry on a sequence's timeline: a tween or a call.
  struct Entry {
    float at = 0;
    std::shared_ptr<TweenRun> tween;
    TweenCallback call;
    bool over = false;
  };

  std::function<void()> begin;
  std::function<void(float)> apply;
  std::vector<Entry> entries;  // of a sequence, sorted by time
  float lastAppended = 0, length = 0;

  Ease ease = Ease::OutQuad;
  float delay = 0;
  int loops = 1;  // -1: forever
  bool thereAndBack = false, kept = false, paused = false, isPart = false;
  bool pausedFromAbove = false;  // by PauseBelow
  TweenId id;
  std::vector<TweenCallback> completed, stopped, stepped, backAtStart;
  std::shared_ptr<TaskResult<void>> outcome = std::make_shared<TaskResult<void>>();

  bool IsRunning() const { return outcome->IsRunning(); }
  float Elapsed() const { return time; }
  float WholeLength() const { return delay + (loops < 0 ? 1e9f : length * loops); }
  void Advance(float seconds);
  void Rewind();  // as if it had never run
  void TurnBack();
  void Complete(bool runCallbacks);
  void Stop();
  void HostEnds() override;

 private:
  float time = 0;      // since the start, including the delay
  float position = 0;  // within the current loop
  int loopsDone = 0;
  bool begun = false, playsBackwards = false;

  bool IsOver() const { return loops >= 0 && loopsDone >= loops; }
  float EndOfLoop(int loop) const { return thereAndBack && loop % 2 ? 0 : length; }
  void SeekTime(float to, bool runCalls);      // across the delay and all loops
  void SeekPosition(float to, bool runCalls);  // within the current loop
  void SeekBack(float to);                     // across the delay and all loops
  void SeekEntryBack(Entry& entry, float to);
  void SeekEntries(float to, bool runCalls);
  void RewindEntries();
  void ForgetLoops();
  void RunAgain();
  void Finish(bool runCallbacks);
  static void RunAll(std::vector<TweenCallback> callbacks);
};
