// The week's target: what the star gauge of the path opens.
// Not built yet: an empty view that can be closed
#pragma once

#include "engine/ui/View.h"
#include "engine/widgets/Button.h"

class LZTargetTab : public Component {
 public:
  Ref<View> view;
  Optional<Button> streakSaverButton;
  bool inStreakSaverWalkthrough = false;

  void Show() { view->Show(); }

  FIELDS(view, streakSaverButton)
};
