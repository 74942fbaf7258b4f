// Looks at what is shown and names what is wrong with it; see ScreenFault for the kinds, and for how a layout says
// that something is meant. It needs no drawing. What is hidden, or on its way somewhere, is left alone.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/Unchecked.h"

namespace ScreenCheck {

inline constexpr float lowestControl = 72;  // canvas units, as shown

struct Finding {
  ScreenFault fault;
  std::string path;    // of the object
  std::string detail;  // "is 64 high"

  std::string Line() const;  // "Small Questions/drawer/exitButton: is 64 high"
};

std::vector<Finding> Run();

}  // namespace ScreenCheck
