// The adult check in front of everything that is meant for grown-ups:
//
//   pinModalManager->ShowWithAction({this, [this] { OpenReport(); }}, {this, [this] { SwitchTypingOn(); }});
//
// It asks for the PIN of the account. Without one it tells how to get one, behind the parental gate. Offline nothing
// opens, but a child hears why. The hide action runs at the end of every request, after a
// success before the success action.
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
  std::vector<Ref<SceneObject>> lockReasons;  // one in each dialog
  Callback<> onSuccess;
  std::optional<std::string> pinTitleText, pinMessageText;

  // With `forceParentalGate` nobody is asked for a PIN, and it works offline.
  void ShowWithAction(Callback<> onSuccess = {}, Callback<> onHide = {}, std::optional<std::string> pinTitleText = {},
                      std::optional<std::string> pinMessageText = {}, bool forceParentalGate = false);
  // After a child's tap on something locked: whichever dialog comes up, it begins with why. It goes with the day.
  void ShowForLock(const std::string& reason, Callback<> onSuccess, bool forceParentalGate = false);
  // Opens a page in the browser.
  void ShowWithLink(std::string externalLink, Callback<> onHide = {}, std::optional<std::string> pinTitleText = {},
                    std::optional<std::string> pinMessageText = {}, bool forceParentalGate = false);
  Task<void> Hide();  // after the closing animation, unless a newer request has begun
  void ShowPinModal();
  void ShowNoticeModal();

  void Awake() override;
  void Update() override;

  FIELDS(noticeModal, parentalGate, pinModal, lockReasons)

 private:
  int requests = 0;
  bool isForLock = false;
  int64_t dayOfRequest = 0;
  Task<UnlockAdultPinResponse> check;   // for whether there is a PIN
  std::vector<Callback<>> hideActions;  // of this request, and of those that it replaced

  void BeginRequest(Callback<> onSuccess, Callback<> onHide, bool forceParentalGate);
  void ShowReason(const std::string& reason);
  void ShowNoAnswer();
  void ForceParentalGate();
  Task<void> CheckForPinAndOpenModal();
  void EndRequest();
};
