// Keeps the path scrolled to the same place, usually today's nodes, when the window is resized.
#pragma once

#include "engine/objects/Component.h"

class PathResizeHandler : public Component {
 public:
  static constexpr float paddingAfterToday = 1.8f;  // the space after today's nodes, in widths of the message area

  void LateUpdate() override;

 private:
  float width = 0, scrollPosition = 1;
};
