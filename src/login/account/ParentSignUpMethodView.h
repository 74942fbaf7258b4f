// Lets parents choose how to sign up: with an Apple or Google account, or on the sign-up pages.
#pragma once

#include <string>

#include "engine/ui/View.h"
#include "ui/dialogs/ChoiceModal.h"

class ParentSignUpMethodView : public Component {
 public:
  Ref<Button> backButton;
  Ref<ChoiceModal> choiceModal;
  Ref<View> loginOrGetStartedView;

  void SignUpWithSsoPressed(const std::string& provider);  // "apple" or "google"

  void Start() override;

  FIELDS(backButton, choiceModal, loginOrGetStartedView)
  ACTIONS(SignUpWithSsoPressed)

 private:
  void ConfirmLeave();
  void Leave();
};
