// Task<T>: a coroutine that runs immediately, up to its first wait. Several callers can await it, even after it has
// ended, and get its exception if it throws one. If it's a member function of a component, it ends with that component:
// its locals are destroyed, and code that awaits it continues in the next task step, with an empty T.
//
//   Task<void> StreakSaverModal::Offer() {
//     ScopedFlag busy(this, isOffering);   // cleared on every way out
//     auto reply = co_await network->GetInitialData(…);
//     …
//
// Routine is the same, but also ends when its object is hidden, and can be stopped.
// Coroutines take their arguments by value, and can't be lambdas. The compiler checks both.
#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/objects/Ref.h"

// A coroutine that waits for a TaskOutcome, as an entry in that outcome's list of waiters.
class Waiter {
 public:
  Waiter() = default;
  Waiter(const Waiter&) = delete;
  Waiter& operator=(const Waiter&) = delete;
  ~Waiter() { RemoveFromList(); }

  std::coroutine_handle<> coroutine;
  void AddToList(std::vector<Waiter*>& newList) {
    list = &newList;
    newList.push_back(this);
  }
  void RemoveFromList() {
    if (list) std::erase(*list, this);
    list = nullptr;
  }
  void Forget() { list = nullptr; }

 private:
  std::vector<Waiter*>* list = nullptr;
};

// The outcome of a task, shared by its handles and everyone who awaits it.
struct TaskOutcome {
  enum class State { Running, Done, Cancelled } state = State::Running;  // Cancelled: stopped before it was done
  std::exception_ptr error;
  bool errorSeen = false;
  std::vector<Waiter*> waiters;

  bool IsRunning() const { return state == State::Running; }
  void ResumeWaiters();       // immediately
  void ResumeWaitersLater();  // in the next task step
  ~TaskOutcome();
};

template <class T>
struct TaskResult : TaskOutcome {
  std::optional<T> value;
};
template <>
struct TaskResult<void> : TaskOutcome {};

// A running coroutine. Its component hosts it, so it's told when the component is hidden or destroyed.
class TaskRun : public HostedActivity {
 public:
  std::coroutine_handle<> coroutine;
  std::shared_ptr<TaskOutcome> outcome;
  bool endsWhenHidden = false;

  void SetOwner(EngineObject* owner);  // null: runs until it is done or the app ends
  void End();                          // immediately, or at its next wait if it is running right now
  void LogErrorUnlessObserved();

  // Called before and after every wait.
  bool IsCancelRequested() const { return cancelRequested; }
  void Suspended() { runningNow = false; }
  void Resumed() { runningNow = true; }

  void OnHostDestroyed() override { End(); }
  void OnHostHidden() override {
    if (endsWhenHidden) End();
  }

 private:
  bool runningNow = true, cancelRequested = false;
};

bool IsObjectActive(const EngineObject& owner);  // true if the component's object is active

// Wraps every wait, so that a task can end there if its owner has gone in the meantime.
template <class Inner>
struct CancellableWait {
  TaskRun& run;
  Inner inner;

  bool await_ready() { return !run.IsCancelRequested() && inner.await_ready(); }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> coroutine) {
    run.Suspended();
    if (run.IsCancelRequested()) {
      run.End();  // destroys the coroutine, and this with it
      return true;
    }
    const bool isWaiting = SuspendInner(coroutine);
    if (!isWaiting) run.Resumed();
    return isWaiting;
  }
  decltype(auto) await_resume() {
    run.Resumed();
    return inner.await_resume();
  }

 private:
  // Returns false if there is nothing to wait for after all. If it returns true, the coroutine may already be gone.
  template <class Promise>
  bool SuspendInner(std::coroutine_handle<Promise> coroutine) {
    if constexpr (std::is_same_v<decltype(inner.await_suspend(coroutine)), bool>) {
      return inner.await_suspend(coroutine);
    } else {
      inner.await_suspend(coroutine);
      return true;
    }
  }
};

template <class T>
struct TaskAwaiter {
  std::shared_ptr<TaskResult<T>> result;
  Waiter waiter = {};

