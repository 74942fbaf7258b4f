#include "ui/adultcheck/PinModal.h"

#include "core/Constants.h"
#include "core/Util.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/DayAndSeason.h"

COMPONENT(PinModal)

void PinModal::Awake() {
  codeLength = int(inputBoxes.size());
  boxes->LimitToDigits(codeLength);
  customInput->inputField->onChange.Add(this, [this](const std::string&) { RefreshBoxes(); });
  // Begin the check before anybody presses Confirm, which only has to wait for the reply then.
  customInput->inputField->onEnd.Add(this, [this](const std::string&) { IsValidated(); });
}

// --- Showing

void PinModal::ShowWithAction(Callback<> newOnSuccess, Callback<> newOnHide, std::optional<std::string> title,
                              std::optional<std::string> message) {
  onSuccess = newOnSuccess;
  onHide = newOnHide;
  Show(title, message);
}

void PinModal::Show(std::optional<std::string> title, std::optional<std::string> message) {
  confirming.Stop();  // a pending reply would belong to an earlier request
  if (ParentalGate::IsBypassed()) return Success();
  ShowPopup({.title = title.value_or(Terms::titleConfirmYouAreAnAdultWithPin()),
             .message = message,
             .primaryLabel = Terms::buttonConfirmPin(),
             .secondaryLabel = Terms::buttonResetPinOnDashboard(),
             .secondaryMessage = Terms::messagePinModalInfo(),
             .titleIcon = TitleIcon::Warning,
             .primaryRightIcon = CTAButton::ButtonIcon::Unlock,
             .secondaryRightIcon = CTAButton::ButtonIcon::ArrowRight});
  SetUpPopup();
}

void PinModal::SetUpPopup() {
  unlockByPinResponse.reset();
  customInput->inputField->SetText("");
  // Both stay hidden until a check has failed.
  secondaryButton->object->SetActive(false);
  titleIcon->object->SetActive(false);
  RefreshBoxes();
}

void PinModal::RefreshBoxes() {
  const int typedDigits = int(customInput->inputField->GetText().size());
  for (int i = 0; i < codeLength; ++i) {
    const bool isFilled = i < typedDigits;
    const bool isNewest = i == typedDigits - 1;
    const auto circle = inputBoxes[i]->object->Find("Circle")->Get<Graphic>();
    inputBoxes[i]->SetColor(isNewest ? selectedColour : unselectedBoxColour);
    circle->SetColor(isNewest ? selectedColour : unselectedCircleColour);
    circle->object->SetActive(isFilled);
  }
  primaryButton->SetInteractable(IsComplete());
}

// --- Closing

void PinModal::ClosePopup(bool animate) {
  confirming.Stop();  // a reply only counts while the dialog is open
  ChoiceModal::ClosePopup(animate);
  std::exchange(onHide, {}).Call();
}

void PinModal::CloseButtonPressed() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Pin Modal - Close");
  ChoiceModal::CloseButtonPressed();
}

void PinModal::BackgroundPressed() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Pin Modal - Background");
  ChoiceModal::BackgroundPressed();
}

void PinModal::Success() {
  Callback<> success = onSuccess;  // copied, because the hide action may start another request
  ClosePopup();
  success.Call();
}

// Opens the parents' dashboard, but only after the parental gate, because a child may have pressed the button.
void PinModal::ResetPinOnPress() {
  const Callback<> hide = std::exchange(onHide, {});  // the gate calls this when it closes
  object->SetActive(false);
  const Callback<> openDashboard{this, [] { Util::OpenURL(Util::GetParentDashboardUrl() + "/login"); }};
  parentalGate->ShowWithAction(openDashboard, {}, /*promptCreateParentAccountOnQuit=*/false, hide);
}

// --- The check

bool PinModal::IsComplete() const { return int(customInput->inputField->GetText().size()) == codeLength; }

// Sends the PIN, unless that has already been done. Sends the same PIN again if the last check failed, perhaps because
// the network was down.
void PinModal::StartCheckIfNeeded(const std::string& pin) {
  const bool hasReply = unlockByPinResponse && !unlockByPinResponse->error;
  const bool canReuseCheck = pin == checkedPin && (check.IsRunning() || hasReply);
  if (canReuseCheck) return;
  const Student student = UserManager::student.value_or(Student());
  checkedPin = pin;
  check = NetworkManager::Instance->UnlockAdultByPin(student.id, student.api_token, pin);
}

Task<bool> PinModal::IsValidated() {
  if (!IsComplete()) co_return false;
  StartCheckIfNeeded(customInput->inputField->GetText());
  const auto reply = co_await check;
  unlockByPinResponse = reply;
  co_return !reply.error && reply.data && reply.data->authenticated;
}

void PinModal::ValidatePin() {
  const bool isOpen = object->IsActive() && !IsClosing();
  if (isOpen && !confirming.IsRunning()) confirming = Confirm();
}

Routine PinModal::Confirm() {
  primaryButton->SetInteractable(false);
  primaryButton->label->SetText(Terms::labelLoading());
  const bool isCorrect = co_await IsValidated();

  primaryButton->label->SetText(Terms::buttonConfirmPin());
  RefreshBoxes();
  AnalyticsManager::LogEvent("attempt_pin", "pin_modal", isCorrect ? "Correct" : "Incorrect");
  const bool hasFailed = unlockByPinResponse && unlockByPinResponse->error;
  if (hasFailed) ShowNoResponseError();
  else ShowResult(isCorrect);
  const auto reply = std::exchange(unlockByPinResponse, {});
  if (!isCorrect) co_return boxes->BeginReplacingWrongCode();

  const auto adult = reply->data->type;
  if (adult == Constants::Teacher) NetworkManager::Instance->verifiedBy = "teacher";
  if (adult == Constants::Parent) NetworkManager::Instance->verifiedBy = "parent";
  Success();
}

// Doesn't offer to reset the PIN, because it may have been right.
void PinModal::ShowNoResponseError() {
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  titleIcon->object->SetActive(true);
  title->SetText(isOnline ? Terms::labelError() : Terms::titleDeviceOffline());
  secondaryMessageText->SetText(isOnline ? Terms::messageSomethingWentWrongPleaseTryAgain()
                                         : Terms::messageFeatureUnavailableOffline());
  secondaryButton->object->SetActive(false);
}

void PinModal::ShowResult(bool isCorrect) {
  titleIcon->object->SetActive(!isCorrect);
  title->SetText(isCorrect ? Terms::titleConfirmYouAreAnAdultWithPin() : Terms::titleIncorrectPinEntered());
  secondaryMessageText->SetText(isCorrect ? Terms::messagePinModalInfo() : Terms::messageTryAgainOrResetYourPin());
  secondaryButton->object->SetActive(!isCorrect);
}
