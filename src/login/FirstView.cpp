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

Task<void> LoginNavigation::DetermineFirstViewToShow() {
  HideAllViews();
  const std::string from = SceneParameters::navigatingFrom, view = SceneParameters::viewToShow;
  if (from == "DeepLink") {
    co_await HandleDeepLink();
  } else if (from == "SampleQuestions" || from == "SampleQuestionsB" || from == "LinkParent") {
    if (parentSignUpMethodView) parentSignUpMethodView->Show();
    else DetermineLoginViewToShow();
  } else if (view.contains("studentTiles") && SceneParameters::parent) {
    ShowFamilyTiles(*SceneParameters::parent);
  } else if (view.contains("studentLogin")) {
    ShowStudentLogin();
  } else {
    DetermineLoginViewToShow();
  }
}

void LoginNavigation::DetermineLoginViewToShow() {
  const std::string lastLoginType = StoredSettings::GetText("lastLoginType");
  if (lastLoginType == "parent") return parentLoginView->Show(false);
  if (lastLoginType == "student") return ShowStudentLogin();
  loginOrGetStartedView->Show(false);
  AnalyticsManager::LogEvent("get_started_view_show");
}

void LoginNavigation::ShowFamilyTiles(const Parent& parent) {
  const std::vector<Student> students = StudentDAO::Instance->GetAllStudentsInFamily(parent.family_id);
  if (students.empty()) {
    StoredSettings::SetText("loginState", "none");
    return loginOrGetStartedView->Show();
  }
  studentTiles->PopulateStudentTiles(parent, students);
  studentTilesView->Show();
}

void LoginNavigation::ShowStudentLogin() {
  studentLoginView->Show(false);
  loginStudent->ShowStudentLogin(false);
}

void LoginNavigation::HideAllViews() {
  ILoginNavigation::HideAllViews();
  for (const Ref<View>& view :
       std::initializer_list<Ref<View>>{loginOrGetStartedView, classCodeView, getStartedView, parentSignUpMethodView,
                                        registerStudentView, schoolEmailLoginView}) {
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
    parentLoginView->Show(false);
    co_await LoginParentFromDeepLink();
  } else if (route == Constants::deepLinkStudentSsoLogin) {
    ShowStudentLogin();
    co_await LogStudentInFromDeepLink();
  } else if (route == Constants::deepLinkSwitchApp) {
    const bool isParent = ProcessDeepLinkManager::GetParameter("user_type") == "parent";
    co_await (isParent ? LoginParentFromDeepLink() : LogStudentInFromDeepLink());
    if (isParent && !studentTilesView->IsShown() && !parentLoginView->IsShown()) DetermineLoginViewToShow();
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
  co_await Until([] { return !LoadingIndicator::Instance || !LoadingIndicator::Instance->IsShowing(); });
  ScopedLoadingOverlay cover;
  loginStudent->ContinueWithSsoPressedWithoutConfirmUser("velmix");
}

Task<void> LoginNavigation::OpenClassCode() {
  ProcessDeepLinkManager::Reset();
  co_await Util::AwaitWithTimeOut(this, [this] { return classCode && classCode->Initialised; }, 3);
  if (!classCode || !classCode->Initialised || !classCodeView) co_return DetermineLoginViewToShow();
  classCodeView->Show();
  classCode->ShowAccountSelection();
}
