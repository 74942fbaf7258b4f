// Ref<T>: a reference to a scene object, a component or an interface of a component. A Ref becomes null as soon as its
// target is destroyed. Dereferencing a null Ref throws, which ends only the handler or task that did it.
#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

class HostedActivity;

// The control block that an object or component shares with all Refs to it. Deleted once the object and all Refs to it
// are gone.
struct Life {
  bool alive = true;
  uint32_t holders = 1;    // the object or component itself, and every Ref
  char* memory = nullptr;  // start of the whole object or component
  Life* copy = nullptr;    // while a tree is being copied: the control block of the copy

  void Release() {
    if (--holders == 0) delete this;
  }
};

// The base class of everything that a Ref can point at. Its hosted activities end when it is destroyed.
class EngineObject {
 public:
  EngineObject() : life(new Life) { life->memory = reinterpret_cast<char*>(this); }
  EngineObject(const EngineObject& original);  // only for copying a whole tree: see Duplicate
  EngineObject& operator=(const EngineObject&) = delete;
  virtual ~EngineObject();

  Life* GetControlBlock() const { return life; }
  bool IsAlive() const { return life->alive; }

 private:
  friend class HostedActivity;
  Life* life;
  HostedActivity* newestActivity = nullptr;
  friend void EndHostedActivities(std::vector<EngineObject*> hosts);
  friend void ForEachHostedActivity(EngineObject& host, const std::function<void(HostedActivity&)>& visit);
};

// Something that runs for an object or component and ends with it: a task or a tween.
class HostedActivity {
 public:
  HostedActivity() = default;
  HostedActivity(const HostedActivity&) = delete;
  HostedActivity& operator=(const HostedActivity&) = delete;
  virtual ~HostedActivity() { LeaveHost(); }

  void Join(EngineObject& newHost);
  void LeaveHost();
  EngineObject* Host() const { return host; }

  virtual void OnHostDestroyed() = 0;  // the host is being destroyed; called after LeaveHost
  virtual void OnHostHidden() {}       // the host's object is no longer shown

 private:
  friend void EndHostedActivities(std::vector<EngineObject*> hosts);
  friend void ForEachHostedActivity(EngineObject& host, const std::function<void(HostedActivity&)>& visit);
  EngineObject* host = nullptr;
  HostedActivity *newer = nullptr, *older = nullptr;  // the neighbours in the host's list
  uint64_t number = 0;
};

inline bool copyingTree = false;

// A member that isn't copied with its component, such as the handle of a running task. The copy gets T().
template <class T>
class ResetOnCopy {
 public:
  ResetOnCopy() = default;
  ResetOnCopy(T value) : value(std::move(value)) {}
  ResetOnCopy(const ResetOnCopy& other) : value(copyingTree ? T() : other.value) {}
  ResetOnCopy(ResetOnCopy&&) = default;
  ResetOnCopy& operator=(const ResetOnCopy&) = default;
  ResetOnCopy& operator=(ResetOnCopy&&) = default;
  T& operator*() { return value; }
  const T& operator*() const { return value; }
  T* operator->() { return &value; }
  const T* operator->() const { return &value; }

 private:
  T value{};
};

// Ends all activities of these hosts, newest first, so that a task's locals outlive the tasks that it has started.
void EndHostedActivities(std::vector<EngineObject*> hosts);
void NotifyActivitiesOfHiddenHosts(const std::vector<EngineObject*>& hosts);
// Visits the newest activity first. `visit` may end any activity.
void ForEachHostedActivity(EngineObject& host, const std::function<void(HostedActivity&)>& visit);

struct EmptyRefError : std::runtime_error {
  EmptyRefError() : std::runtime_error("used a reference whose target is missing or destroyed") {}
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target(target), life(target ? ControlBlockOf(target) : nullptr) { Hold(); }
  Ref(const Ref& other) : target(other.target), life(other.life) {
    RedirectToCopy();  // only has an effect inside Duplicate and Instantiate
    Hold();
  }
  Ref(Ref&& other) noexcept : target(std::exchange(other.target, nullptr)), life(std::exchange(other.life, nullptr)) {}
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  Ref(const Ref<U>& other) : Ref(other.Get()) {}
  ~Ref() { Drop(); }

  Ref& operator=(const Ref& other) {
    Ref copy(other);
    Swap(copy);
    return *this;
  }
  Ref& operator=(Ref&& other) noexcept {
    Ref moved(std::move(other));
    Swap(moved);
    return *this;
  }

  T* Get() const { return life && life->alive ? target : nullptr; }
  explicit operator bool() const { return life && life->alive; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!life || !life->alive) throw EmptyRefError();
    return *target;
  }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  T* target = nullptr;
  Life* life = nullptr;

  static Life* ControlBlockOf(T* target) {
    if constexpr (std::is_convertible_v<T*, const EngineObject*>) {
      return target->GetControlBlock();
    } else {
      auto* living = dynamic_cast<const EngineObject*>(target);
      if (!living) throw std::logic_error("a Ref needs an object or a component");
      return living->GetControlBlock();
    }
  }
  // While a tree is being copied, redirects references within the tree to the copies of their targets.
  void RedirectToCopy() {
    if (!life || !life->copy) return;
    // An interface doesn't begin where its component begins, but has the same offset in the copy.
    const auto offset = reinterpret_cast<const char*>(target) - life->memory;
    target = reinterpret_cast<T*>(life->copy->memory + offset);
    life = life->copy;
  }
  void Hold() {
    if (life) ++life->holders;
  }
  void Drop() {
    if (life) life->Release();
  }
  void Swap(Ref& other) {
    std::swap(target, other.target);
    std::swap(life, other.life);
  }
};

// A reference that a layout file doesn't have to fill.
template <class T>
class OptionalRef : public Ref<T> {
 public:
  using Ref<T>::Ref;
  OptionalRef() = default;
  OptionalRef(const Ref<T>& other) : Ref<T>(other) {}
};
