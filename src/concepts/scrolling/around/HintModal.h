// The steps of a hint, two on a page, above the toolbox.
#pragma once

#include "concepts/scrolling/Element.h"

class HintModal : public Component {
 public:
  // Shows itself, unless there are no steps.
  void LoadContent(std::vector<HintStep> content);
  void ChangePage(int offset);

  ACTIONS(ChangePage)
};
