// The scene for anyone who isn't signed in. Decides which view to open with, and completes sign-ins through links.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "login/ILoginNavigation.h"
#include "login/getstarted/GetStarted.h"
#include "login/school/ClassCode.h"

// The sign-in details of a child, taken from a link.
struct StudentLink {
  std::string route, username, apiToken, loginToken;
};

// What a parent did on a web page or in another of our apps, taken from the link that has led here.
struct ParentLink {
  // What we sent them to the web page for: "login" or "signup". Empty if we didn't, or if the app has been restarted
  // since.
  std::string request;
  std::string outcome;  // what they did there: "login" or "signup"; empty if they come from another app
  std::string userId, apiToken;
};

class LoginNavigation : public ILoginNavigation {
 public:
  Ref<View> loginOrGetStartedView;  // the first screen
  OptionalRef<View> classCodeView, getStartedView, parentSignUpMethodView, registerStudentView, schoolEmailLoginView;
  OptionalRef<ClassCode> classCode;
  std::vector<Ref<Text>> appVersionTexts;

  // --- The first view (FirstView.cpp)
  Task<void> DetermineFirstViewToShow() override;
  void DetermineLoginViewToShow();  // opens the form that was used last time, or else the first screen
  void ShowStudentLogin();
  void HideAllViews() override;
  void HideParentSignUpMethodView() override;

  // --- Signing in through a link (LinkLogin.cpp)
  Task<void> LogStudentInFromDeepLink();
  Task<void> LoginParentFromDeepLink();

  // --- The first screen's buttons (LoginNavigation.cpp)
  void LoginButtonOnClick();
  void ClassCodeButtonOnClick();
  void GetStartedButtonOnClick();
  void NavigateToNetworkDiagnostics();
  void ClearUserData();  // forgets who was signed in, and opens the sign-up

  Task<void> CheckForForcedUpdate() override;
  void ShowStandardErrorMessage();

  void Start() override;

  FIELDS(loginOrGetStartedView, classCodeView, getStartedView, parentSignUpMethodView, registerStudentView,
         schoolEmailLoginView, classCode, appVersionTexts)
  ACTIONS(LoginButtonOnClick, ClassCodeButtonOnClick, GetStartedButtonOnClick, NavigateToNetworkDiagnostics,
          ShowStudentLogin)

 private:
  bool AskForRegionIfMissing(std::function<void()> onRegionChosen);  // returns false if the region is known
  bool TryResumeGuest();                                             // returns false if there's no stored guest
  Task<void> HandleDeepLink();
  Task<void> SignOnWithSchool();
  Task<void> LogInFromOtherApp();
  Task<void> OpenClassCode();
  void ForgetUser();
  void ShowFamilyTiles(const Parent& parent);
  void ShowLoginError(const std::string& title, const std::string& message,
                      ChoiceModal::TitleIcon icon = ChoiceModal::TitleIcon::Warning);
  void ShowStudentLoginWithError(const std::string& title, const std::string& message,
                                 ChoiceModal::TitleIcon icon = ChoiceModal::TitleIcon::Warning);
  Task<void> LogStudentIn(StudentLink link);
  Task<void> SignInOnFamilyDevice(std::optional<Parent> parent, Student child);
  void LogStudentInOffline(const StudentLink& link);
  void ShowParentLoginInsteadOfSignUp();
  void OfferToLogIn(std::function<void()> logIn);
  void OfferToGetStarted();
  void ExplainOtherSignUpMethod(const std::string& request);
  Task<void> LogInParentFromOtherApp(std::string userId, std::string apiToken);
  Task<void> FinishParentSignOn(ParentLink link);
  Task<void> FinishSignUp(std::string userId, std::string apiToken);
};
