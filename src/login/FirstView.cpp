// Decides which view the login scene opens with.
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "login/LoginNavigation.h"
#include "network/AnalyticsManager.h"
#include "state/SceneParameters.h"

// Returns true if this scene was opened so that a parent can sign up, for example after the sample questions.
static bool IsOpenedForParentSignUp() {
  const std::string& origin = SceneParameters::navigatingFrom;
  return origin == "SampleQuestions" || origin == "SampleQuestionsB" || origin == "LinkParent";
}

Task<void> LoginNavigation::DetermineFirstViewToShow() {
  HideAllViews();

  const std::string view = SceneParameters::viewToShow;
  if (SceneParameters::navigatingFrom == "DeepLink") {
    co_await HandleDeepLink();
  } else if (IsOpenedForParentSignUp()) {
    if (parentSignUpMethodView) parentSignUpMethodView->Show();
    else DetermineLoginViewToShow();
  } else if (view == "studentTiles" && SceneParameters::parent) {
    ShowFamilyTiles(*SceneParameters::parent);
  } else if (view == "studentLogin") {
    ShowStudentLogin();
  } else {
    DetermineLoginViewToShow();
  }
}

void LoginNavigation::DetermineLoginViewToShow() {
  const std::string lastLoginType = StoredSettings::GetText("lastLoginType");
  if (lastLoginType == "parent") return parentLoginView->Show(/*animated=*/false);
  if (lastLoginType == "student") return ShowStudentLogin();
  loginOrGetStartedView->Show(/*animated=*/false);
  AnalyticsManager::LogEvent("get_started_view_show");
}

void LoginNavigation::ShowFamilyTiles(const Parent& parent) {
  const std::vector<Student> students = StudentDAO::Instance->GetAllStudentsInFamily(parent.family_id);
  if (students.empty()) {
    StoredSettings::SetText("loginState", "none");  // the next launch shouldn't look for tiles again
    return loginOrGetStartedView->Show();
  }
  studentTiles->PopulateStudentTiles(parent, students);
  studentTilesView->Show();
}

void LoginNavigation::ShowStudentLogin() {
  studentLoginView->Show(/*animated=*/false);
  loginStudent->ShowStudentLogin(/*fromClassCode=*/false);
}

void LoginNavigation::HideAllViews() {
  ILoginNavigation::HideAllViews();
  const std::vector<Ref<View>> views = {loginOrGetStartedView,  classCodeView,       getStartedView,
                                        parentSignUpMethodView, registerStudentView, schoolEmailLoginView};
  for (const Ref<View>& view : views) {
    if (view) view->Hide();
  }
}

void LoginNavigation::HideParentSignUpMethodView() {
  if (parentSignUpMethodView) parentSignUpMethodView->Hide();
}

// --- Links. Each handler resets the link before its first co_await, so that no link is followed twice.

Task<void> LoginNavigation::HandleDeepLink() {
  const std::string route = ProcessDeepLinkManager::route.value_or("");
  const bool isTestLink = BuildSettings::Instance->isDevelopmentEnabled && ProcessDeepLinkManager::IsTestSchoolSignOn();
  if (ProcessDeepLinkManager::IsSchoolSignOn() || isTestLink) {
    co_await SignOnWithSchool();
  } else if (route == Constants::deepLinkParentSsoLogin) {
    parentLoginView->Show(/*animated=*/false);
    co_await LoginParentFromDeepLink();
  } else if (route == Constants::deepLinkStudentSsoLogin) {
    ShowStudentLogin();
    co_await LogStudentInFromDeepLink();
  } else if (route == Constants::deepLinkSwitchApp) {
    co_await LogInFromOtherApp();
  } else if (route == Constants::deepLinkClassCode) {
    co_await OpenClassCode();
  } else {
    ProcessDeepLinkManager::Reset();
    DetermineLoginViewToShow();
  }
}

Task<void> LoginNavigation::SignOnWithSchool() {
  ProcessDeepLinkManager::Reset();
  ShowStudentLogin();
  // Wait for the end of the scene's own overlay, because no other can be shown until then.
  co_await Until(LoadingIndicator::IsHidden);
  ScopedLoadingOverlay cover;  // stays up for the length of its message, while the web page opens
  constexpr char schoolProvider[] = "velmix";
  loginStudent->ContinueWithSsoPressedWithoutConfirmUser(schoolProvider);
}

Task<void> LoginNavigation::LogInFromOtherApp() {
  const bool isParent = ProcessDeepLinkManager::GetParameter("user_type") == "parent";
  if (!isParent) co_return co_await LogStudentInFromDeepLink();

  co_await LoginParentFromDeepLink();
  // If the link has only led to a message, show a view behind it.
  const bool isParentViewShown = studentTilesView->IsShown() || parentLoginView->IsShown();
  if (!isParentViewShown) DetermineLoginViewToShow();
}

Task<void> LoginNavigation::OpenClassCode() {
  constexpr float maxWait = 3;  // seconds
  ProcessDeepLinkManager::Reset();
  auto isFormReady = [this] { return classCode && classCode->Initialised; };
  co_await Util::AwaitWithTimeOut(this, isFormReady, maxWait);
  if (!isFormReady() || !classCodeView) co_return DetermineLoginViewToShow();

  classCodeView->Show();
  classCode->ShowAccountSelection();
}
