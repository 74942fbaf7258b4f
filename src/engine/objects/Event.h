// A list of listeners. Each listener has an owner, such as a component, and is no longer called once the owner is
// destroyed. Actions bound by a layout file run first, and survive RemoveAllListeners. They are also copied with the
// list, but other listeners aren't.
//
//   button->onClick.Add(this, [this] { ClosePopup(); });
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/objects/Guard.h"
#include "engine/objects/Ref.h"
#include "engine/objects/fields/ActionArgument.h"

struct ActionInfo;
class Component;

// Implemented by components that a layout file can "Play", such as sounds.
class Playable {
 public:
  virtual ~Playable() = default;
  virtual void Play() = 0;
};

// Implemented by components that "Show", "Hide" and "Toggle" in their own way, such as with an animation.
class Showable {
 public:
  virtual ~Showable() = default;
  virtual void SetShown(bool shown) = 0;
  virtual bool IsShown() const = 0;
};

// An action in a layout file: calls a component's function, or shows, hides, toggles or plays an object.
struct LayoutAction {
  Ref<Component> component;
  const ActionInfo* operation = nullptr;
  Ref<SceneObject> object;
  enum class Verb { None, Show, Hide, Toggle, Play } verb = Verb::None;
  std::optional<ActionArgument> argument;

  void Run(const ActionArgument* eventValue) const;
};

class EventBase {
 public:
  void Bind(LayoutAction action) { layoutActions.push_back(std::move(action)); }
  void ClearLayoutActions() { layoutActions.clear(); }
  virtual bool HasArgument() const = 0;

 protected:
  EventBase() = default;
  EventBase(const EventBase&) = default;
  EventBase& operator=(const EventBase&) = default;
  virtual ~EventBase() = default;
  void RunLayoutActions(const ActionArgument* eventValue) const;
  std::vector<LayoutAction> layoutActions;
};

using ListenerId = uint64_t;
ListenerId NextListenerId();

template <class... Args>
class Event : public EventBase {
 public:
  using Function = std::function<void(Args...)>;

  Event() = default;
  Event(const Event& original) : EventBase(original) {}
  Event& operator=(const Event&) = delete;

  // Also removes listeners whose owner is gone, or the list would keep growing.
  ListenerId Add(EngineObject* owner, Function function) {
    std::erase_if(listeners, [](const Listener& listener) { return !listener.owner; });
    listeners.push_back({NextListenerId(), owner, std::make_shared<Function>(std::move(function))});
    return listeners.back().id;
  }
  void Remove(ListenerId id) {
    std::erase_if(listeners, [=](const Listener& listener) { return listener.id == id; });
  }
  void RemoveListenersOf(const EngineObject* owner) {
    std::erase_if(listeners, [=](const Listener& listener) { return listener.owner == owner; });
  }
  void RemoveAllListeners() { listeners.clear(); }
  bool Empty() const { return listeners.empty() && layoutActions.empty(); }
  bool HasArgument() const override { return sizeof...(Args) > 0; }

  // Calls listeners in the order they were added. Changes to the list during a call only affect the next one.
  void Call(const Args&... args) {
    if (Empty()) return;
    const std::vector<Listener> listenersAtStart = listeners;
    if (!layoutActions.empty()) CallLayoutActions(args...);
    for (const Listener& listener : listenersAtStart)
      if (listener.owner) CallAndLogErrors(*listener.owner, [&] { (*listener.function)(args...); });
  }

 private:
  struct Listener {
    ListenerId id;
    Ref<EngineObject> owner;
    std::shared_ptr<Function> function;
  };
  std::vector<Listener> listeners;

  void CallLayoutActions() const { RunLayoutActions(nullptr); }
  // Only the event's first argument can be passed to an action.
  template <class First, class... Rest>
  void CallLayoutActions(const First& first, const Rest&...) const {
    const ActionArgument eventValue = ActionArgument::Of(first);
    RunLayoutActions(&eventValue);
  }
};
