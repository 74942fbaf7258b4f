// Task<T>: a coroutine that runs at once up to its first wait. It may be awaited by several callers and
// again after its end, and hands an exception to whoever awaits it. One that is a member of a component
// ends with that component: its locals are released, and whoever awaited it goes on, a frame later, with
// an empty T.
//
//   Task<void> StreakSaverModal::Offer() {
//     Busy busy(this, isOffering);   // cleared on every way out
//     auto reply = co_await network->GetInitialData(…);
//     …
//
// Routine is the same, but ends already when its object is hidden, and can be stopped.
// Arguments are taken by value, and coroutines are never lambdas: the compiler refuses the others.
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

// A coroutine that waits for something, as that something sees it.
class Waiter {
 public:
  Waiter() = default;
  Waiter(const Waiter&) = delete;
  Waiter& operator=(const Waiter&) = delete;
  ~Waiter() { Leave(); }

  std::coroutine_handle<> coroutine;
  void WaitIn(std::vector<Waiter*>& newList) {
    list = &newList;
    newList.push_back(this);
  }
  void Leave() {
    if (list) std::erase(*list, this);
    list = nullptr;
  }
  void Forget() { list = nullptr; }

 private:
  std::vector<Waiter*>* list = nullptr;
};

// The outcome of a task, shared by its handles and those who wait for it.
struct TaskOutcome {
  enum class State { Running, Done, Ended } state = State::Running;  // Ended: before it was done
  std::exception_ptr error;
  bool errorSeen = false;
  std::vector<Waiter*> waiters;

  bool IsRunning() const { return state == State::Running; }
  void ResumeWaiters();       // inside the call
  void ResumeWaitersLater();  // in the next task step
  ~TaskOutcome();
};

template <class T>
struct TaskResult : TaskOutcome {
  std::optional<T> value;
};
template <>
struct TaskResult<void> : TaskOutcome {};

// The running coroutine, as a companion of the component it belongs to.
class TaskRun : public Companion {
 public:
  std::coroutine_handle<> coroutine;
  std::shared_ptr<TaskOutcome> outcome;
  bool endsWhenHidden = false;

  void BelongTo(Living* owner);  // none: it lasts until it is done or the app ends
  void End();                    // at once, or at its next wait when it is running this moment
  void NoteError();

  // Around every wait.
  bool MustEnd() const { return endAtNextWait; }
  void Suspended() { runningNow = false; }
  void Resumed() { runningNow = true; }

  void HostEnds() override { End(); }
  void HostHides() override {
    if (endsWhenHidden) End();
  }

 private:
  bool runningNow = true, endAtNextWait = false;
};

bool IsShown(const Living& owner);  // the object of this component is active

// Wraps every wait, so that a task whose owner went meanwhile ends there.
template <class Inner>
struct EndableWait {
  TaskRun& run;
  Inner inner;

  bool await_ready() { return !run.MustEnd() && inner.await_ready(); }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> coroutine) {
    run.Suspended();
    if (run.MustEnd()) {
      run.End();  // destroys the coroutine, and this with it
      return true;
    }
    if constexpr (std::is_same_v<decltype(inner.await_suspend(coroutine)), bool>) {
      if (inner.await_suspend(coroutine)) return true;
      run.Resumed();
      return false;
    } else {
      inner.await_suspend(coroutine);
      return true;
    }
  }
  decltype(auto) await_resume() {
    run.Resumed();
    return inner.await_resume();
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
    waiter.WaitIn(result->waiters);
  }
  T await_resume() {
    if (result && result->error) {
      result->errorSeen = true;
      std::rethrow_exception(result->error);
    }
    if constexpr (!std::is_void_v<T>) {
      if (!result || !result->value) return T{};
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

  Task() = default;  // already over, with an empty result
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
  LeftBehind<std::shared_ptr<TaskResult<T>>> result;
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
  TaskAwaiter<void> operator co_await() const { return TaskAwaiter<void>(*result); }

 private:
  LeftBehind<std::shared_ptr<TaskResult<void>>> result;
  TaskRun* run = nullptr;  // there while it is running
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
    std::shared_ptr<TaskResult<T>> kept = *result;
    kept->ResumeWaiters();
  }
  void Reset() { result = std::make_shared<TaskResult<T>>(); }  // who waits for the old one is left waiting
  TaskAwaiter<T> operator co_await() const { return TaskAwaiter<T>(*result); }

  Answer() : result(std::make_shared<TaskResult<T>>()) {}
  Answer(const Answer& other) : Answer() {
    if (!copyingTree) result = other.result;
  }

 private:
  LeftBehind<std::shared_ptr<TaskResult<T>>> result;
};

