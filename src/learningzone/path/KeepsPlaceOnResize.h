// On the path's scroll view: after the window has changed its size, the path is scrolled as far as before. So today's
// nodes, which stand at its end, stay in view.
#pragma once

#include "engine/objects/Component.h"

class KeepsPlaceOnResize : public Component {
 public:
  void LateUpdate() override;

 private:
  float width = 0, place = 1;
};
