// Decides which screen the app shows when it starts, when it's opened again, and after a link. Also saves the child's
// work and signs users out.
//
//   AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();                // save, and go on
//   co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();  // save first
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "data/records/Parent.h"
#include "engine/objects/Component.h"
#include "engine/scenes/Platform.h"
#include "engine/tasks/Task.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/dialogs/YesOrNoPopup.h"

class AppDelegate : public Component, public HandlesPause {
 public:
  static Ref<AppDelegate> Instance;

  Ref<OkPopup> okPopup;
  Ref<YesOrNoPopup> yesOrNoPopup;
  // A sign-on that this app has started on a web page: its type ("login", "signup" or empty), and, for schools, the
  // `state` value that the link back to the app must contain.
  std::string ssoRequestType, ssoAuthState;
  // Set when the app has finished starting. Until then, coming back to the app doesn't change the screen.
  bool isReady = false;

  // --- The first screen (FirstScreen.cpp). These functions keep the current screen if the user belongs there.
  void DetermineLoginState(bool useDeepLinkManager = false) { DetermineLoginStateAsync(useDeepLinkManager); }
  Task<void> DetermineLoginStateAsync(bool useDeepLinkManager = false);
  Task<void> ResumeGuest();  // continues with this device's guest, unless somebody is signed in

  // --- The signed-in user (AppDelegate.cpp)
  // Signs out the child, and the parent too unless `nullParent` is false. Their data stays on the device.
  void NullCurrentUser(bool nullParent = true);
  Task<void> NullCurrentUserAsync(bool nullParent = true);  // also updates the language
  // Saves the child's document on the device and, unless they're a guest, on the backend. Never throws.
  void UpdateStudentInDatabaseAndOnServer() { UpdateStudentInDatabaseAndOnServerAsync(); }
  Task<void> UpdateStudentInDatabaseAndOnServerAsync();
  void CheckInternetConnection();

  // --- Parents who come back from signing up on the web pages (ParentSignUp.cpp)
  Task<void> HandleParentSignUpDeepLink();
  Task<void> AssignParentToStudent(Parent parent);
  void LoadLearningZone(const Parent& parent);  // also remembers that this parent is signed in
  void ShowStandardErrorMessage();

  void Awake() override;
  void OnPauseChanged(bool paused) override;

  FIELDS(okPopup, yesOrNoPopup)

 private:
  std::optional<std::string> childlessParentId;  // the id of a new parent whose child could not be registered yet

  bool HandleDeepLink();           // forgets the link and returns false if it leads nowhere
  bool OpenDeepLink();             // returns false if the link leads nowhere
  void RememberChildlessParent();  // for HandleParentSignUpDeepLink
  void ReturnToLoginIfNeeded();
  Task<void> ReturnToStudentTilesIfNeeded(bool isSessionExpired);
  Task<void> SignOutStudentIfNeeded(bool isSessionExpired);
  Task<void> SignOutAutomatically(std::string loggedUserType);  // the type is only for the analytics

  void LogInThroughLink(const std::map<std::string, std::string>& parameters);
  Task<void> FinishParentSignUp(std::string userId, std::string apiToken);
  Task<void> RegisterChild(Parent parent);
  void ShowError(const std::string& title, const std::string& message);
  void OfferToLogIn(std::function<void()> logIn);
};
