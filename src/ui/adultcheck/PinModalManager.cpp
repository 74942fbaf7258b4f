#include "ui/adultcheck/PinModalManager.h"

#include "core/Deployment.h"
#include "core/Util.h"
#include "engine/tasks/Waits.h"
#include "localisation/Terms.h"
#include "network/NetworkConnections.h"
#include "network/NetworkManager.h"
#include "state/UserManager.h"
#include "state/document/DayAndSeason.h"
#include "state/progress/Days.h"

COMPONENT(PinModalManager)

void PinModalManager::Awake() {
  noticeModal->background->object->Get<Button>()->onClick.Add(this, [this] { EndRequest(); });
}

// Closes the dialog at midnight. Locks depend on the stars of today or the last seven days, so the reason, such as "You
// did so much today!", would be wrong the next day.
void PinModalManager::Update() {
  const bool isOutdated = isForLock && dayOfRequest != Days::Today();
  if (!isOutdated) return;
  isForLock = false;
  const std::vector<Ref<ChoiceModal>> openDialogs = object->GetAllInSubtree<ChoiceModal>();
  for (const Ref<ChoiceModal>& dialog : openDialogs) dialog->CloseButtonPressed();  // this also ends the request
}

// --- Requests

void PinModalManager::ShowWithAction(Callback<> newOnSuccess, Callback<> onHide, std::optional<std::string> title,
                                     std::optional<std::string> message, bool forceParentalGate) {
  pinTitleText = title;
  pinMessageText = message;
  SetLockReason("");
  BeginRequest(newOnSuccess, onHide, forceParentalGate);
}

void PinModalManager::ShowWithLockReason(const std::string& reason, Callback<> newOnSuccess, bool forceParentalGate) {
  pinTitleText.reset();
  pinMessageText.reset();
  SetLockReason(reason);
  BeginRequest(newOnSuccess, {}, forceParentalGate);
}

void PinModalManager::BeginRequest(Callback<> newOnSuccess, Callback<> onHide, bool forceParentalGate) {
  ++requests;
  dayOfRequest = Days::Today();
  onSuccess = newOnSuccess;
  hideActions.push_back(onHide);
  const bool mayHavePin = Deployment::Get().hasAccounts;
  if (forceParentalGate || !mayHavePin) ShowParentalGate();
  else CheckForPinAndOpenModal();
}

void PinModalManager::ShowWithLink(std::string externalLink, Callback<> onHide, std::optional<std::string> title,
                                   std::optional<std::string> message, bool forceParentalGate) {
  const Callback<> openLink{this, [externalLink] { Util::OpenURL(externalLink); }};
  ShowWithAction(openLink, onHide, title, message, forceParentalGate);
}

void PinModalManager::ShowParentalGate() {
  object->SetActive(true);
  const Callback<> end{this, [this] { EndRequest(); }};
  parentalGate->ShowWithAction(onSuccess, Terms::messageConfirmYouAreAnAdult(),
                               /*promptCreateParentAccountOnQuit=*/false, end, Terms::titleConfirmThatYoureAnAdult());
}

// Finds out if there's a PIN by sending a wrong one, because the reply says if none is set. If a child taps again and
// again on a slow network, the newest tap uses the request that is still pending.
Task<void> PinModalManager::CheckForPinAndOpenModal() {
  const int request = requests;
  if (!check.IsRunning()) {
    const Student student = UserManager::student.value_or(Student());
    const std::string wrongPin = "0";
    check = NetworkManager::Instance->UnlockAdultByPin(student.id, student.api_token, wrongPin);
  }
  const auto reply = co_await check;
  if (request != requests) co_return;  // a newer request shows the dialog

  const bool hasNoPin = reply.message == "Pin not set";
  const bool hasPin = reply.data && !reply.data->authenticated;
  if (reply.error) ExplainFailedCheck();
  else if (hasNoPin) ShowNoticeModal();
  else if (hasPin) ShowPinModal();
  else EndRequest();  // an unexpected reply, for which there's no message
}

void PinModalManager::ExplainFailedCheck() {
  if (isForLock) return ShowNoResponseError();
  EndRequest();
  if (!NetworkManager::Instance->internetIsAvailable) AppHooks::ExplainOffline();
}

void PinModalManager::EndRequest() {
  Hide();
  const std::vector<Callback<>> actions = std::exchange(hideActions, {});  // an action may begin the next request
  for (const Callback<>& action : actions) action.Call();
}

Task<void> PinModalManager::Hide() {
  const int request = requests;
  co_await Seconds(AnimatedPopup::fadeTime);
  if (request == requests) object->SetActive(false);
}

// --- The dialogs

void PinModalManager::SetLockReason(const std::string& reason) {
  isForLock = !reason.empty();
  for (const Ref<SceneObject>& panel : lockReasonPanels) {
    panel->SetActive(isForLock);
    panel->SetSiblingIndex(0);  // to the top, because layout files can only add to the end of a dialog
    panel->GetInSubtree<Text>(true)->SetText(reason);
  }
}

void PinModalManager::ShowPinModal() {
  object->SetActive(true);
  pinModal->ShowWithAction(onSuccess, {this, [this] { EndRequest(); }}, pinTitleText, pinMessageText);
}

// If the child is in a class and has no parent account, only the teacher can create the PIN.
void PinModalManager::ShowNoticeModal() {
  object->SetActive(true);
  const bool isForTeacher = UserManager::NoParent() && !UserManager::NoSchool();
  if (isForTeacher) ShowTeacherNotice();
  else ShowParentNotice();
}

void PinModalManager::ShowTeacherNotice() {
  const Callback<> end{this, [this] { EndRequest(); }};
  noticeModal->ShowPopup({.title = Terms::setupPinHeader(),
                          .message = Terms::setupPinMessageTeacher(),
                          .primaryLabel = Terms::buttonOkay(),
                          .primaryButtonOnClick = end,
                          .closeButtonOnClick = end});
}

// The button opens the parental gate, which then opens the dashboard.
void PinModalManager::ShowParentNotice() {
  const Callback<> end{this, [this] { EndRequest(); }};
  const Callback<> openDashboard{this, [] { Util::OpenURL(Util::GetParentDashboardUrl() + "/login"); }};
  auto createPin = [this, end, openDashboard] {
    parentalGate->ShowWithAction(openDashboard, {}, /*promptCreateParentAccountOnQuit=*/false, end);
  };
  noticeModal->ShowPopup({.title = Terms::setupPinHeader(),
                          .message = Terms::setupPinMessageParent(),
                          .primaryLabel = Terms::labelCreateSecurityPin(),
                          .primaryButtonOnClick = {this, createPin},
                          .closeButtonOnClick = end});
}

// Tells the child why nothing opens, so that they don't think the app is broken.
void PinModalManager::ShowNoResponseError() {
  object->SetActive(true);
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  const Callback<> end{this, [this] { EndRequest(); }};
  noticeModal->ShowPopup({.title = isOnline ? Terms::labelError() : Terms::titleDeviceOffline(),
                          .message = isOnline ? Terms::messageSomethingWentWrongPleaseTryAgain()
                                              : Terms::messageFeatureUnavailableOffline(),
                          .primaryLabel = Terms::buttonOkay(),
                          .primaryButtonOnClick = end,
                          .closeButtonOnClick = end});
}
