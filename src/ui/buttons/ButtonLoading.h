// Disables a button and shows "Loading" on it until this object is destroyed.
//
//   ButtonLoading loading(loginButton);
//   auto reply = co_await network->AuthenticateStudent(…);
#pragma once

#include <string>

#include "localisation/Terms.h"
#include "ui/buttons/CTAButton.h"

class ButtonLoading {
 public:
  explicit ButtonLoading(Ref<CTAButton> button)
      : button(button), caption(button->label->GetText()), wasOn(button->Interactable()) {
    button->label->SetText(Terms::labelLoading());
    button->SetInteractable(false);
  }
  ~ButtonLoading() {
    if (!button || !button->label || !button->button) return;
    button->label->SetText(caption);
    button->SetInteractable(wasOn);
  }
  ButtonLoading(const ButtonLoading&) = delete;

 private:
  Ref<CTAButton> button;
  std::string caption;
  bool wasOn;
};
