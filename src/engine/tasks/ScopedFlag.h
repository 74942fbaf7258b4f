// Keeps a component's flag set for as long as this guard exists, however the task ends:
//
//   ScopedFlag busy(this, isSigningIn);
#pragma once

#include "engine/objects/Component.h"

class ScopedFlag {
 public:
  ScopedFlag(Component* owner, bool& flag) : owner(owner), flag(flag) { flag = true; }
  ~ScopedFlag() {
    if (owner) flag = false;
  }
  ScopedFlag(const ScopedFlag&) = delete;

 private:
  Ref<Component> owner;
  bool& flag;
};
