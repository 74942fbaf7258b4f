// Tells that a streak saver was earned or is being used.
// Not built yet: it counts as closed at once
#pragma once

#include "engine/objects/Component.h"
#include "ui/Callback.h"

class StreakSaverModal : public Component {
 public:
  void Show(Callback<> onClose) { onClose.Call(); }
};