// --- How coroutines are made

template <class Self>
Living* OwnerOf(Self& self) {
  if constexpr (std::is_convertible_v<Self*, Living*>) return &self;
  else if constexpr (std::is_polymorphic_v<Self>) return dynamic_cast<Living*>(&self);
  else return nullptr;
}

struct FinishTask {
  bool await_ready() noexcept { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> coroutine) noexcept {
    std::shared_ptr<TaskOutcome> outcome = coroutine.promise().run.outcome;
    if (outcome->error) coroutine.promise().run.NoteError();
    outcome->state = TaskOutcome::State::Done;
    coroutine.destroy();
    outcome->ResumeWaiters();
  }
  void await_resume() noexcept {}
};

struct TaskPromiseBase {
  TaskRun run;

  std::suspend_never initial_suspend() noexcept { return {}; }
  FinishTask final_suspend() noexcept { return {}; }
  void unhandled_exception() { run.outcome->error = std::current_exception(); }

  template <class Awaitable>
  auto await_transform(Awaitable&& awaitable) {
    if constexpr (requires { std::forward<Awaitable>(awaitable).operator co_await(); }) {
      using Inner = decltype(std::forward<Awaitable>(awaitable).operator co_await());
      return EndableWait<Inner>{run, std::forward<Awaitable>(awaitable).operator co_await()};
    } else {
      return EndableWait<Awaitable>{run, std::forward<Awaitable>(awaitable)};
    }
  }
};

template <class T>
struct TaskPromiseOf : TaskPromiseBase {
  std::shared_ptr<TaskResult<T>> result = std::make_shared<TaskResult<T>>();

  TaskPromiseOf(Living* owner) {
    run.outcome = result;
    run.BelongTo(owner);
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
    if (Living* owner = OwnerOf(self); owner && !IsShown(*owner)) run.End();  // at its first wait
  }
  Routine get_return_object() { return Routine(result, &run); }
  void return_void() {}
};

// A coroutine keeps its arguments across waits, so none may point at something of the caller's; only the
// component whose member it is comes by reference.
template <class T>
concept SafeTaskArgument =
    !std::is_reference_v<T> && !std::is_pointer_v<T> && !std::is_same_v<std::remove_cv_t<T>, std::string_view>;
template <class T>
concept TaskOwner = std::is_lvalue_reference_v<T> && std::is_polymorphic_v<std::remove_reference_t<T>>;

template <class... Args>
constexpr bool SafeTaskArguments() {
  return (SafeTaskArgument<Args> && ...);
}
template <class First, class... Rest>
constexpr bool SafeTask() {
  return (SafeTaskArgument<First> || TaskOwner<First>) && SafeTaskArguments<Rest...>();
}
template <class... Args>
constexpr bool CheckTask() {
  if constexpr (sizeof...(Args) > 0) {
    static_assert(SafeTask<Args...>(),
                  "a task takes its arguments by value and is no lambda and no member of a plain struct");
  }
  return true;
}

template <class T, class... Args>
struct std::coroutine_traits<Task<T>, Args...> {
  static_assert(CheckTask<Args...>());
  using promise_type = TaskPromise<T>;
};
template <class... Args>
struct std::coroutine_traits<Routine, Args...> {
  static_assert(CheckTask<Args...>());
  using promise_type = Routine::promise_type;
};
