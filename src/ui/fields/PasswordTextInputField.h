// A password field of a form: an eye shows what was typed, and a button leads an adult who forgot the password to the
// parents' dashboard.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "ui/fields/CustomTextInputField.h"
#include "ui/forms/LeftForm.h"

class PasswordTextInputField : public CustomTextInputField {
 public:
  Ref<Button> visibilityButton;
  Ref<Image> visiblityImage;
  Picture hideSprite, showSprite;  // while the text is masked, and while it can be read
  Optional<Button> forgotPassword;
  bool showForgotPassword = false, showByDefault = false;

  void ShowPassword(bool show, bool selectField = false);
  bool IsShowing() const { return isShowing; }
  // The next try replaces it. Behind its dots, a right one would be refused as well.
  void MarkRefused() { isRefused = true; }
  // For a form that one tap sends, in every frame: the password goes, with the answer true, once somebody has left it.
  bool ForgetWhenLeft(bool isWaiting);  // for an answer
  // Emptied, it is as visible as at the start.
  void NormalState(bool resetField = false, std::optional<std::string> newMessage = {}) override;

  void Start() override;

  FIELDS(visibilityButton, visiblityImage, hideSprite, showSprite, forgotPassword, showForgotPassword, showByDefault)

 protected:
  bool IsSecure() const override { return !isShowing; }

 private:
  bool isShowing = false;
  bool isRefused = false;  // as it stands
  LeftForm left;

  void SelectRefused();
  void ForgotPasswordPressed();
};
