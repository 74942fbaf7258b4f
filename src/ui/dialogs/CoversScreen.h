// Marks the backdrop of a dialog. Lasting badges in the corners of the screen stay away while there is one.
#pragma once

#include "engine/objects/Component.h"

class CoversScreen : public Component {
 public:
  static bool Any() { return count > 0; }

  void OnEnable() override { ++count; }
  void OnDisable() override { --count; }

 private:
  inline static int count = 0;
};
