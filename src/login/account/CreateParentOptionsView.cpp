#include "login/account/CreateParentOptionsView.h"

#include "core/BuildSettings.h"
#include "core/helpers/TextExtensions.h"
#include "engine/objects/Stage.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "flow/FlowConnections.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/Format.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "network/RemoteConfigManager.h"
#include "state/Family.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "ui/buttons/ScopedButtonLoading.h"

COMPONENT(CreateParentOptionsView)

bool CreateParentOptionsView::NextButtonEnabled() const {
  return !*isChecking && !emailInput->inputField->GetText().empty() &&
         formValidation->PasswordValidation(passwordInput->inputField).validated;
}

// --- The page

static std::string TermsUrl() {
  using namespace RemoteConfigManager;
  const bool isInUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  if (isInUS) return GetStringValue(termsAndConditionsUrlUS, Constants::termsAndConditionsUrlUS());
  return GetStringValue(termsAndConditionsUrl, Constants::termsAndConditionsUrl());
}

static std::string PrivacyPolicyUrl() {
  using namespace RemoteConfigManager;
  const bool isInUS = CurrentStateManager::UserRegion() == Constants::Region::US;
  if (isInUS) return GetStringValue(privacyPolicyUrlUS, Constants::privacyPolicyUrlUS());
  return GetStringValue(privacyPolicyUrl, Constants::privacyPolicyUrl());
}

void CreateParentOptionsView::Initialise() {
  SignUpView::Initialise();
  SetUpTermsText();

  emailInput->inputField->onChange.Add(this, [this](const std::string&) { OnFieldChanged(); });
  passwordInput->inputField->onChange.Add(this, [this](const std::string&) {
    OnFieldChanged();
    const bool isGood = formValidation->PasswordValidation(passwordInput->inputField).validated;
    passwordInput->UpdateField(isGood, Terms::passwordCriteria(), /*alwaysShowMessage=*/true);
  });
  termsAgreementToggle->onChange.Add(this, [this](bool) {
    ++entries;
    UpdateNextButton();
    SetCheckboxColour(termsAgreementToggle, passwordInput->activeColor);
  });
}

void CreateParentOptionsView::SetUpTermsText() {
  const Culture& culture = ILocalizationManager::CurrentCulture();
  const std::string terms = culture.Lower(Terms::labelTerms());
  const std::string privacy = culture.Lower(Terms::labelPrivacy());
  termsText->SetText(Format(Terms::labelAgreeToTermsAndPrivacyPolicy(), terms, privacy));

  // The links are placed over the text set above. Then it's set again, with the links in colour.
  const std::vector<InlineLink> links = {{terms, [this] { LinkExternally(TermsUrl()); }},
                                         {privacy, [this] { LinkExternally(PrivacyPolicyUrl()); }}};
  termsText->SetText(CreateInlineLinks(*termsText, this, links, inlineButtonPadding));
}

void CreateParentOptionsView::Show() {
  passwordInput->NormalState(true);  // clears the password, as a child may open the page after a parent
  SignUpView::Show();
  emailInput->NormalState();  // the cause of the last error may be gone, such as a lost connection
  SetCheckboxColour(newsletterAgreementToggle, passwordInput->activeColor);
  SetCheckboxColour(termsAgreementToggle, passwordInput->activeColor);
}

void CreateParentOptionsView::OnFieldChanged() {
  ++entries;
  UpdateNextButton();
  LogFirstInteraction();
}

void CreateParentOptionsView::SetCheckboxColour(const Ref<Toggle>& toggle, const Color& colour) {
  toggle->object->Find("box")->Get<UIRoundedRect>()->SetColor(colour);
}

void CreateParentOptionsView::LinkExternally(const std::string& externalLink) {
  parentalGate->ShowWithLink(externalLink, Format(Terms::messageContinueToLink(), externalLink));
}

// --- Creating the account

void CreateParentOptionsView::NextButtonOnClick() {
  if (!termsAgreementToggle->IsOn()) return SetCheckboxColour(termsAgreementToggle, passwordInput->errorColor);
  SignUpView::NextButtonOnClick();
  // Many keyboards add a space when they complete a word, and the user wouldn't see why the address is rejected.
  emailInput->inputField->SetText(Chars::Trim(emailInput->inputField->GetText()));
  ValidateAndSignUp();
}

// Returns true for pupils, and for children who have been removed from their family. If we registered them again, they
// would have two accounts.
static bool HasAccountWithoutParent() {
  const auto& student = UserManager::student;
  if (!student || CurrentStateManager::currentState.IsNull()) return false;
  const bool isSchoolPupil = !student->school_name.empty() || !student->class_name.empty();
  return isSchoolPupil || (UserManager::HasAccount() && UserManager::NoParent());
}

Task<void> CreateParentOptionsView::ValidateAndSignUp() {
  ++entries;
  const int confirmedEntries = entries;
  const FormValidation::FormValidationResponse email = co_await CheckEmailOrSignIn();
  // Stop if the page was closed or changed while we waited, because the parent hasn't confirmed the new details.
  if (!Panel().IsShown()) co_return;
  if (entries != confirmedEntries) co_return UpdateNextButton();

  const bool isPasswordGood = formValidation->PasswordValidation(passwordInput->inputField).validated;
  emailInput->UpdateField(email.validated, email.message);
  passwordInput->UpdateField(isPasswordGood, Terms::passwordCriteria(), /*alwaysShowMessage=*/true);
  const bool mayPassLater = email.refusal == FormValidation::Refusal::NotChecked;
  if (mayPassLater) UpdateNextButton();  // lets the parent try again without changing anything
  if (!email.validated || !isPasswordGood) co_return;

  if (HasAccountWithoutParent()) co_await CreateParentAndLinkStudent();
  else co_await CreateStudentAndLinkParent();
}

