// Marks the backdrop of a dialog. Lasting badges in the corners of the screen stay away while there is one, and what
// lies below it takes no keys.
#pragma once

#include "engine/objects/Component.h"

class CoversScreen : public Component {
 public:
  static bool Any();
  static bool Covers(const SceneObject& object);  // one of them is drawn over it

  void OnEnable() override;
  void OnDisable() override;
};
