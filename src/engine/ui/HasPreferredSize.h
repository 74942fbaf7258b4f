// A component with a preferred size, such as text or a picture. If an object has several, groups and fitters use the
// largest size. When the preferred size changes, call object->RequestLayout().
#pragma once

#include "engine/values/Geometry.h"

class HasPreferredSize {
 public:
  virtual ~HasPreferredSize() = default;
  // Returns the width without line breaks, and the height at the current width.
  virtual Vec2 PreferredSize() = 0;
};
