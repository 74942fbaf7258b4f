// How a parent signs up: with an account of somebody else, or by the pages of the sign-up.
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
  void AskToLeave();
  void Leave();
};
