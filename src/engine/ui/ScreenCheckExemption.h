// Switches off some of the screen checks that tests and tools make, for this object and everything below it. Say why in
// a comment next to it. It has no effect in the app.
//
//   <button name="drawerTab" unchecked="Outside Small"/>
#pragma once

#include <vector>

#include "engine/objects/Component.h"

enum class ScreenFault {
  Outside,  // a control or some text is partly outside the window
  Cut,      // text is cut off, or overflows its box
  Overlap,  // a control overlaps another one, or text that isn't its own
  Small,    // a control isn't tall enough for a finger
  Missing   // the app doesn't have this string or picture
};

class ScreenCheckExemption : public Component {
 public:
  std::vector<ScreenFault> unchecked;
  FIELDS(unchecked)
};