  explicit TaskAwaiter(std::shared_ptr<TaskResult<T>> result) : result(std::move(result)) {}
  bool await_ready() const { return !result || !result->IsRunning(); }
  void await_suspend(std::coroutine_handle<> coroutine) {
    waiter.coroutine = coroutine;
    waiter.AddToList(result->waiters);
  }
  T await_resume() {
    if (result && result->error) {
      result->errorSeen = true;
      std::rethrow_exception(result->error);
    }
    if constexpr (!std::is_void_v<T>) {
      if (!result || !result->value) return T{};
      // Others may await the same task, so the value is only moved if it can't be copied.
      if constexpr (std::is_copy_constructible_v<T>) return *result->value;
      else return std::move(*result->value);
    }
  }
};

template <class T>
struct TaskPromise;

template <class T = void>
class [[maybe_unused]] Task {
 public:
  using promise_type = TaskPromise<T>;

  Task() = default;  // awaiting it immediately gives an empty result
  explicit Task(std::shared_ptr<TaskResult<T>> result) : result(std::move(result)) {}
  static Task Finished(auto... value) {
    auto result = std::make_shared<TaskResult<T>>();
    if constexpr (!std::is_void_v<T>) result->value.emplace(std::move(value)...);
    result->state = TaskOutcome::State::Done;
    return Task(result);
  }

  bool IsRunning() const { return *result && (*result)->IsRunning(); }
  bool IsDone() const { return *result && (*result)->state == TaskOutcome::State::Done; }
  TaskAwaiter<T> operator co_await() const { return TaskAwaiter<T>(*result); }

 private:
  ResetOnCopy<std::shared_ptr<TaskResult<T>>> result;
};

class Routine {
 public:
  struct promise_type;

  Routine() = default;
  Routine(std::shared_ptr<TaskResult<void>> result, TaskRun* run) : result(std::move(result)), run(run) {}

  bool IsRunning() const { return *result && (*result)->IsRunning(); }
  void Stop() {
    if (IsRunning()) run->End();
  }

 private:
  ResetOnCopy<std::shared_ptr<TaskResult<void>>> result;
  TaskRun* run = nullptr;  // valid while the routine is running
};

// A result that comes from outside, such as the child's answer to a dialog.
//   Answer<bool> answer;  …  answer.Give(true);  …  bool yes = co_await answer;
template <class T>
class Answer {
 public:
  void Give(T value) {
    if (!(*result)->IsRunning()) return;
    (*result)->value.emplace(std::move(value));
    (*result)->state = TaskOutcome::State::Done;
    std::shared_ptr<TaskResult<T>> kept = *result;  // a waiter may destroy this answer
    kept->ResumeWaiters();
  }
  TaskAwaiter<T> operator co_await() const { return TaskAwaiter<T>(*result); }

  Answer() : result(std::make_shared<TaskResult<T>>()) {}
  Answer(const Answer& other) : Answer() {
    if (!copyingTree) result = other.result;
  }

 private:
  ResetOnCopy<std::shared_ptr<TaskResult<T>>> result;
};

// --- Creating coroutines

template <class Self>
EngineObject* OwnerOf(Self& self) {
  if constexpr (std::is_convertible_v<Self*, EngineObject*>) return &self;
  else if constexpr (std::is_polymorphic_v<Self>) return dynamic_cast<EngineObject*>(&self);
  else return nullptr;
}

struct TaskFinalAwaiter {
  bool await_ready() noexcept { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> coroutine) noexcept {
    std::shared_ptr<TaskOutcome> outcome = coroutine.promise().run.outcome;  // outlives the coroutine
    // Only queues the error, because someone who awaits the task may still handle it.
    if (outcome->error) coroutine.promise().run.LogErrorUnlessObserved();
    outcome->state = TaskOutcome::State::Done;
    coroutine.destroy();  // its locals are gone before anyone who awaits it continues
    outcome->ResumeWaiters();
  }
  void await_resume() noexcept {}
};

struct TaskPromiseBase {
  TaskRun run;

  std::suspend_never initial_suspend() noexcept { return {}; }
  TaskFinalAwaiter final_suspend() noexcept { return {}; }
  void unhandled_exception() { run.outcome->error = std::current_exception(); }

