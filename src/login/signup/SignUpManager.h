// Runs the sign-up, whose pages turn a guest into a child with a family account. The login scene and the main menu each
// have a SignUpManager. `Instance` is the current scene's.
//
//   if (SignUpManager::ViewIsRequired()) SignUpManager::Instance->ShowNextViewIfRequired();
//   manager->Show(manager->regionSelectionView, {this, [this] { … }});   // what Next does on that page
//
// The missing steps are derived from the child, the parent and the settings, so the sign-up continues after a restart.
#pragma once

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
  struct Requirements {
    bool hasCurriculum = false, hasChildName = false, hasParentName = false, hasParentAccount = false;
    bool AreMet() const { return hasCurriculum && hasChildName && hasParentName && hasParentAccount; }
  };

  static Ref<SignUpManager> Instance;

  Ref<CTAButton> backButton, nextButton;
  Ref<SceneObject> nextPlate;          // behind the Next button
  Ref<View> backgroundView, baseView;  // behind every page
  Ref<CreateChildView> createChildView;
  Ref<CreateParentOptionsView> createParentOptionsView;
  Ref<CreateParentView> createParentView;
  Ref<CurriculumSelectionView> curriculumSelectionView;
  OptionalRef<QuestionLevelView> questionLevelView;
  Ref<RegionSelectionView> regionSelectionView;
  OptionalRef<AudioSource> buttonClickAudio;
  Ref<ChoiceModal> choiceModal;
  Ref<FormValidation> formValidation;
  Ref<ParentalGate> parentalGate;
  // If set, the region and school year pages call this instead of opening the next page. The function must clear this
  // callback and then hide all pages.
  Callback<> onNextButtonClicked;
  std::vector<Ref<SignUpView>> AllViews;

  void Show(const Ref<SignUpView>& viewToShow, Callback<> onNext = {});
  void AskForRegion(Callback<> onChosen = {});  // shows only the region page, which closes when Next is pressed
  void ShowNextViewIfRequired();                // closes the sign-up if no step is missing
  void HideAllViews();

  static bool ViewIsRequired();
  static Requirements SignUpRequirements();

  void LoadMainMenuIfRequired(bool required);
  void SetUpNextButton(Callback<> action, bool interactable, const std::string& buttonText);
  void SetUpBackButton(Callback<> action, const std::string& buttonText);

  void Awake() override;

  FIELDS(backButton, nextButton, nextPlate, backgroundView, baseView, createChildView, createParentOptionsView,
         createParentView, curriculumSelectionView, questionLevelView, regionSelectionView, buttonClickAudio,
         choiceModal, formValidation, parentalGate)
  ACTIONS(ShowNextViewIfRequired)

 private:
  void HideSignUpViews();
};
