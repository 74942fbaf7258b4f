// The sign-up: pages that turn a guest into a child with a family account. The login scene and the main menu each have
// one, and `Instance` is the running scene's.
//
//   if (SignUpManager::ViewIsRequired()) SignUpManager::Instance->ShowNextViewIfRequired();
//   manager->Show(manager->regionSelectionView, {this, [this] { … }});   // instead of going on to the next page
//
// What is still owed follows from the child, the parent and the settings: after a restart it goes on where it stopped.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "login/account/CreateChildView.h"
#include "login/account/CreateParentOptionsView.h"
#include "login/account/CreateParentView.h"
#include "login/getstarted/QuestionLevelView.h"
#include "login/signup/CurriculumSelectionView.h"
#include "login/signup/RegionSelectionView.h"
#include "ui/buttons/CTAButton.h"

class SignUpManager : public Component {
 public:
  static Ref<SignUpManager> Instance;

  Ref<CTAButton> backButton, nextButton;
  Ref<SceneObject> nextPlate;          // below Next
  Ref<View> backgroundView, baseView;  // behind every page
  Ref<CreateChildView> createChildView;
  Ref<CreateParentOptionsView> createParentOptionsView;
  Ref<CreateParentView> createParentView;
  Ref<CurriculumSelectionView> curriculumSelectionView;
  Optional<QuestionLevelView> questionLevelView;
  Ref<RegionSelectionView> regionSelectionView;
  Optional<AudioSource> buttonClickAudio;
  Ref<ChoiceModal> choiceModal;
  Ref<FormValidation> formValidation;
  Ref<ParentalGate> parentalGate;
  // Who set it clears it, then hides all pages.
  Callback<> onNextButtonClicked;
  std::vector<Ref<SignUpView>> AllViews;

  void Show(const Ref<SignUpView>& viewToShow, Callback<> onNext = {});
  void ShowNextViewIfRequired();  // closes the sign-up when nothing is owed
  void HideAllViews();

  static bool ViewIsRequired();
  // Met or not: curriculum, child's name, parent's name, parent's account.
  static std::array<bool, 4> SignUpRequirements();

  void LoadMainMenuIfRequired(bool required);
  void SetUpNextButton(Callback<> action, bool interactable, const std::string& buttonText);
  void SetUpBackButton(Callback<> action, const std::string& buttonText);

  void Awake() override;

  FIELDS(backButton, nextButton, nextPlate, backgroundView, baseView, createChildView, createParentOptionsView,
         createParentView, curriculumSelectionView, questionLevelView, regionSelectionView, buttonClickAudio,
         choiceModal, formValidation, parentalGate)
  ACTIONS(ShowNextViewIfRequired)

 private:
  void HidePages();
};
