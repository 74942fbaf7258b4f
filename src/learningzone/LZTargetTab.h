// The week's target: what the star gauge of the path opens.
// Not built yet: an empty view that can be closed
#pragma once

#include "engine/ui/View.h"

class LZTargetTab : public Component {
 public:
  Ref<View> view;
  bool inStreakSaverWalkthrough = false;

  void Show() { view->Show(); }

  FIELDS(view)
};
