// What a task can wait for.
//   co_await Seconds(0.5);   co_await Until([this] { return !song->IsPlaying(); });
#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>

#include "engine/tasks/Task.h"

enum class WaitStep { Frame, Physics, EndOfFrame };

// A waiting coroutine in a list. The list is processed in the order in which the waits began.
class StepWait {
 public:
  explicit StepWait(WaitStep step) : step(step) {}
  StepWait(StepWait&& other) : step(other.step) {}  // only before the wait has begun
  virtual ~StepWait() { RemoveFromList(); }

  bool await_ready() { return false; }
  void await_suspend(std::coroutine_handle<> waiting);
  void await_resume() {
    if (error) std::rethrow_exception(error);
  }
  virtual bool IsOver() { return true; }
  virtual double SecondsUntilDue() { return 0; }  // in seconds, so that the main loop can sleep until then

 private:
  friend struct WaitList;
  void RemoveFromList();
  WaitStep step;
  std::coroutine_handle<> coroutine;
  std::exception_ptr error;
  uint64_t number = 0;  // in the order in which the waits began; 0 while it isn't in a list
  StepWait *next = nullptr, *previous = nullptr;
};

class SecondsWait : public StepWait {
 public:
  explicit SecondsWait(double seconds) : StepWait(WaitStep::Frame), seconds(seconds) {}
  void await_suspend(std::coroutine_handle<> waiting);
  bool IsOver() override;
  double SecondsUntilDue() override;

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

// Ends in the next task step. If the wait begins in an event handler, Start or Update, that's still in this frame,
// before layout and drawing.
inline StepWait NextFrame() { return StepWait(WaitStep::Frame); }
inline StepWait NextPhysicsStep() { return StepWait(WaitStep::Physics); }  // every 0.02 s
inline StepWait EndOfFrame() { return StepWait(WaitStep::EndOfFrame); }
inline SecondsWait Seconds(double seconds) { return SecondsWait(seconds); }  // 0: the next task step
inline SecondsWait Frames(int count) { return SecondsWait(count / 60.0); }   // sixtieths of a second
// Tests immediately, then in every frame.
inline UntilWait Until(std::function<bool()> test) { return UntilWait(std::move(test)); }

// Calls `function` once after some time, unless the owner is gone by then. 0 seconds: in the next task step.
void After(double seconds, EngineObject* owner, std::function<void()> function);

// Called by the frame loop.
namespace Tasks {
void Step(WaitStep step);           // resumes the tasks whose wait is over
void LogUnobservedErrors();         // exceptions of tasks that nobody awaits
double SecondsUntilNextWaitEnds();  // a large number if there is none
void CancelOwnerless();             // called when the app ends; the other tasks end with their owners
}  // namespace Tasks
