// The products of the family, to change to another one.
#pragma once

#include "ui/dialogs/ChoiceModal.h"

class SwitchApp : public ChoiceModal {
 public:
  Ref<SceneObject> appButtonsContainer;  // a button for each product, in the order of their ids
  Ref<SceneObject> languageNote;         // only times tables speak others than English

  using ChoiceModal::ShowPopup;
  void ShowPopup();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  void Awake() override;
  void OnEnable() override;

  FIELDS(appButtonsContainer, languageNote)
  ACTIONS(ShowPopup)
};
