#include "login/CreateParentView.h"

#include "core/StringExtensions.h"
#include "engine/storage/Settings.h"
#include "login/SignUpManager.h"

COMPONENT(CreateParentView)

bool CreateParentView::NextButtonEnabled() const {
  return !firstNameInput->inputField->GetText().empty() && !lastNameInput->inputField->GetText().empty();
}

void CreateParentView::Initialise() {
  SignUpView::Initialise();
  for (const auto& field : {firstNameInput, lastNameInput}) {
    field->inputField->onChange.Add(this, [this](const std::string&) {
      UpdateNextButton();
      TrackInteraction();
    });
  }
}

// Always on to the account, which belongs to the name.
void CreateParentView::NextButtonOnClick() {
  SignUpView::NextButtonOnClick();
  Settings::SetText("ParentFirstName", FirstToUpper(firstNameInput->inputField->GetText()));
  Settings::SetText("ParentLastName", FirstToUpper(lastNameInput->inputField->GetText()));
  ShowView(SignUpManager::Instance->createParentOptionsView);
}
