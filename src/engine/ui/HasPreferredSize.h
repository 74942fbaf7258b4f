// Something that knows how large it would like to be, such as a text or a picture. Groups and fitters ask
// every component of an object that is one. When the answer changes, call object->RequestLayout().
#pragma once

#include "engine/values/Geometry.h"

class HasPreferredSize {
 public:
  virtual ~HasPreferredSize() = default;
  // The width without any wrapping, and the height at the present width.
  virtual Vec2 PreferredSize() = 0;
};
