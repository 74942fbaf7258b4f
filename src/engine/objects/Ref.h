// Ref<T>: a reference to a scene object, a component or an interface of one. It reads as empty from
// the moment its target is destroyed, and using it then throws, which ends only the handler or task
// that tried.
#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <vector>

class Companion;

// What remains of an object or component after it is gone, shared by all references to it.
struct Life {
  bool alive = true;
  uint32_t holders = 1;    // the subject itself, and every Ref
  char* memory = nullptr;  // where the whole subject begins
  Life* copy = nullptr;    // while its tree is being copied: the record of the counterpart

  void Release() {
    if (--holders == 0) delete this;
  }
};

// Whatever a Ref can point at. Everything that runs for it ends with it.
class Living {
 public:
  Living() : life(new Life) { life->memory = reinterpret_cast<char*>(this); }
  Living(const Living& original);  // only as part of a tree copy
  Living& operator=(const Living&) = delete;
  virtual ~Living();

  Life* GetLife() const { return life; }
  bool IsAlive() const { return life->alive; }

 private:
  friend class Companion;
  Life* life;
  Companion* newestCompanion = nullptr;
  friend void EndCompanions(std::vector<Living*> hosts);
  friend void ForEachCompanion(Living& host, const std::function<void(Companion&)>& visit);
};

// Something that runs for an object or component and ends with it: a task, a tween, a sound.
class Companion {
 public:
  Companion() = default;
  Companion(const Companion&) = delete;
  Companion& operator=(const Companion&) = delete;
  virtual ~Companion() { Leave(); }

  void Join(Living& newHost);
  void Leave();
  Living* Host() const { return host; }

  virtual void HostEnds() = 0;  // the host is being destroyed; called after Leave
  virtual void HostHides() {}   // the host's object is no longer shown

 private:
  friend void EndCompanions(std::vector<Living*> hosts);
  friend void ForEachCompanion(Living& host, const std::function<void(Companion&)>& visit);
  Living* host = nullptr;
  Companion *newer = nullptr, *older = nullptr;
  uint64_t number = 0;
};

// True while a tree of objects is being copied.
inline bool copyingTree = false;

// A member that belongs to what is running, such as the handle of a task: a copied component begins
// without it.
template <class T>
class LeftBehind {
 public:
  LeftBehind() = default;
  LeftBehind(T value) : value(std::move(value)) {}
  LeftBehind(const LeftBehind& other) : value(copyingTree ? T() : other.value) {}
  LeftBehind(LeftBehind&&) = default;
  LeftBehind& operator=(const LeftBehind&) = default;
  LeftBehind& operator=(LeftBehind&&) = default;
  T& operator*() { return value; }
  const T& operator*() const { return value; }
  T* operator->() { return &value; }
  const T* operator->() const { return &value; }

 private:
  T value{};
};

// Ends all that runs for these hosts, newest first.
void EndCompanions(std::vector<Living*> hosts);
void HideCompanions(const std::vector<Living*>& hosts);
// Newest first; the visit may end any of them.
void ForEachCompanion(Living& host, const std::function<void(Companion&)>& visit);

struct EmptyRef : std::runtime_error {
  EmptyRef() : std::runtime_error("used a reference whose target is missing or destroyed") {}
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target(target), life(target ? LifeOf(target) : nullptr) { Hold(); }
  Ref(const Ref& other) : target(other.target), life(other.life) {
    Follow();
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
    if (!life || !life->alive) throw EmptyRef();
    return *target;
  }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  T* target = nullptr;
  Life* life = nullptr;

  static Life* LifeOf(T* target) {
    if constexpr (std::is_convertible_v<T*, const Living*>) {
      return target->GetLife();
    } else {
      auto* living = dynamic_cast<const Living*>(target);
      if (!living) throw std::logic_error("a Ref needs an object or a component");
      return living->GetLife();
    }
  }
  // While a tree is copied, a reference into it becomes a reference to the counterpart.
  void Follow() {
    if (!life || !life->copy) return;
    auto distance = reinterpret_cast<const char*>(target) - life->memory;
    target = reinterpret_cast<T*>(life->copy->memory + distance);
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

// A reference that a layout file may leave empty.
template <class T>
class Optional : public Ref<T> {
 public:
  using Ref<T>::Ref;
  Optional() = default;
  Optional(const Ref<T>& other) : Ref<T>(other) {}
};
