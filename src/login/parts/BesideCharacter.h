// Keeps its object to the right of the character in Backdrop.xml. On a narrow screen, the object takes up the whole
// width and the character is off screen.
#pragma once

#include "engine/objects/Component.h"

class BesideCharacter : public Component {
 public:
  static bool HasRoom();

  void OnEnable() override { FitWidth(); }
  void LateUpdate() override { FitWidth(); }

 private:
  void FitWidth();
};
