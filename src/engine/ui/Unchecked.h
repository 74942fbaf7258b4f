// Switches off some of the screen checks that tests and tools make, for this object and everything below it. Say why in
// a comment next to it. It has no effect in the app.
//
//   <button name="drawerTab" unchecked="Outside Small"/>
#pragma once

#include <vector>

#include "engine/objects/Component.h"

enum class ScreenFault {
  Outside,  // a control or a text is partly outside the window
  Cut,      // a text is cut off, or overflows its box
  Overlap,  // a control overlaps another one, or a text that isn't its own
  Small,    // a control isn't high enough for a finger
  Missing   // the app doesn't have this text or picture
};

class Unchecked : public Component {
 public:
  std::vector<ScreenFault> unchecked;
  FIELDS(unchecked)
};
