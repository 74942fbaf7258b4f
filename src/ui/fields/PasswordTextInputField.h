// A form's password field. An eye button shows what was typed, and another button opens the parents' dashboard for
// adults who have forgotten their password.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "ui/fields/CustomTextInputField.h"
#include "ui/forms/IdleTimer.h"

class PasswordTextInputField : public CustomTextInputField {
 public:
  Ref<Button> visibilityButton;
  Ref<Image> visiblityImage;
  Picture hideSprite, showSprite;  // for a masked and a readable password
  OptionalRef<Button> forgotPassword;
  bool showForgotPassword = false, showByDefault = false;

  void ShowPassword(bool show, bool selectField = false);
  bool IsShowing() const { return isShowing; }
  // Makes the next input replace the refused password, because a child who doesn't clear the dots would add the right
  // password to them, and be refused again.
  void ReplaceOnNextInput() { isRefused = true; }
  // Clears the password and returns true if somebody has typed it and walked away. Call this in every frame, in forms
  // that can be sent with a single tap.
  bool ClearIfAbandoned(bool isAwaitingReply);  // pass true while waiting for a reply, because that time doesn't count
  // With `resetField`, also resets the password's visibility.
  void NormalState(bool resetField = false, std::optional<std::string> newMessage = {}) override;

  void Start() override;

  FIELDS(visibilityButton, visiblityImage, hideSprite, showSprite, forgotPassword, showForgotPassword, showByDefault)

 private:
  bool isShowing = false;
  bool isRefused = false;  // until the text changes
  IdleTimer idleTimer;

  void SelectAllIfRefused();
  void ForgotPasswordPressed();
};
