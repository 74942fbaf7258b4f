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
  if (!isForLock || dayOfRequest == Days::Today()) return;
  isForLock = false;
  for (const Ref<ChoiceModal>& dialog : object->GetAllInSubtree<ChoiceModal>()) dialog->CloseButtonPressed();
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
  pinTitleText = pinMessageText = std::nullopt;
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
  ShowWithAction({this, [externalLink] { Util::OpenURL(externalLink); }}, onHide, title, message, forceParentalGate);
}

void PinModalManager::ShowParentalGate() {
  object->SetActive(true);
  parentalGate->ShowWithAction(onSuccess, Terms::messageConfirmYouAreAnAdult(), false, {this, [this] { EndRequest(); }},
                               Terms::titleConfirmThatYoureAnAdult());
}

// Finds out if there's a PIN by sending a wrong one, because the reply says if none is set. If a child taps again and
// again on a slow network, the newest tap uses the request that is still pending.
Task<void> PinModalManager::CheckForPinAndOpenModal() {
  int request = requests;
  if (!check.IsRunning()) {
    Student student = UserManager::student.value_or(Student());
    check = NetworkManager::Instance->UnlockAdultByPin(student.id, student.api_token, "0");
  }
  auto reply = co_await check;
  if (request != requests) co_return;
  if (!reply.error && reply.message == "Pin not set") ShowNoticeModal();
  else if (!reply.error && reply.data && !reply.data->authenticated) ShowPinModal();
  else if (reply.error && isForLock) ShowNoResponseError();
  else {
    EndRequest();
    if (reply.error && !NetworkManager::Instance->internetIsAvailable) AppHooks::ExplainOffline();
  }
}

void PinModalManager::EndRequest() {
  Hide();
  for (const Callback<>& action : std::exchange(hideActions, {})) action.Call();
}

Task<void> PinModalManager::Hide() {
  int request = requests;
  co_await Seconds(AnimatedPopup::fadeTime);
  if (request == requests) object->SetActive(false);
}

// --- The dialogs

void PinModalManager::SetLockReason(const std::string& reason) {
  isForLock = !reason.empty();
  for (const Ref<SceneObject>& plate : lockReasonPanels) {
    plate->SetActive(!reason.empty());
    plate->SetSiblingIndex(0);  // to the top, because layout files can only add to the end of a dialog
    plate->GetInSubtree<Text>(true)->SetText(reason);
  }
}

void PinModalManager::ShowPinModal() {
  object->SetActive(true);
  pinModal->ShowWithAction(onSuccess, {this, [this] { EndRequest(); }}, pinTitleText, pinMessageText);
}

// If the child is in a class and has no parent account, only the teacher can create the PIN.
void PinModalManager::ShowNoticeModal() {
  object->SetActive(true);
  bool isParents = !UserManager::NoParent() || UserManager::NoSchool();
  Callback<> end{this, [this] { EndRequest(); }};
  Callback<> openDashboard{this, [] { Util::OpenURL(Util::GetParentDashboardUrl() + "/login"); }};
  Callback<> create{this, [this, end, openDashboard] { parentalGate->ShowWithAction(openDashboard, {}, false, end); }};
  noticeModal->ShowPopup({.title = Terms::setupPinHeader(),
                          .message = isParents ? Terms::setupPinMessageParent() : Terms::setupPinMessageTeacher(),
                          .primaryLabel = isParents ? Terms::labelCreateSecurityPin() : Terms::buttonOkay(),
                          .primaryButtonOnClick = isParents ? create : end,
                          .closeButtonOnClick = end});
}

// Tells the child why nothing opens, so that they don't think the app is broken.
void PinModalManager::ShowNoResponseError() {
  object->SetActive(true);
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  Callback<> end{this, [this] { EndRequest(); }};
  noticeModal->ShowPopup({.title = isOnline ? Terms::labelError() : Terms::titleDeviceOffline(),
                          .message = isOnline ? Terms::messageSomethingWentWrongPleaseTryAgain()
                                              : Terms::messageFeatureUnavailableOffline(),
                          .primaryLabel = Terms::buttonOkay(),
                          .primaryButtonOnClick = end,
                          .closeButtonOnClick = end});
}
