#include "login/account/CreateParentView.h"

#include "core/helpers/StringExtensions.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Chars.h"
#include "login/signup/SignUpManager.h"

COMPONENT(CreateParentView)

bool CreateParentView::NextButtonEnabled() const {
  return !Chars::IsBlank(firstNameInput->inputField->GetText()) &&
         !Chars::IsBlank(lastNameInput->inputField->GetText());
}

void CreateParentView::Initialise() {
  SignUpView::Initialise();
  for (const auto& field : {firstNameInput, lastNameInput}) {
    field->inputField->onChange.Add(this, [this](const std::string&) {
      UpdateNextButton();
      LogFirstInteraction();
    });
  }
}

// Always opens the account page next, because the name is only needed for the account.
void CreateParentView::NextButtonOnClick() {
  SignUpView::NextButtonOnClick();
  StoredSettings::SetText("ParentFirstName", FirstToUpper(Chars::Trim(firstNameInput->inputField->GetText())));
  StoredSettings::SetText("ParentLastName", FirstToUpper(Chars::Trim(lastNameInput->inputField->GetText())));
  ShowView(SignUpManager::Instance->createParentOptionsView);
}
