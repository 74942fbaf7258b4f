// Updates the questions on the device.
//
//   co_await updateDatabase->UpdateQuestionsAndConcepts(true);   // also shows a message at the end
#pragma once

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "ui/dialogs/OkPopup.h"

class UpdateDatabase : public Component {
 public:
  Ref<OkPopup> okPopup;

  // Fetches everything that's newer than the content on the device. If that fails, nothing changes, and the next check
  // tries again.
  Task<void> UpdateQuestionsAndConcepts(bool showPopupOnComplete);

  FIELDS(okPopup)

 private:
  void ShowSuccess();
};
