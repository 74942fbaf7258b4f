#include "login/signup/SignUpView.h"

#include "localisation/Terms.h"
#include "login/parts/AvatarMessageManager.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "state/progress/Days.h"

std::string SignUpView::NextButtonText() const { return Terms::labelNext(); }
std::string SignUpView::BackButtonText() const { return Terms::labelClose(); }

// --- Showing and hiding

void SignUpView::Initialise() {
  const SignUpManager& manager = *SignUpManager::Instance;
  buttonClickAudio = manager.buttonClickAudio;
  choiceModal = manager.choiceModal;
  formValidation = manager.formValidation;
  parentalGate = manager.parentalGate;
  Panel().onVisibility.Add(this, [this](float visibility) {
    AvatarMessageManager::UpdateForView(Panel(), visibility, AvatarMessageManager::Type::GrownUps);
  });
}

void SignUpView::Show() {
  if (!initialised) Initialise();
  initialised = true;
  Panel().Show();

  SignUpManager& manager = *SignUpManager::Instance;
  manager.SetUpBackButton({this, [this] { BackButtonOnClick(); }}, BackButtonText());
  manager.SetUpNextButton({this, [this] { NextButtonOnClick(); }}, NextButtonEnabled(), NextButtonText());
  manager.nextButton->object->SetActive(ShowNextButton());
  manager.nextPlate->SetActive(ShowNextButton());
  manager.backButton->object->SetActive(ShowBackButton());

  unixTimeOnSceneOpen = Days::Now();
  interactionTracked = false;
  AnalyticsManager::LogEvent("sign_up_view_show", "sign_up_view", ViewName());
}

void SignUpView::Hide() {
  if (!object->ActiveSelf()) return;
  Panel().Hide();
  const int64_t now = Days::Now();
  AnalyticsManager::LogTimeSpentOnPage(ParameterName(), now - unixTimeOnSceneOpen);
}

// --- The shared buttons

void SignUpView::NextButtonOnClick() {
  if (buttonClickAudio) buttonClickAudio->Play();
  SignUpManager::Instance->nextButton->SetInteractable(false);
  AnalyticsManager::LogEvent("sign_up_view_next_button_pressed", "sign_up_view", ViewName());
}

void SignUpView::BackButtonOnClick() {
  if (buttonClickAudio) buttonClickAudio->Play();
  Hide();
  SignUpManager::Instance->baseView->Hide();
  SignUpManager::Instance->backgroundView->Hide();
  SignUpManager::Instance->LoadMainMenuIfRequired(LoadMainMenuOnClose());
  AnalyticsManager::LogEvent("sign_up_view_back_button_pressed", "sign_up_view", ViewName());
}

void SignUpView::UpdateNextButton() { SignUpManager::Instance->nextButton->SetInteractable(NextButtonEnabled()); }

void SignUpView::LogFirstInteraction() {
  if (interactionTracked) return;
  interactionTracked = true;
  AnalyticsManager::LogEvent("sign_up_view_text_entered", "sign_up_view", ViewName());
}

// --- Opening the next page

void SignUpView::ShowNextViewIfRequired(bool requireParentalGate, Callback<> parentalGateAction) {
  auto next = [] { SignUpManager::Instance->ShowNextViewIfRequired(); };
  if (requireParentalGate) RunBehindParentalGate(parentalGateAction, next);
  else next();
}

void SignUpView::ShowView(Ref<SignUpView> view, bool requireParentalGate, Callback<> parentalGateAction) {
  auto next = [view] { SignUpManager::Instance->Show(view); };
  if (requireParentalGate) RunBehindParentalGate(parentalGateAction, next);
  else next();
}

void SignUpView::RunBehindParentalGate(Callback<> parentalGateAction, std::function<void()> next) {
  auto opened = [parentalGateAction, next] {
    parentalGateAction.Call();
    next();
  };
  parentalGate->ShowWithAction({this, opened}, Terms::labelEnterNumbersBelowToGetStarted());
  // Enable the button again, because the user is back on this page if they close the gate.
  SignUpManager::Instance->nextButton->SetInteractable(true);
}
