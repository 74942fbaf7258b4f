// An action that a screen passes to a control. It belongs to a component, and is ignored once that component has been
// destroyed. A copy of the control starts without its callbacks.
//
//   keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
#pragma once

#include <functional>
#include <memory>

#include "engine/objects/Guard.h"
#include "engine/objects/Ref.h"

template <class... Args>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}
  Callback(EngineObject* owner, std::function<void(Args...)> function) {
    if (function) action = std::make_shared<Action>(owner, std::move(function));
  }

  explicit operator bool() const { return *action && (*action)->owner; }
  // Does nothing if the callback is empty. The function may replace the callback while it runs.
  void Call(const Args&... args) const {
    if (!*this) return;
    std::shared_ptr<Action> kept = *action;
    CallAndLogErrors(*kept->owner, [&] { kept->function(args...); });
  }

 private:
  struct Action {
    Ref<EngineObject> owner;
    std::function<void(Args...)> function;
  };
  ResetOnCopy<std::shared_ptr<Action>> action;
};
