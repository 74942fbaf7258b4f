// A page of the sign-up. The manager shows one page at a time and gives it the two shared buttons.
//
//   <view name="createChildView" component="CreateChildView" stretch="0" active="no"> … </view>
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/audio/AudioSource.h"
#include "engine/ui/View.h"
#include "ui/adultcheck/ParentalGate.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/forms/FormValidation.h"

class SignUpView : public Component {
 public:
  // Shared by all pages, from the manager.
  Optional<AudioSource> buttonClickAudio;
  Ref<ParentalGate> parentalGate;
  Ref<ChoiceModal> choiceModal;
  Ref<FormValidation> formValidation;
  bool initialised = false;
  bool interactionTracked = false;  // since it was shown, something was typed
  int64_t unixTimeOnSceneOpen = 0;

  virtual std::string NextButtonText() const;
  virtual std::string BackButtonText() const;
  virtual bool LoadMainMenuOnClose() const { return true; }
  virtual bool NextButtonEnabled() const { return true; }
  virtual bool ShowNextButton() const { return true; }
  virtual bool ShowBackButton() const { return true; }
  virtual std::string ParameterName() const { return "sign_up_view"; }  // of the time spent on the page
  virtual std::string ViewName() const { return "Sign Up"; }            // in all other events

  virtual void Initialise();  // before the first showing
  virtual void Show();
  virtual void NextButtonOnClick();
  virtual void BackButtonOnClick();  // closes the sign-up: it never goes a page back
  void Hide();

  // To the next page that is still owed, or to a certain one. With a gate a grown-up must open it first; then the
  // action runs before the page shows.
  virtual void ShowNextViewIfRequired(bool requireParentalGate = false, Callback<> parentalGateAction = {});
  virtual void ShowView(Ref<SignUpView> view, bool requireParentalGate = false, Callback<> parentalGateAction = {});

  bool IsVisible() const { return Panel().IsVisible(); }
  bool IsHidden() const { return Panel().IsHidden(); }

 protected:
  View& Panel() const { return *object->Get<View>(); }
  void UpdateNextButton();
  void TrackInteraction();  // reports the first text that is typed

 private:
  void BehindParentalGate(Callback<> parentalGateAction, std::function<void()> next);
};
