// Asks for the child's first name. If a parent is signed in, adds the child to their family straight away. If the child
// already has an account, only adds the name to it.
#pragma once

#include "core/content/Dictionaries.h"
#include "login/signup/SignUpView.h"

class CreateChildView : public SignUpView {
 public:
  Ref<Dictionaries> dictionaries;
  Ref<CustomTextInputField> firstNameInput;

  bool LoadMainMenuOnClose() const override;
  bool NextButtonEnabled() const override;
  std::string ParameterName() const override { return "create_child_view"; }
  std::string ViewName() const override { return "Create Child"; }

  void Initialise() override;
  void Show() override;
  void NextButtonOnClick() override;
  void BackButtonOnClick() override;

  Task<void> LinkChildAndParent();
  void SaveStudentDetails();

  FIELDS(dictionaries, firstNameInput)

 private:
  void OnNameChanged();
  Task<void> NameProfile(std::string name);
  void LetParentTryAgain(const std::string& message);
};
