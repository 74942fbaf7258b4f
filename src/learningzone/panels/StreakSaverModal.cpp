#include "learningzone/panels/StreakSaverModal.h"

#include "flow/AppDelegate.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/progress/StreakManager.h"
#include "state/progress/StreakSaverManager.h"

COMPONENT(StreakSaverModal)

void StreakSaverModal::ShowPopup(Callback<> closeButtonOnClick) { Show(closeButtonOnClick, false); }
void StreakSaverModal::ShowSaverEarned() { Show({}, true); }

void StreakSaverModal::Show(Callback<> onClose, bool justEarned) {
  closeAction = onClose;
  isJustEarned = justEarned;
  AnalyticsManager::LogEvent("streak_saver_modal_opened");
  UpdateContent(false);
}

StreakSaverModal::Texts StreakSaverModal::ChooseTexts() const {
  using namespace Terms;
  const int held = StreakSaverManager::StreakSavers();
  if (isJustEarned) return {titleStreakSaverEarned(), messageEarnedAStreakSaver(), buttonOkay()};
  if (StreakSaverManager::SavingStreak()) {
    return {titleKelvraIsSavingYourStreak(),
            Format(messageDoNextActivityToKeepStreak(), StreakManager::GetCurrentStreak()), buttonImReadyToKelvra(),
            held == 2 ? label1SaverLeft() : Format(labelSaversLeft(), held - 1)};
  }
  if (StreakSaverManager::StreakSaverActive())
    return {titleStreakSaverActive(), messageStreakSaverWillBeUsedUpTo14Days(), buttonOkay()};
  if (held == 0) return {titleNoStreakSaversAvailable(), messageEarnStreakSaverAfter5Days(), buttonOkay()};
  return {held == 1 ? titleYouHave1StreakSaver() : Format(titleYouHaveStreakSavers(), held),
          messageStreakSaverWillBeUsedUpTo14Days(), buttonActivateStreakSaver()};
}

void StreakSaverModal::UpdateContent(bool disableInteraction) {
  const Texts texts = ChooseTexts();
  saverLabelText->SetText(texts.saverLabel);
  saverLabelText->object->SetActive(!texts.saverLabel.empty());

  const int held = StreakSaverManager::StreakSavers();
  const bool lastOneGlows = StreakSaverManager::StreakSaverActive() || StreakSaverManager::SavingStreak();
  for (int i = 0; i < std::ssize(streakSaverImages); ++i) {
    const bool glows = lastOneGlows && i == held - 1;
    streakSaverImages[i]->SetPicture(i >= held ? streakSaverEmptySprite
                                     : glows   ? streakSaverGlowSprite
                                               : streakSaverSprite);
  }
  ShowPopup({.title = texts.title, .message = texts.message, .primaryLabel = texts.button, .keepOpenOnPress = true});
  primaryButton->SetInteractable(!disableInteraction);
  closeButton->SetPressable(!disableInteraction);
}

void StreakSaverModal::ActivateStreakSaver() {
  using namespace StreakSaverManager;
  if (StreakSaverActive() || SavingStreak() || isJustEarned || StreakSavers() == 0) return ClosePopup(false);
  StreakSaverManager::ActivateStreakSaver();
  UpdateContent(false);
  Input::IgnorePressesFor(fadeTime);  // the same button now closes the dialog
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
  AnalyticsManager::LogEvent("streak_saver_activated");
}

void StreakSaverModal::ClosePopup(bool animate) {
  ChoiceModal::ClosePopup(animate);
  std::exchange(closeAction, {}).Call();
}
