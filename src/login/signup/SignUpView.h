// A page of the sign-up. SignUpManager shows one page at a time and sets up the two shared buttons for it.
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
  // Initialise copies these four from SignUpManager. All pages share them.
  OptionalRef<AudioSource> buttonClickAudio;
  Ref<ParentalGate> parentalGate;
  Ref<ChoiceModal> choiceModal;
  Ref<FormValidation> formValidation;

  bool initialised = false;
  bool interactionTracked = false;  // something has been typed since the page was shown
  int64_t unixTimeOnSceneOpen = 0;

  virtual std::string NextButtonText() const;
  virtual std::string BackButtonText() const;
  virtual bool LoadMainMenuOnClose() const { return true; }
  virtual bool NextButtonEnabled() const { return true; }
  virtual bool ShowNextButton() const { return true; }
  virtual bool ShowBackButton() const { return true; }
  virtual std::string ParameterName() const { return "sign_up_view"; }  // in analytics, for the time spent on the page
  virtual std::string ViewName() const { return "Sign Up"; }            // in all other analytics events

  virtual void Initialise();  // called before the page is first shown
  virtual void Show();
  virtual void NextButtonOnClick();
  virtual void BackButtonOnClick();  // closes the sign-up instead of going back a page
  void Hide();

  // These open the next missing step, or the given page. If `requireParentalGate` is set, a grown-up has to pass the
  // gate first, and `parentalGateAction` is called before the page is shown.
  virtual void ShowNextViewIfRequired(bool requireParentalGate = false, Callback<> parentalGateAction = {});
  virtual void ShowView(Ref<SignUpView> view, bool requireParentalGate = false, Callback<> parentalGateAction = {});

  bool IsVisible() const { return Panel().IsVisible(); }
  bool IsHidden() const { return Panel().IsHidden(); }

 protected:
  View& Panel() const { return *object->Get<View>(); }
  void UpdateNextButton();
  void LogFirstInteraction();  // reports that the user has started typing

 private:
  void RunBehindParentalGate(Callback<> parentalGateAction, std::function<void()> next);
};
