// Asks for the adult PIN of the child's account. PinModalManager shows it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/tasks/Task.h"
#include "network/operations/BackendRecords.h"
#include "ui/adultcheck/DigitBoxes.h"
#include "ui/adultcheck/ParentalGate.h"

class PinModal : public ChoiceModal {
 public:
  Ref<ParentalGate> parentalGate;
  Color selectedColour, unselectedBoxColour, unselectedCircleColour;
  Ref<CustomTextInputField> customInput;       // invisible, receives the digits
  std::vector<Ref<UIRoundedRect>> inputBoxes;  // one for each digit, with an image "Circle"
  Ref<DigitBoxes> boxes;
  int codeLength = 0;
  Callback<> onHide, onSuccess;
  std::optional<UnlockAdultPinResponse> unlockByPinResponse;  // the last check's reply, until Confirm has handled it

  void ShowWithAction(Callback<> onSuccess, Callback<> onHide, std::optional<std::string> title = {},
                      std::optional<std::string> message = {});
  void Show(std::optional<std::string> title = {}, std::optional<std::string> message = {});
  // Returns true if the PIN is right. The check begins when typing ends. Confirm then waits for that check, instead of
  // sending the PIN again.
  Task<bool> IsValidated();
  void Success();
  // Runs `onHide`, even if the dialog isn't open.
  void ClosePopup(bool animate = true) override;

  // The layout file calls these.
  void ValidatePin();
  void ResetPinOnPress();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  void Awake() override;

  FIELDS(parentalGate, selectedColour, unselectedBoxColour, unselectedCircleColour, customInput, boxes, inputBoxes)
  ACTIONS(ValidatePin, ResetPinOnPress)

 private:
  Task<UnlockAdultPinResponse> check;
  std::string checkedPin;
  Routine confirming;

  void SetUpPopup();
  void RefreshBoxes();
  bool IsComplete() const;
  void StartCheckIfNeeded(const std::string& pin);
  Routine Confirm();
  void ShowResult(bool isCorrect);
  void ShowNoResponseError();
};
