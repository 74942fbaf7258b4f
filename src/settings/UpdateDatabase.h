// Brings the device's questions up to date.
//
//   co_await updateDatabase->UpdateQuestionsAndConcepts(true);   // and says so
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "ui/dialogs/OkPopup.h"

class UpdateDatabase : public Component {
 public:
  Ref<OkPopup> okPopup;

  // Fetches what has changed since the newest content on the device. When that fails, all stays as it was, and the next
  // check tries again.
  Task<void> UpdateQuestionsAndConcepts(bool showPopupOnComplete);

  FIELDS(okPopup)
};
