// On the path's scroll view: keeps today's nodes and the last finished one in view, whatever the window's size.
#pragma once

#include "engine/objects/Component.h"

class PathFit : public Component {
 public:
  static constexpr float roomAfterToday = 1.8f;  // in widths of the message area

  void LateUpdate() override;

 private:
  float width = 0, place = 1;
};
