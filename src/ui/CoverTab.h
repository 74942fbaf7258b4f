// A tab that is dragged sideways and uncovers a picture as it goes.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"

class CoverTab : public Component, public HandlesDrag {
 public:
  Ref<Image> cover;
  bool shifted = false;                      // it takes no drags
  float coverWidth = 0, maxX = 0, minX = 0;  // in world units

  void OnDrag(const PointerEvent& event) override;

  FIELDS(cover, shifted, coverWidth, maxX, minX)
};
