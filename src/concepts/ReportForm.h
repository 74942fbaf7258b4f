// The form in which a grown-up tells us what is wrong with a question or a lesson. It also sends a screenshot.
#pragma once

#include "engine/tasks/Task.h"
#include "network/NetworkManager.h"
#include "ui/dialogs/InputModal.h"

class ReportForm : public InputModal {
 public:
  OptionalRef<ChoiceModal> choiceModal;  // shows the outcome; must come after the form in the layout, to be on top

  Task<void> ReportPressed();
  static int GetGrownupType();
  // Returns a list of the questions or lessons that have been reported today. `stateProperty` and `idsName` say where
  // the child's document stores it.
  static Json IdsReportedToday(const std::string& stateProperty, const std::string& idsName);

  FIELDS(choiceModal)

 protected:
  struct Subject {
    int64_t id = -1;
    decltype(&NetworkManager::ReportQuestion) send = nullptr;
    std::string stateProperty, idsName;  // where today's reports are stored
    std::string title, offlineMessage, errorMessage, thanksTitle, remainsMessage;
  };

  void ShowForm(Subject newSubject);
  virtual void ConfirmationPressed() = 0;  // called when the outcome is closed; moves the child on

 private:
  Subject subject;
  bool isSending = false;

  Task<std::string> TakeScreenshotWithoutForm();
  Task<bool> Send(std::string message, std::string screenshot);
  void Remember() const;
  void ShowOutcome(bool wasAccepted);
};
