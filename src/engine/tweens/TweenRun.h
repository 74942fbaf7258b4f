// A running tween or sequence. Only used in this folder.
#pragma once

#include <vector>

#include "engine/objects/Guard.h"
#include "engine/tweens/Tween.h"

struct TweenCallback {
  Ref<EngineObject> owner;
  std::function<void()> function;
  void Run() const {
    if (function && owner) CallAndLogErrors(*owner, function);
  }
};

class TweenRun : public HostedActivity {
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
  bool pingPong = false, kept = false, paused = false, isInSequence = false;
  bool pausedByParent = false;  // by PauseInSubtree
  TweenId id;
  std::vector<TweenCallback> completed, stopped, stepped, rewound;
  std::shared_ptr<TaskResult<void>> outcome = std::make_shared<TaskResult<void>>();

  bool IsRunning() const { return outcome->IsRunning(); }
  float Elapsed() const { return time; }
  float TotalLength() const { return delay + (loops < 0 ? 1e9f : length * loops); }
  void Advance(float seconds);
  void Rewind();  // as if it had never run
  void PlayBackwards();
  void Complete(bool runCallbacks);
  void Stop();
  void OnHostDestroyed() override;

 private:
  float time = 0;      // since the start, including the delay
  float position = 0;  // within the current loop
  int loopsDone = 0;
  bool begun = false, playsBackwards = false;

  bool IsOver() const { return loops >= 0 && loopsDone >= loops; }
  float PositionAtEndOfLoop(int loop) const { return pingPong && loop % 2 ? 0 : length; }
  void AdvanceBackwards(float seconds);
  void SeekTime(float to, bool runCallbacks);      // across the delay and all loops
  void SeekPosition(float to, bool runCallbacks);  // within the current loop
  void SeekBackwards(float to);                    // across the delay and all loops
  int EndedLoopsAt(float runTime) const;
  float PositionInLoop(float runTime) const;
  void SeekEntries(float to, bool runCallbacks);
  void SeekEntryForwards(Entry& entry, float to, bool runCallbacks);
  static void SeekEntryTween(Entry& entry, float to, bool runCallbacks);
  void SeekEntryBackwards(Entry& entry, float to);
  void RewindEntries();
  void DropFinishedLoops();
  void ResetOutcome();
  void Finish(bool runCallbacks);
  static void RunAll(std::vector<TweenCallback> callbacks);
};
