// Knows who is signed in and where the app belongs: at the start, each time it is opened again, and after a link. Also
// saves the child, and signs out.
//
//   AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();                // save, and go on
//   co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();  // save first
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "data/records/Parent.h"
#include "engine/objects/Component.h"
#include "engine/scenes/Platform.h"
#include "engine/tasks/Task.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/dialogs/YesOrNoPopup.h"

class AppDelegate : public Component, public HearsPause {
 public:
  static Ref<AppDelegate> Instance;

  Ref<OkPopup> okPopup;
  Ref<YesOrNoPopup> yesOrNoPopup;
  // A sign-on on the web pages that this app has started: "login", "signup" or empty, and the value that the answering
  // link has to bring back.
  std::string ssoRequestType, ssoAuthState;
  // Set at the end of the start-up. Until then, coming back to the app changes nothing.
  bool isReady = false;

  // --- The first screen (FirstScreen.cpp). Leaves the present one alone when the user belongs there.
  void DetermineLoginState(bool useDeepLinkManager = false) { DetermineLoginStateAsync(useDeepLinkManager); }
  Task<void> DetermineLoginStateAsync(bool useDeepLinkManager = false);
  Task<void> DecideForGuest();  // goes on with the guest of this device, unless somebody is signed in

  // --- The signed-in user (AppDelegate.cpp)
  // Forgets the child and its document, and the parent too unless told otherwise. The device keeps both.
  void NullCurrentUser(bool nullParent = true);
  Task<void> NullCurrentUserAsync(bool nullParent = true);  // the language follows
  // Saves the child on the device and on the backend; a guest on the device only. Never throws.
  void UpdateStudentInDatabaseAndOnServer() { UpdateStudentInDatabaseAndOnServerAsync(); }
  Task<void> UpdateStudentInDatabaseAndOnServerAsync();
  void CheckInternetConnection();

  // --- A parent comes back from the sign-up on the web pages (ParentSignUp.cpp)
  Task<void> HandleParentSignUpDeepLink();
  Task<void> AssignParentToStudent(Parent parent);
  void LoadLearningZone(const std::optional<Parent>& parent);
  void ShowStandardErrorMessage();

  void Awake() override;
  void OnPause(bool paused) override;

  FIELDS(okPopup, yesOrNoPopup)

 private:
  std::optional<std::string> parentWithoutChild;  // the id of a new parent whose child could not be registered yet

  bool FollowLink();  // false: it leads nowhere
  void DecideForNobody();
  Task<void> DecideForParent(bool isOverLimit);
  Task<void> DecideForStudent(bool isOverLimit);
  Task<void> SignOut(std::string userType);

  Task<void> SignUpParent(std::string userId, std::string apiToken);
  Task<void> RegisterChild(Parent parent);
  void ShowError(const std::string& title, const std::string& message);
  void AskToLogIn(std::function<void()> logIn);
};
