// Keeps the path scrolled to the same place, usually today's nodes, when the window is resized.
#pragma once

#include "engine/objects/Component.h"

class PathResizeHandler : public Component {
 public:
  void LateUpdate() override;

 private:
  float width = 0, scrollPosition = 1;
};
