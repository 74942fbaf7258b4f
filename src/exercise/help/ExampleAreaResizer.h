// Makes the worked example larger and smaller.
// Not built yet: it keeps its size.
#pragma once

#include "engine/objects/Component.h"

class ExampleAreaResizer : public Component {
 public:
  void ResetResizeImage() {}
  void ShowToolTip(const std::string& text, bool startWalkthrough) {}
  static std::string GetToolTipLocalization(bool makeBigger) { return {}; }
};
