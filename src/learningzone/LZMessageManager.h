// The daily message in the speech bubble beside today's exercises.
// Not built yet: it greets
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class LZMessageManager : public Component {
 public:
  Task<void> RefreshMessage() { return {}; }
};
