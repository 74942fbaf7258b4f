// One action that a screen hands to a control. It names the component that it belongs to and is not run
// once that is gone; a copied control begins without it.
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
  Callback(Living* owner, std::function<void(Args...)> function) {
    if (function) action = std::make_shared<Action>(owner, std::move(function));
  }

  explicit operator bool() const { return *action && (*action)->owner; }
  // Nothing when it is empty. It may be replaced meanwhile.
  void Call(const Args&... args) const {
    if (!*this) return;
    std::shared_ptr<Action> kept = *action;
    Guarded(*kept->owner, [&] { kept->function(args...); });
  }

 private:
  struct Action {
    Ref<Living> owner;
    std::function<void(Args...)> function;
  };
  LeftBehind<std::shared_ptr<Action>> action;
};
