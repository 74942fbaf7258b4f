// Asks for the parent's name.
#pragma once

#include "login/signup/SignUpView.h"

class CreateParentView : public SignUpView {
 public:
  Ref<CustomTextInputField> firstNameInput, lastNameInput;

  bool NextButtonEnabled() const override;
  std::string ParameterName() const override { return "create_parent_view"; }
  std::string ViewName() const override { return "Create Parent"; }

  void Initialise() override;
  void NextButtonOnClick() override;

  FIELDS(firstNameInput, lastNameInput)
};