Task<FormValidation::FormValidationResponse> CreateParentOptionsView::CheckEmailOrSignIn() {
  ScopedFlag busy(this, *isChecking);
  ScopedButtonLoading loading(SignUpManager::Instance->nextButton);
  const auto email = co_await formValidation->EmailValidation(emailInput->inputField, Constants::Parent);
  if (email.validated) newParent.reset();  // the address is free, so an account from an earlier try is gone
  const bool isInUse = email.refusal == FormValidation::Refusal::Taken;
  if (!isInUse) co_return email;
  co_return co_await SignInToExistingAccount();
}

bool CreateParentOptionsView::IsNewParentForTypedEmail() const {
  return newParent && newParentEmail == emailInput->inputField->GetText();
}

// Uses an account that already exists, because the parent has signed up in another app, or a later step has failed
// here. If we refused the account, a guest would lose their work. Each try signs the parent in again, because another
// app may have added a child to the family since. This also checks the password, because the parent may have typed a
// different one this time, and couldn't sign in with that later.
Task<FormValidation::FormValidationResponse> CreateParentOptionsView::SignInToExistingAccount() {
  const std::string address = emailInput->inputField->GetText();
  const auto reply = co_await NetworkManager::Instance->AuthenticateParentWithEmail(
      address, passwordInput->inputField->GetText(), BuildSettings::Instance->productId);
  if (reply.error || !reply.data) {
    co_return {.message = RegistrationManager::MessageOf(RegistrationManager::ClassifyError()),
               .refusal = FormValidation::Refusal::NotChecked};
  }
  const bool isAccepted = reply.data->authenticated && reply.data->parent;
  if (!isAccepted) {
    co_return {.message = Terms::errorLabelEmailInUse(), .refusal = FormValidation::Refusal::Taken};
  }

  Family::Store(*reply.data->parent, reply.data->students);
  newParent = reply.data->parent;
  newParentEmail = address;
  co_return {.validated = true};
}

Task<bool> CreateParentOptionsView::RegisterNewParent(bool linking) {
  if (IsNewParentForTypedEmail()) co_return true;

  const std::string address = emailInput->inputField->GetText();
  const auto reply = co_await RegistrationManager::RegisterParent(
      StoredSettings::GetText("ParentFirstName"), StoredSettings::GetText("ParentLastName"), address,
      passwordInput->inputField->GetText(), newsletterAgreementToggle->IsOn(), linking);
  if (reply.error) {
    ShowError(reply.errorType);
    co_return false;
  }
  newParent = reply.parent;
  newParentEmail = address;
  co_return true;
}

void CreateParentOptionsView::ShowError(RegistrationManager::ErrorType type) {
  UpdateNextButton();
  choiceModal->ShowPopup({.title = Terms::labelError(),
                          .message = RegistrationManager::MessageOf(type),
                          .titleIcon = ChoiceModal::TitleIcon::Warning});
}

// --- Linking a child who has their own account

Task<void> CreateParentOptionsView::CreateParentAndLinkStudent() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Link New Parent - Let's Go");
  ScopedLoadingOverlay cover({}, /*isModal=*/true, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});
  const Student pupil = *UserManager::student;
  const bool hasParentAccount = co_await RegisterNewParent(/*linking=*/true);
  if (!hasParentAccount) co_return;

  const auto reply = co_await NetworkManager::Instance->AssignParent(
      pupil.id, pupil.api_token, newParentEmail, passwordInput->inputField->GetText(), /*parentId=*/{},
      /*parentApiToken=*/{});
  const bool isSignedIn = UserManager::student && UserManager::student->id == pupil.id;
  if (reply.error || !reply.data || !isSignedIn) co_return ShowError(RegistrationManager::ClassifyError());

  UserManager::LinkParentToStudent(*reply.data);
  AppHooks::RefreshParentDetails();
  AnalyticsManager::LogEvent("link_new_parent", "status", "Successful");
  AnalyticsManager::LogEvent("sign_up_parent_in_app");
  ShowNextViewIfRequired();
}

// --- A guest becomes the new parent's child

Task<void> CreateParentOptionsView::CreateStudentAndLinkParent() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Sign up - Let's Go");
  ScopedLoadingOverlay cover({}, /*isModal=*/false, {Terms::loadingSaving(), Terms::loadingSavingYourDetails()});
  const bool hasParentAccount = co_await RegisterNewParent(/*linking=*/false);
  if (!hasParentAccount) co_return;

  // The child is still a guest. This setting lets the next launch find them if the registration fails or the app is
  // closed.
  StoredSettings::SetText("loginState", "signup");
  const std::string name = UserManager::student ? UserManager::student->first_name.value_or("") : "";
  const auto reply = co_await RegistrationManager::RegisterHomeStudent(*newParent, name);
  if (reply.error) co_return ShowError(reply.errorType);

  AnalyticsManager::LogEvent("sign_up_parent_in_app");
  ShowNextViewIfRequired();
  if (auto menu = Stage::Scene().GetInSubtree<MainMenuNavigation>(true)) menu->RefreshAfterSignUp();
}
