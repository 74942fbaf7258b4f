#include "engine/tasks/Waits.h"

#include <algorithm>
#include <array>

#include "engine/objects/Component.h"
#include "engine/objects/Guard.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"

// The waits of one step, oldest first. `cursor` is the next wait to check, and stays valid if that wait is removed.
struct WaitList {
  StepWait *first = nullptr, *last = nullptr, *cursor = nullptr;

  void Add(StepWait& wait) {
    wait.previous = last;
    (last ? last->next : first) = &wait;
    last = &wait;
  }
  void Remove(StepWait& wait) {
    if (cursor == &wait) cursor = wait.next;
    (wait.previous ? wait.previous->next : first) = wait.next;
    (wait.next ? wait.next->previous : last) = wait.previous;
    wait.next = wait.previous = nullptr;
  }
  double SecondsToNext() const {
    double soonest = 1e9;
    for (StepWait* wait = first; wait; wait = wait->next) soonest = std::min(soonest, wait->SecondsUntilDue());
    return soonest;
  }
  void Run(uint64_t newest) {
    for (cursor = first; cursor && cursor->number <= newest;) {
      StepWait& wait = *cursor;
      cursor = wait.next;
      bool over = true;
      try {
        over = wait.IsOver();
      } catch (...) {
        wait.error = std::current_exception();  // rethrown inside the task
      }
      if (!over) continue;
      wait.RemoveFromList();
      wait.coroutine.resume();
    }
    cursor = nullptr;
  }
};

namespace {
struct UnobservedError {
  std::shared_ptr<TaskOutcome> outcome;
  std::string owner;
};

std::array<WaitList, 3> waitLists;
uint64_t waitsBegun = 0;
double taskTime = 0;
std::vector<Waiter*> waitersOfCancelled;  // the task they awaited was ended, so they continue in the next step
std::vector<UnobservedError> possiblyUnobserved;

// Hosts the tasks that have no owner.
class OwnerlessTasks : public EngineObject {};
OwnerlessTasks& Ownerless() {
  static auto* tasks = new OwnerlessTasks;
  return *tasks;
}

constexpr double waitTolerance = 0.001;  // so that 0.1 s is always six frames, despite rounding errors

void ResumeAll(std::vector<Waiter*>& waiters) {
  while (!waiters.empty()) {
    Waiter* waiter = waiters.front();
    waiter->RemoveFromList();
    waiter->coroutine.resume();
  }
}
}  // namespace

void StepWait::await_suspend(std::coroutine_handle<> waiting) {
  coroutine = waiting;
  number = ++waitsBegun;
  waitLists[size_t(step)].Add(*this);
}

void StepWait::RemoveFromList() {
  if (!number) return;
  waitLists[size_t(step)].Remove(*this);
  number = 0;
}

void SecondsWait::await_suspend(std::coroutine_handle<> waiting) {
  end = std::min(taskTime, Clock::Now()) + seconds;  // the clock restarts from 0 between two tests
  StepWait::await_suspend(waiting);
}
bool SecondsWait::IsOver() { return taskTime >= end - waitTolerance; }
double SecondsWait::SecondsUntilDue() { return std::max(0.0, end - taskTime); }

void Tasks::Step(WaitStep step, double now) {
  uint64_t newest = waitsBegun;  // waits that begin during this step last at least until the next one
  if (step == WaitStep::Frame) {
    taskTime = now;
    std::vector<Waiter*> ended;
    for (Waiter* waiter : std::vector(waitersOfCancelled)) {
      waiter->RemoveFromList();
      waiter->AddToList(ended);
    }
    ResumeAll(ended);
  }
  waitLists[size_t(step)].Run(newest);
}

double Tasks::SecondsUntilNextWaitEnds() {
  if (!waitersOfCancelled.empty() || waitLists[size_t(WaitStep::Physics)].first) return 0;
  return waitLists[size_t(WaitStep::Frame)].SecondsToNext();
}

void Tasks::LogUnobservedErrors() {
  for (const UnobservedError& forgotten : std::exchange(possiblyUnobserved, {})) {
    if (forgotten.outcome->errorSeen) continue;
    try {
      std::rethrow_exception(forgotten.outcome->error);
    } catch (const std::exception& error) {
      Log::Error("{}: {}", forgotten.owner, error.what());
    }
  }
}

void Tasks::CancelOwnerless() {
  EndHostedActivities({&Ownerless()});
  possiblyUnobserved.clear();
}

void TaskOutcome::ResumeWaiters() { ResumeAll(waiters); }

void TaskOutcome::ResumeWaitersLater() {
  while (!waiters.empty()) {
    Waiter* waiter = waiters.front();
    waiter->RemoveFromList();
    waiter->AddToList(waitersOfCancelled);
  }
}

TaskOutcome::~TaskOutcome() {
  for (Waiter* waiter : waiters) waiter->Forget();
}

void TaskRun::SetOwner(EngineObject* owner) { Join(owner ? *owner : Ownerless()); }

void TaskRun::End() {
  if (runningNow) {
    cancelRequested = true;
    return;
  }
  std::shared_ptr<TaskOutcome> kept = outcome;  // destroying the coroutine also destroys this object
  kept->state = TaskOutcome::State::Cancelled;
  LeaveHost();
  coroutine.destroy();
  kept->ResumeWaitersLater();
}

void TaskRun::LogErrorUnlessObserved() {
  possiblyUnobserved.push_back(
      {outcome, Host() && Host() != &Ownerless() ? PathAndClassName(*Host()) : std::string("A task")});
}

bool IsObjectActive(const EngineObject& owner) {
  if (auto* component = dynamic_cast<const Component*>(&owner))
    return component->object && component->object->IsActive();
  return true;
}

static Task<void> RunLater(Ref<EngineObject> owner, double seconds, std::function<void()> function) {
  co_await Seconds(seconds);
  if (owner) function();
}

void After(double seconds, EngineObject* owner, std::function<void()> function) {
  RunLater(owner, seconds, std::move(function));
}
