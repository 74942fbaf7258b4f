#include "login/signin/LoginParent.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Terms.h"
#include "login/parts/AvatarMessageManager.h"
#include "login/signin/ParentSignOn.h"
#include "login/signin/RememberedParent.h"
#include "login/signin/SignOnReminder.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/UserManager.h"
#include "ui/buttons/ScopedButtonLoading.h"

COMPONENT(LoginParent)

// --- The form

// In Awake rather than Start, because the scene may open with this view.
void LoginParent::Awake() {
  object->Get<View>()->onVisibility.Add(this, [this](float visibility) { OnViewVisibilityChanged(visibility); });
}

void LoginParent::Start() {
  regionToggle->object->SetActive(BuildSettings::IsCurrentProduct(Constants::MATHS));
  for (const Ref<CustomTextInputField>& field : {email, Ref<CustomTextInputField>(password)}) {
    field->inputField->onChange.Add(this, [this](const std::string&) { OnFieldChanged(); });
  }
  backButton->onClick.Add(this, [this] { ClearFields(); });
}

void LoginParent::OnViewVisibilityChanged(float visibility) {
  const Ref<View> view = object->Get<View>();
  AvatarMessageManager::UpdateForView(*view, visibility, AvatarMessageManager::Type::GrownUps);
  if (view->IsHiding()) regionToggle->ShowNormalState();
}

void LoginParent::OnEnable() { ShowParentLogin(); }

void LoginParent::ShowParentLogin() {
  AnalyticsManager::LogEvent("login_view", "view_name", "Parent Login");
  ClearFields();
  const bool wasParentLast = StoredSettings::GetText("lastLoginType") == "parent";
  if (wasParentLast) email->inputField->SetText(StoredSettings::GetText("lastLoginUsername"));
  loginButton->SetInteractable(LoginButtonEnabled());
}

void LoginParent::ClearFields() {
  email->NormalState(/*resetField=*/true);
  password->NormalState(/*resetField=*/true);
  lastSSOMessage->object->SetActive(false);
}

void LoginParent::OnFieldChanged() {
  if (!IsAuthenticating) loginButton->SetInteractable(LoginButtonEnabled());
}

bool LoginParent::LoginButtonEnabled() const {
  return !email->inputField->GetText().empty() && !password->inputField->GetText().empty();
}

void LoginParent::ForgottenPasswordOnClick() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Forgotten Password");
}

// --- Signing in

void LoginParent::ParentLoginOnClick() {
  if (IsAuthenticating) return;
  AnalyticsManager::LogEvent("select_content", "content_type", "Log in - Let's Go");
  LogIn();
}

Routine LoginParent::LogIn() {
  ScopedFlag busy(this, IsAuthenticating);
  ScopedButtonLoading loading(loginButton);
  const std::string address = email->inputField->GetText();
  const auto reply = co_await NetworkManager::Instance->AuthenticateParentWithEmail(
      address, password->inputField->GetText(), BuildSettings::Instance->productId);
  if (!loginView->IsShown()) co_return;  // the form is fading out
  if (reply.error || !reply.data) co_return ShowConnectionError(*choiceModal);

  const bool isAccepted = reply.data->authenticated && reply.data->parent;
  password->UpdateField(isAccepted, Terms::messageCheckLoginDetails());
  email->UpdateField(isAccepted, Terms::messageCheckLoginDetails());
  if (isAccepted) {
    ShowFamilyTiles(*reply.data->parent, reply.data->students, address);
  } else {
    password->ReplaceOnNextInput();
    regionToggle->ShowErrorState();
    lastSSOMessage->object->SetActive(UsedSignOnLastTime("parent"));
  }
}

void LoginParent::ShowConnectionError(ChoiceModal& modal) {
  const bool isOnline = NetworkManager::Instance->internetIsAvailable;
  modal.ShowPopup(
      {.title = Terms::messageCouldNotLogin(),
       .message = isOnline ? Terms::messageAnErrorOccurredTryLoggingInAgain() : Terms::messageNotConnectedToInternet(),
       .titleIcon = ChoiceModal::TitleIcon::Warning});
}

void LoginParent::ShowFamilyTiles(const Parent& parent, const std::optional<std::vector<Student>>& receivedStudents,
                                  const std::string& emailAddress) {
  ScopedLoadingOverlay cover({}, /*isModal=*/false, {Terms::loadingDefault()});
  const std::vector<Student> students = Family::Store(parent, receivedStudents);
  UserManager::parent = parent;
  studentTiles->PopulateStudentTiles(parent, students);
  loginView->Hide();
  studentTiles->studentTilesView->Show();

  RememberedParent::Store(parent);
  StoredSettings::SetText("lastLoginUsername", emailAddress);  // suggested at the next login
  StoredSettings::Delete("lastSSOProvider");
  AnalyticsManager::LogEvent("login_parent_method", "login_method", "Email");
}

void LoginParent::ContinueWithSsoPressed(const std::string& provider) {
  StoredSettings::SetText("lastSSOProvider", Util::FormatSSOProvider(provider));
  StoredSettings::SetText("lastLoginType", "parent");
  const std::optional<std::string> address = ParentSignOn::Begin("login", provider);
  if (address) Util::OpenURL(*address + "/login");
}
