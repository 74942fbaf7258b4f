// Disables a button and shows "Loading" on it until this object is destroyed.
//
//   ScopedButtonLoading loading(loginButton);
//   auto reply = co_await network->AuthenticateStudent(…);
#pragma once

#include <string>

#include "localisation/Terms.h"
#include "ui/buttons/CTAButton.h"

class ScopedButtonLoading {
 public:
  explicit ScopedButtonLoading(Ref<CTAButton> button)
      : button(button), caption(button->label->GetText()), wasOn(button->Interactable()) {
    button->label->SetText(Terms::labelLoading());
    button->SetInteractable(false);
  }
  ~ScopedButtonLoading() {
    if (!button || !button->label || !button->button) return;
    button->label->SetText(caption);
    button->SetInteractable(wasOn);
  }
  ScopedButtonLoading(const ScopedButtonLoading&) = delete;

 private:
  Ref<CTAButton> button;
  std::string caption;
  bool wasOn;
};
