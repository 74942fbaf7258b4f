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
    if (last) last->next = &wait;
    else first = &wait;
    last = &wait;
  }
  void Remove(StepWait& wait) {
    if (cursor == &wait) cursor = wait.next;
    if (wait.previous) wait.previous->next = wait.next;
    else first = wait.next;
    if (wait.next) wait.next->previous = wait.previous;
    else last = wait.previous;
    wait.next = wait.previous = nullptr;
  }
  double SecondsToNext() const {
    double soonest = 1e9;
    for (StepWait* wait = first; wait; wait = wait->next) soonest = std::min(soonest, wait->SecondsUntilDue());
    return soonest;
  }
  // An error ends the wait, and is rethrown inside the task.
  static bool CheckIfOver(StepWait& wait) {
    try {
      return wait.IsOver();
    } catch (...) {
      wait.error = std::current_exception();
      return true;
    }
  }
  // Resumes the tasks whose wait is over, but ignores waits that began after `lastNumber`.
  void Run(uint64_t lastNumber) {
    cursor = first;
    while (cursor && cursor->number <= lastNumber) {
      StepWait& wait = *cursor;
      cursor = wait.next;
      const bool isOver = CheckIfOver(wait);
      if (!isOver) continue;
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
double taskTime = 0;                      // the game time of the last frame step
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

void ResumeWaitersOfCancelled() {
  // Move them to another list first, because resuming them may add waiters for the next step.
  std::vector<Waiter*> waitersToResume;
  for (Waiter* waiter : std::vector(waitersOfCancelled)) {
    waiter->RemoveFromList();
    waiter->AddToList(waitersToResume);
  }
  ResumeAll(waitersToResume);
}
}  // namespace

void StepWait::await_suspend(std::coroutine_handle<> waiting) {
  coroutine = waiting;
  number = ++waitsBegun;
  waitLists[size_t(step)].Add(*this);
}

void StepWait::RemoveFromList() {
  const bool isInList = number != 0;
  if (!isInList) return;
  waitLists[size_t(step)].Remove(*this);
  number = 0;
}

void SecondsWait::await_suspend(std::coroutine_handle<> waiting) {
  end = std::min(taskTime, Clock::Now()) + seconds;  // the clock restarts from 0 between two tests
  StepWait::await_suspend(waiting);
}
bool SecondsWait::IsOver() { return taskTime >= end - waitTolerance; }
double SecondsWait::SecondsUntilDue() { return std::max(0.0, end - taskTime); }

void Tasks::Step(WaitStep step) {
  const uint64_t lastNumber = waitsBegun;  // waits that begin during this step last at least until the next one
  // Waits for a number of seconds or for a cancelled task only end in this step, once per frame.
  if (step == WaitStep::Frame) {
    taskTime = Clock::Now();
    ResumeWaitersOfCancelled();
  }
  waitLists[size_t(step)].Run(lastNumber);
}

double Tasks::SecondsUntilNextWaitEnds() {
  const bool isPhysicsAwaited = waitLists[size_t(WaitStep::Physics)].first;
  if (isPhysicsAwaited || !waitersOfCancelled.empty()) return 0;
  return waitLists[size_t(WaitStep::Frame)].SecondsToNext();
}

void Tasks::LogUnobservedErrors() {
  for (const UnobservedError& unobserved : std::exchange(possiblyUnobserved, {})) {
    if (unobserved.outcome->errorSeen) continue;
    try {
      std::rethrow_exception(unobserved.outcome->error);
    } catch (const std::exception& error) {
      Log::Error("{}: {}", unobserved.owner, error.what());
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
  const bool hasOwner = Host() && Host() != &Ownerless();
  const std::string owner = hasOwner ? PathAndClassName(*Host()) : "A task";
  possiblyUnobserved.push_back({outcome, owner});
}

bool IsObjectActive(const EngineObject& owner) {
  const auto* component = dynamic_cast<const Component*>(&owner);
  if (!component) return true;  // it isn't on an object that could be hidden
  return component->object && component->object->IsActive();
}

static Task<void> RunLater(Ref<EngineObject> owner, double seconds, std::function<void()> function) {
  co_await Seconds(seconds);
  if (owner) CallAndLogErrors(*owner, function);
}

void After(double seconds, EngineObject* owner, std::function<void()> function) {
  RunLater(owner, seconds, std::move(function));
}
