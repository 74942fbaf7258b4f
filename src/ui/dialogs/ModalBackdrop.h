// Marks the backdrop of a dialog. While any backdrop is shown, permanent badges in the corners of the screen are
// hidden, and questions and on-screen keyboards behind a backdrop ignore the real keyboard.
#pragma once

#include "engine/objects/Component.h"

class ModalBackdrop : public Component {
 public:
  static bool Any();
  static bool Covers(const SceneObject& object);  // true if a backdrop is drawn over the object

  void OnEnable() override;
  void OnDisable() override;
};
