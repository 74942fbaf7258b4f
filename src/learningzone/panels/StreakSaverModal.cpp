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
  UpdateContent(/*disableInteraction=*/false);  // also opens the dialog
}

StreakSaverModal::Texts StreakSaverModal::ChooseTexts() const {
  using namespace Terms;
  const int saverCount = StreakSaverManager::StreakSavers();
  if (isJustEarned) return {titleStreakSaverEarned(), messageEarnedAStreakSaver(), buttonOkay()};
  if (StreakSaverManager::SavingStreak()) {
    const int leftAfterToday = saverCount - 1;
    return {.title = titleKelvraIsSavingYourStreak(),
            .message = Format(messageDoNextActivityToKeepStreak(), StreakManager::GetCurrentStreak()),
            .button = buttonImReadyToKelvra(),
            .saverLabel = leftAfterToday == 1 ? label1SaverLeft() : Format(labelSaversLeft(), leftAfterToday)};
  }
  if (StreakSaverManager::StreakSaverActive())
    return {titleStreakSaverActive(), messageStreakSaverWillBeUsedUpTo14Days(), buttonOkay()};
  if (saverCount == 0) return {titleNoStreakSaversAvailable(), messageEarnStreakSaverAfter5Days(), buttonOkay()};
  return {saverCount == 1 ? titleYouHave1StreakSaver() : Format(titleYouHaveStreakSavers(), saverCount),
          messageStreakSaverWillBeUsedUpTo14Days(), buttonActivateStreakSaver()};
}

void StreakSaverModal::UpdateContent(bool disableInteraction) {
  const Texts texts = ChooseTexts();
  saverLabelText->SetText(texts.saverLabel);
  saverLabelText->object->SetActive(!texts.saverLabel.empty());

  const int saverCount = StreakSaverManager::StreakSavers();
  const bool isLastInUse = StreakSaverManager::StreakSaverActive() || StreakSaverManager::SavingStreak();
  for (int i = 0; i < std::ssize(streakSaverImages); ++i) {
    Picture picture = streakSaverSprite;
    if (i >= saverCount) picture = streakSaverEmptySprite;
    else if (isLastInUse && i == saverCount - 1) picture = streakSaverGlowSprite;
    streakSaverImages[i]->SetPicture(picture);
  }
  ShowPopup({.title = texts.title, .message = texts.message, .primaryLabel = texts.button, .keepOpenOnPress = true});
  primaryButton->SetInteractable(!disableInteraction);
  closeButton->SetPressable(!disableInteraction);
}

void StreakSaverModal::ActivateStreakSaver() {
  using namespace StreakSaverManager;
  const bool canActivate = !StreakSaverActive() && !SavingStreak() && !isJustEarned && StreakSavers() != 0;
  if (!canActivate) return ClosePopup(/*animate=*/false);

  StreakSaverManager::ActivateStreakSaver();
  UpdateContent(/*disableInteraction=*/false);
  Input::IgnorePressesFor(fadeTime);  // the same button now closes the dialog
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
  AnalyticsManager::LogEvent("streak_saver_activated");
}

void StreakSaverModal::ClosePopup(bool animate) {
  ChoiceModal::ClosePopup(animate);
  std::exchange(closeAction, {}).Call();
}