  // The compiler calls this for every co_await in the task.
  template <class Awaitable>
  auto await_transform(Awaitable&& awaitable) {
    if constexpr (requires { std::forward<Awaitable>(awaitable).operator co_await(); }) {
      using Inner = decltype(std::forward<Awaitable>(awaitable).operator co_await());
      return CancellableWait<Inner>{run, std::forward<Awaitable>(awaitable).operator co_await()};
    } else {
      return CancellableWait<Awaitable>{run, std::forward<Awaitable>(awaitable)};
    }
  }
};

template <class T>
struct TaskPromiseOf : TaskPromiseBase {
  std::shared_ptr<TaskResult<T>> result = std::make_shared<TaskResult<T>>();

  TaskPromiseOf(EngineObject* owner) {
    run.outcome = result;
    run.SetOwner(owner);
  }
  Task<T> get_return_object() { return Task<T>(result); }
};

template <class T>
struct TaskPromise : TaskPromiseOf<T> {
  TaskPromise() : TaskPromiseOf<T>(nullptr) {
    this->run.coroutine = std::coroutine_handle<TaskPromise>::from_promise(*this);
  }
  template <class Self, class... Args>
  TaskPromise(Self& self, Args&...) : TaskPromiseOf<T>(OwnerOf(self)) {
    this->run.coroutine = std::coroutine_handle<TaskPromise>::from_promise(*this);
  }
  template <class U = T>
  void return_value(U&& value) {
    this->result->value.emplace(std::forward<U>(value));
  }
};

template <>
struct TaskPromise<void> : TaskPromiseOf<void> {
  TaskPromise() : TaskPromiseOf<void>(nullptr) {
    run.coroutine = std::coroutine_handle<TaskPromise>::from_promise(*this);
  }
  template <class Self, class... Args>
  TaskPromise(Self& self, Args&...) : TaskPromiseOf<void>(OwnerOf(self)) {
    run.coroutine = std::coroutine_handle<TaskPromise>::from_promise(*this);
  }
  void return_void() {}
};

struct Routine::promise_type : TaskPromiseOf<void> {
  template <class Self, class... Args>
  promise_type(Self& self, Args&...) : TaskPromiseOf<void>(OwnerOf(self)) {
    run.coroutine = std::coroutine_handle<promise_type>::from_promise(*this);
    run.endsWhenHidden = true;
    if (EngineObject* owner = OwnerOf(self); owner && !IsObjectActive(*owner)) run.End();  // at its first wait
  }
  Routine get_return_object() { return Routine(result, &run); }
  void return_void() {}
};

// Coroutines keep their arguments across waits, so these mustn't refer to the caller's data. Only the component that
// the coroutine is a member of is passed by reference.
template <class T>
concept SafeTaskArgument =
    !std::is_reference_v<T> && !std::is_pointer_v<T> && !std::is_same_v<std::remove_cv_t<T>, std::string_view>;
template <class T>
concept TaskOwner = std::is_lvalue_reference_v<T> && std::is_polymorphic_v<std::remove_reference_t<T>>;

template <class... Args>
constexpr bool AreSafeTaskArguments() {
  return (SafeTaskArgument<Args> && ...);
}
template <class First, class... Rest>
constexpr bool IsSafeTaskSignature() {
  return (SafeTaskArgument<First> || TaskOwner<First>) && AreSafeTaskArguments<Rest...>();
}
template <class... Args>
constexpr bool AssertSafeTaskSignature() {
  if constexpr (sizeof...(Args) > 0) {
    static_assert(IsSafeTaskSignature<Args...>(),
                  "a task must take its arguments by value, and can't be a lambda or a member of a plain struct");
  }
  return true;
}

template <class T, class... Args>
struct std::coroutine_traits<Task<T>, Args...> {
  static_assert(AssertSafeTaskSignature<Args...>());
  using promise_type = TaskPromise<T>;
};
template <class... Args>
struct std::coroutine_traits<Routine, Args...> {
  static_assert(AssertSafeTaskSignature<Args...>());
  using promise_type = Routine::promise_type;
};
