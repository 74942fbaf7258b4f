// A sign-up page with one long list, which opens by itself once the page is fully visible.
#pragma once

#include "engine/widgets/DropDown.h"
#include "login/signup/SignUpView.h"

class SignUpListView : public SignUpView {
 public:
  Ref<DropDown> dropdown;

  std::string BackButtonText() const override;
  bool LoadMainMenuOnClose() const override { return false; }

  void Initialise() override;

  FIELDS(dropdown)

 private:
  void OnVisibilityChanged(float visibility);
};
