// What a task can wait for.
//   co_await Seconds(0.5);   co_await Until([this] { return !song->IsPlaying(); });
#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>

#include "engine/tasks/Task.h"

enum class WaitStep { Frame, Physics, EndOfFrame };

// One waiting coroutine in a list that is gone through in the order in which the waits began.
class StepWait {
 public:
  explicit StepWait(WaitStep step) : step(step) {}
  StepWait(StepWait&& other) : step(other.step) {}  // only before it began
  virtual ~StepWait() { Leave(); }

  bool await_ready() { return false; }
  void await_suspend(std::coroutine_handle<> waiting);
  void await_resume() {
    if (error) std::rethrow_exception(error);
  }
  virtual bool IsOver() { return true; }
  virtual double DueIn() { return 0; }  // seconds, for a loop that wants to sleep

 private:
  friend struct WaitList;
  void Leave();
  WaitStep step;
  std::coroutine_handle<> coroutine;
  std::exception_ptr error;
  uint64_t number = 0;
  StepWait *next = nullptr, *previous = nullptr;
};

class SecondsWait : public StepWait {
 public:
  explicit SecondsWait(double seconds) : StepWait(WaitStep::Frame), seconds(seconds) {}
  void await_suspend(std::coroutine_handle<> waiting);
  bool IsOver() override;
  double DueIn() override;

 private:
  double seconds, end = 0;
};

class UntilWait : public StepWait {
 public:
  explicit UntilWait(std::function<bool()> test) : StepWait(WaitStep::Frame), test(std::move(test)) {}
  bool await_ready() { return test(); }
  bool IsOver() override { return test(); }

 private:
  std::function<bool()> test;
};

inline StepWait NextFrame() { return StepWait(WaitStep::Frame); }
inline StepWait PhysicsStep() { return StepWait(WaitStep::Physics); }  // every 0.02 s
inline StepWait EndOfFrame() { return StepWait(WaitStep::EndOfFrame); }
inline SecondsWait Seconds(double seconds) { return SecondsWait(seconds); }  // 0: the next frame
inline SecondsWait Frames(int count) { return SecondsWait(count / 60.0); }   // sixtieths of a second
// Tests at once, then in every frame.
inline UntilWait Until(std::function<bool()> test) { return UntilWait(std::move(test)); }

// Calls `function` once after some time, unless the owner is gone by then. 0 seconds: in the next frame.
void After(double seconds, Living* owner, std::function<void()> function);

// The frame loop's part.
namespace Tasks {
void Step(WaitStep step, double now);  // whose wait is over goes on
void LogForgottenErrors();             // of tasks that nobody awaits
double SecondsToNextWait();            // large when none
void EndAll();                         // the app ends
}  // namespace Tasks
