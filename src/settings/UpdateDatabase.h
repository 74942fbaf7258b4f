// Brings the device's questions up to date.
// Not built yet
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class UpdateDatabase : public Component {
 public:
  Task<void> UpdateQuestionsAndConcepts(bool showPopupOnComplete) { return {}; }
};
