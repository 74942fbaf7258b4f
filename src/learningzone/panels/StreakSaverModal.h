// Shows the child's streak savers. Says if one has been earned or is being used, and lets the child activate one.
#pragma once

#include <vector>

#include "ui/dialogs/ChoiceModal.h"

class StreakSaverModal : public ChoiceModal {
 public:
  std::vector<Ref<Image>> streakSaverImages;  // one for each saver that a child can hold
  Ref<Text> saverLabelText;
  Picture streakSaverEmptySprite, streakSaverGlowSprite, streakSaverSprite;

  void ShowPopup(Callback<> closeButtonOnClick);  // calls the action however the dialog is closed
  void ShowSaverEarned();                         // announces a new streak saver, which must already have been added
  using ChoiceModal::ShowPopup;
  void UpdateContent(bool disableInteraction);  // also opens the dialog
  void ActivateStreakSaver();
  void ClosePopup(bool animate = true) override;

  FIELDS(streakSaverImages, saverLabelText, streakSaverEmptySprite, streakSaverGlowSprite, streakSaverSprite)
  ACTIONS(ActivateStreakSaver)

 private:
  struct Texts {
    std::string title, message, button, saverLabel = {};
  };
  Callback<> closeAction;
  bool isJustEarned = false;

  void Show(Callback<> onClose, bool justEarned);
  Texts ChooseTexts() const;
};
