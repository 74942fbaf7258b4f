// Stands to the right of the character of Backdrop.xml. On a narrow screen it takes the room for itself, and the
// character leaves the screen.
#pragma once

#include "engine/objects/Component.h"

class BesideCharacter : public Component {
 public:
  static bool HasRoomForBoth();

  void OnEnable() override { FitWidth(); }
  void LateUpdate() override { FitWidth(); }

 private:
  void FitWidth();
};
