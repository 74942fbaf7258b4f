// Checks what's on the screen, and returns its faults. ScreenFault explains the kinds of faults, and how a layout says
// that one is intended. Nothing needs to be drawn. Objects that are hidden or still moving are ignored.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/ScreenCheckExemption.h"

namespace ScreenCheck {

inline constexpr float minControlHeight = 72;  // canvas units, as displayed

struct Finding {
  ScreenFault fault;
  std::string path;    // path of the object
  std::string detail;  // "is 64 high"

  std::string Line() const;  // "Small Questions/drawer/exitButton: is 64 high"
};

std::vector<Finding> Run();

}  // namespace ScreenCheck
