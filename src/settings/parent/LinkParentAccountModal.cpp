#include "settings/parent/LinkParentAccountModal.h"

#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "settings/Navbar.h"
#include "settings/parent/ParentDetails.h"
#include "state/UserManager.h"
#include "ui/buttons/ScopedButtonLoading.h"

COMPONENT(LinkParentAccountModal)

// --- The offer

void LinkParentAccountModal::ShowCreateOrLinkView(bool unlockParent) {
  AnalyticsManager::LogEvent("create_or_link_parent_open");
  this->unlockParent = unlockParent;
  modal->SetActive(true);
  linkExistingParentView->ClosePopup(/*animate=*/false);
  successfullyLinkedAccountView->ClosePopup(/*animate=*/false);

  const bool canLink = UserManager::HasAccount();  // a guest has no account to link
  ShowPopup({.title = Terms::labelNoParentAccountLinked(),
             .message = Format(Terms::messageNoParentAccountLinked(), UserManager::DisplayName()),
             .primaryLabel = Terms::createParentAccountLabel(),
             .secondaryLabel = canLink ? std::optional(Terms::labelLinkExistingAccount()) : std::nullopt,
             .primaryButtonOnClick = {this, [this] { ShowCreateAccountView(); }},
             .secondaryButtonOnClick = {this, [this] { ShowLinkExistingParentView(); }},
             .ignoreBackgroundOnClick = true,
             .keepOpenOnPress = true});
}

void LinkParentAccountModal::ShowCreateAccountView() {
  AnalyticsManager::LogEvent("select_content", "content_type", "Parent Confirmation");
  AnalyticsManager::LogEvent("create_parent_open");
  ClosePopup(/*animate=*/false);
  SignUpManager& signUp = *SignUpManager::Instance;
  const bool hasParentName = !Chars::IsBlank(StoredSettings::GetText("ParentFirstName"));
  if (hasParentName) signUp.Show(signUp.createParentOptionsView);
  else signUp.Show(signUp.createParentView);
}

void LinkParentAccountModal::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  AnalyticsManager::LogEvent("create_or_link_parent_close_button");
}

void LinkParentAccountModal::BackgroundPressed() {
  ChoiceModal::BackgroundPressed();
  AnalyticsManager::LogEvent("create_or_link_parent_close_overlay");
}

// --- The form

void LinkParentAccountModal::ShowLinkExistingParentView() {
  linkEmailInputField->NormalState(/*resetField=*/true);
  linkPasswordInputField->NormalState(/*resetField=*/true);
  modal->SetActive(false);
  linkExistingParentView->ShowPopup({.title = Format(Terms::addToExistingAccount(), UserManager::DisplayName()),
                                     .primaryLabel = Terms::labelConfirmAccountLinking(),
                                     .primaryButtonOnClick = {this, [this] { LinkAccountOnClick(); }},
                                     .closeButtonOnClick = {this, [this] { CloseButtonPressed(); }},
                                     .ignoreBackgroundOnClick = true,
                                     .keepOpenOnPress = true});
  AnalyticsManager::LogEvent("select_content", "content_type", "Parent Confirmation");
  AnalyticsManager::LogEvent("link_parent_open");
}

Task<void> LinkParentAccountModal::LinkAccountOnClick() {
  if (isLinking) co_return;
  AnalyticsManager::LogEvent("add_new_parent", "status", "Link Existing Parent - Let's Go");
  const std::string email = linkEmailInputField->inputField->GetText();
  const std::string password = linkPasswordInputField->inputField->GetText();
  if (email.empty()) co_return ShowCredentialsError(Terms::messageCheckLoginDetails());
  if (password.empty()) co_return linkPasswordInputField->ErrorState(Terms::messageCheckLoginDetails());

  ScopedFlag busy(this, isLinking);
  ScopedButtonLoading loading(linkExistingParentView->primaryButton);
  AssignParentResponse reply;
  if (const std::optional<Student> student = UserManager::student) {
    reply = co_await NetworkManager::Instance->AssignParent(student->id, student->api_token, email, password,
                                                            /*parentId=*/{}, /*parentApiToken=*/{});
  }
  if (reply.error || !reply.data || !UserManager::student) {
    // The backend reports a wrong email address or password as an error, like any other failure.
    const bool isOnline = NetworkManager::Instance->internetIsAvailable;
    co_return ShowCredentialsError(isOnline ? Terms::messageCheckLoginDetails() : Terms::errorTryAgain());
  }

  UserManager::LinkParentToStudent(*reply.data);
  const bool isOpen = object->IsActive() && !IsClosing();
  if (isOpen) ShowSuccessfullyLinkedAccountView();
  else parentDetails->OnShow();  // the dialog was closed, and the tab below still says that there's no parent
  AnalyticsManager::LogEvent("link_existing_parent", "status", "Successful");
}

void LinkParentAccountModal::ShowCredentialsError(const std::string& message) {
  linkEmailInputField->ErrorState();
  linkPasswordInputField->ErrorState(message);
  linkPasswordInputField->ReplaceOnNextInput();
}

// --- The confirmation

void LinkParentAccountModal::ShowSuccessfullyLinkedAccountView() {
  linkExistingParentView->ClosePopup(/*animate=*/false);
  const Callback<> goOn = {this, [this] { ContinueWithApp(); }};
  successfullyLinkedAccountView->ShowPopup(
      {.title = Terms::titleLinkedAccounts(),
       .message = Format(Terms::messageSuccessfullyLinkedAccount(), UserManager::DisplayName()),
       .primaryLabel = Terms::buttonOkay(),
       .primaryButtonOnClick = goOn,
       .closeButtonOnClick = goOn,
       .ignoreBackgroundOnClick = true});
}

void LinkParentAccountModal::ContinueWithApp() {
  AnalyticsManager::LogEvent("create_or_link_parent_continue");
  ClosePopup();
  if (!unlockParent) return;
  navbar->SetGrownUpAuthenticated(true);
  parentDetails->OnShow();
}
