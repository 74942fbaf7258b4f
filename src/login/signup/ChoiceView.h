// A page of the sign-up with one long list, which is open when the page comes.
#pragma once

#include "engine/widgets/DropDown.h"
#include "login/signup/SignUpView.h"

class ChoiceView : public SignUpView {
 public:
  Ref<DropDown> dropdown;

  std::string BackButtonText() const override;
  bool LoadMainMenuOnClose() const override { return false; }

  void Initialise() override;

  FIELDS(dropdown)

 private:
  void FollowPage(float visibility);
};
