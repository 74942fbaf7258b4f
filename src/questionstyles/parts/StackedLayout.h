// An alternative layout for a question style, used next to a large picture in a narrow window: the parts are stacked
// vertically. Each child gives the position and size for the part of the same name.
//
//   <object name="stackedLayout" component="StackedLayout" size="928 800" active="no">
//     <object name="trueButton" anchor="top" size="800 360"/> …
//   </object>
#pragma once

#include "engine/objects/Component.h"
#include "ui/Callback.h"

class StackedLayout : public Component {
 public:
  Callback<bool> onChange;  // lets the style rearrange parts that it creates itself

  // Switches to this layout, or back to the normal one. Before calling this, resize the whole style to this object's
  // size, or back to its own.
  void SetInUse(bool inUse);

 private:
  bool isInUse = false;
};
