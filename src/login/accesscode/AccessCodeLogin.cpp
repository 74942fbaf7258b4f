#include "login/accesscode/AccessCodeLogin.h"

#include "core/BuildSettings.h"
#include "core/colours/BrandColor.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/values/culture/Culture.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "ui/fields/CustomInputField.h"

COMPONENT(AccessCodeLogin)

void AccessCodeLogin::Awake() {
  parentalGateBypassToggle->object->SetActive(BuildSettings::Instance->isDevelopmentEnabled);
  parentalGateBypassToggle->SetOn(BuildSettings::Instance->enableParentalGateBypass);
  parentalGateBypassToggle->onChange.Add(this, [](bool on) { BuildSettings::Instance->enableParentalGateBypass = on; });
}

// Clears an access code that somebody has left behind. Otherwise, the next child could log in as them.
void AccessCodeLogin::Update() {
  if (idleTimer.HasExpired(!accessCode->GetText().empty() && !isAuthenticating)) accessCode->SetText("");
}

void AccessCodeLogin::LoginBackButtonPressed() {
  proceedOrLoginView->Show();
  loginView->Hide();
}

void AccessCodeLogin::LoginWithAccessCodeButtonPressed() {
  proceedOrLoginView->Hide();
  loginView->Show();
}

void AccessCodeLogin::ProceedButtonPressed() { SceneParameters::LoadScene("Login"); }

// --- Signing in

Task<void> AccessCodeLogin::LoginPressed() {
  if (isAuthenticating) co_return;
  ClearUsernameFieldError();
  ClearPasswordFieldError();
  if (username->GetText().empty()) co_return SetUsernameFieldToError(Terms::messageUsernameAndPasswordCannotBeEmpty());
  if (accessCode->GetText().empty()) co_return SetPasswordFieldToError();

  ScopedFlag busy(this, isAuthenticating);
  ScopedLoadingOverlay cover;
  const std::string password = Culture::Invariant().Upper(accessCode->GetText());  // may be typed in either case
  const auto reply = co_await NetworkManager::Instance->AuthenticateStudent(
      username->GetText(), BuildSettings::Instance->productId, password, loginApiToken);

  if (reply.error || !reply.data) {
    okPopup->ShowPopup({.title = Terms::messageCouldNotLogin(),
                        .message = Terms::messageAnErrorOccurredTryLoggingInAgain(),
                        .error = true});
  } else if (reply.data->authenticated && reply.data->student) {
    co_await ProceedWithLogin(reply.data->parent, *reply.data->student);
  } else {
    SetUsernameFieldToError(Terms::incorrectUsernameOrPassword());
  }
}

Task<void> AccessCodeLogin::ProceedWithLogin(std::optional<Parent> parent, Student student) {
  ScopedLoadingOverlay cover;
  Family::StoreChild(parent, student);
  co_await UserManager::InitialiseParentAndStudent(parent, student);
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  SceneParameters::LoadScene("MainMenu");
}

// --- Marking wrong fields

static void ColourAccessField(TextField& field, SceneObject& fill, Text& caption, bool wrong) {
  using namespace BrandColor;
  field.SetNormalColor(wrong ? ErrorRed : SetSaturation(Grey, 0.6f));
  fill.Get<Graphic>()->SetColor(wrong ? SetSaturation(ErrorRed, 0.1f) : Color());
  caption.SetColor(wrong ? ErrorRed : Grey);
}

void AccessCodeLogin::SetUsernameErrorVisible(bool wrong) {
  const CustomInputField& parts = *username->object->Get<CustomInputField>();
  ColourAccessField(*username, *parts.fieldFill, *usernameLabel, wrong);
  parts.errorIcon->SetActive(wrong);
  usernameErrorLabel->object->SetActive(wrong);
}

void AccessCodeLogin::SetAccessCodeErrorVisible(bool wrong) {
  ColourAccessField(*accessCode, *accessCode->fill, *accessCodeLabel, wrong);
  accessCode->errorIcon->SetActive(wrong);
  accessCode->errorText->object->SetActive(wrong);
}

void AccessCodeLogin::SetUsernameFieldToError(const std::string& message) {
  usernameErrorLabel->SetText(message);
  SetUsernameErrorVisible(true);
}

void AccessCodeLogin::SetPasswordFieldToError() {
  accessCode->errorText->SetText(Terms::messageUsernameAndPasswordCannotBeEmpty());
  SetAccessCodeErrorVisible(true);
}

void AccessCodeLogin::ClearUsernameFieldError() { SetUsernameErrorVisible(false); }
void AccessCodeLogin::ClearPasswordFieldError() { SetAccessCodeErrorVisible(false); }
