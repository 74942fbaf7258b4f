// A tab that the child drags sideways to uncover a picture.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"

class CoverTab : public Component, public HandlesDrag {
 public:
  Ref<Image> cover;
  bool shifted = false;                      // while true, drags are ignored
  float coverWidth = 0, maxX = 0, minX = 0;  // in world units

  void OnDrag(const PointerEvent& event) override;

  FIELDS(cover, shifted, coverWidth, maxX, minX)
};
