// Keeps a component's flag set for as long as this guard exists, however the task ends:
//
//   Busy busy(this, isSigningIn);
#pragma once

#include "engine/objects/Component.h"

class Busy {
 public:
  Busy(Component* owner, bool& flag) : owner(owner), flag(flag) { flag = true; }
  ~Busy() {
    if (owner) flag = false;
  }
  Busy(const Busy&) = delete;

 private:
  Ref<Component> owner;
  bool& flag;
};
