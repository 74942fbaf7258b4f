// The adult check in front of most things that only adults may open:
//
//   pinModalManager->ShowWithAction({this, [this] { OpenReport(); }}, {this, [this] { SwitchTypingOn(); }});
//
// It asks for the account's PIN, or shows the parental gate if nobody can have an account. If there's no PIN yet, it
// explains how to create one, and the parental gate guards the link for that. Offline, the PIN can't be checked, so
// nothing opens, but a message tells the child why. `onHide` runs at the end of every request; after a success, it runs
// before `onSuccess`.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ui/adultcheck/PinModal.h"

class PinModalManager : public Component {
 public:
  Ref<ChoiceModal> noticeModal;
  Ref<ParentalGate> parentalGate;
  Ref<PinModal> pinModal;
  std::vector<Ref<SceneObject>> lockReasonPanels;  // one in each dialog
  Callback<> onSuccess;
  std::optional<std::string> pinTitleText, pinMessageText;

  // `forceParentalGate` shows the parental gate instead of asking for a PIN. This also works offline.
  void ShowWithAction(Callback<> onSuccess = {}, Callback<> onHide = {}, std::optional<std::string> pinTitleText = {},
                      std::optional<std::string> pinMessageText = {}, bool forceParentalGate = false);
  // Call this when a child taps something locked. The dialog starts with the reason, and closes at midnight.
  void ShowWithLockReason(const std::string& reason, Callback<> onSuccess, bool forceParentalGate = false);
  // Opens a page in the browser after a successful check.
  void ShowWithLink(std::string externalLink, Callback<> onHide = {}, std::optional<std::string> pinTitleText = {},
                    std::optional<std::string> pinMessageText = {}, bool forceParentalGate = false);
  Task<void> Hide();  // waits for the closing animation; does nothing if there's a newer request by then
  void ShowPinModal();
  void ShowNoticeModal();

  void Awake() override;
  void Update() override;

  FIELDS(noticeModal, parentalGate, pinModal, lockReasonPanels)

 private:
  int requests = 0;
  bool isForLock = false;
  int64_t dayOfRequest = 0;
  Task<UnlockAdultPinResponse> check;   // finds out if there's a PIN
  std::vector<Callback<>> hideActions;  // the `onHide` actions of this request and of those that it replaced

  void BeginRequest(Callback<> onSuccess, Callback<> onHide, bool forceParentalGate);
  void SetLockReason(const std::string& reason);
  void ShowTeacherNotice();
  void ShowParentNotice();
  void ShowNoResponseError();
  void ShowParentalGate();
  Task<void> CheckForPinAndOpenModal();
  void ExplainFailedCheck();
  void EndRequest();
};
