// The dialog for switching to another of our apps.
#pragma once

#include "ui/dialogs/ChoiceModal.h"

class SwitchApp : public ChoiceModal {
 public:
  Ref<SceneObject> appButtonsContainer;  // a button for each product, in the order of their IDs
  Ref<SceneObject> languageNote;         // says that other apps are in English, if this one isn't

  using ChoiceModal::ShowPopup;
  void ShowPopup();
  void CloseButtonPressed() override;
  void BackgroundPressed() override;

  void Awake() override;
  void OnEnable() override;

  FIELDS(appButtonsContainer, languageNote)
  ACTIONS(ShowPopup)
};
