// Tells the screen check of tests and tools that something is meant to be so, for this object and all below it.
// Say why in a comment beside it. It changes nothing in the app.
//
//   <button name="drawerTab" unchecked="Outside Small"/>
#pragma once

#include <vector>

#include "engine/objects/Component.h"

enum class ScreenFault {
  Outside,  // a control or a text is partly outside the window
  Cut,      // a text is cut, or overflows its box
  Overlap,  // a control lies over another one, or over a text that is not its own
  Small,    // a control is too low for a finger
  Missing   // a text or a picture that the app does not have
};

class Unchecked : public Component {
 public:
  std::vector<ScreenFault> unchecked;
  FIELDS(unchecked)
};
