#include "settings/accessibility/Accessibility.h"

#include <algorithm>

#include "badges/BadgeManager.h"
#include "concepts/AutoRead.h"
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "engine/storage/StoredSettings.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(Accessibility)

namespace accessibility {

using State = CurrentStateManager;
constexpr int minMonkeyTime = 6, maxMonkeyTime = 16, monkeyTimeStep = 2;

bool IsReadAloudToggle(const SceneObject& toggle) { return toggle.name == "TextToSpeechToggle"; }
std::string MuteKey(const SceneObject& toggle) { return "mute" + Chars::ReplaceAll(toggle.name, "Toggle", ""); }

// Differs from IsAutoReadOn in the spelling app, because its questions are read aloud to children of any age.
bool AreQuestionsReadAloud() {
  const bool isOnByDefault = IsLearningToRead() || BuildSettings::IsCurrentProduct(Constants::SPELL);
  return State::GetJsonProperty(StateKeys::autoRead, isOnByDefault);
}

bool IsOn(const SceneObject& toggle) {
  if (IsReadAloudToggle(toggle)) return AreQuestionsReadAloud();
  const bool isMuted = State::GetJsonProperty(MuteKey(toggle), productSection, false);
  return !isMuted;
}

}  // namespace accessibility

void Accessibility::OnShow() {
  InitValues();
  overlayPopup->SetActive(false);
  scrollView->SetEnabled(true);
}

void Accessibility::OnHide() {
  overlayPopup->SetActive(false);
  scrollView->SetEnabled(false);
}

void Accessibility::InitValues() {
  overlaySelection->InitSelectionButton();
  const bool alwaysReadsAloud = BuildSettings::IsCurrentProduct(Constants::SPELL);
  textToSpeechRow->SetActive(!alwaysReadsAloud && ILocalizationManager::HasVoice());
  InitChallenges();
  InitTimer();
  for (const Ref<Toggle>& toggle : toggleButtons) toggle->SetOn(accessibility::IsOn(*toggle->object));
}

// --- Switches

void Accessibility::InitChallenges() {
  seasonalChallengeRow->SetActive(BadgeManager::CorrectLocaleForChallenge());
  std::string name = UserManager::DisplayName();
  if (name.empty()) name = EscapeMarks(StoredSettings::GetText("ChildFirstName"));
  seasonalChallengeTooltip->SetText(Format(Terms::messageSeasonalChallenge(), name));
  seasonalChallengeToggle->SetOn(CurrentStateManager::GetJsonProperty(StateKeys::challengeMessaging, true));
}

void Accessibility::SaveToggleValue(Ref<SceneObject> toggle) {
  using namespace accessibility;
  const bool on = toggle->Get<Toggle>()->IsOn();
  if (IsReadAloudToggle(*toggle)) State::SetJsonProperty(StateKeys::autoRead, on);
  else State::SetJsonProperty(MuteKey(*toggle), !on, productSection);
  UserManager::SaveStudentSoon();
}

void Accessibility::SaveChallengeMessagingValue() {
  CurrentStateManager::SetJsonProperty(StateKeys::challengeMessaging, seasonalChallengeToggle->IsOn());
  UserManager::SaveStudentSoon();
}

// --- The timer of the product's game

void Accessibility::InitTimer() {
  const bool isMaths = BuildSettings::IsCurrentProduct(Constants::MATHS);
  const bool isTables = BuildSettings::IsCurrentProduct(Constants::TABLES);
  timerRow->SetActive(isMaths || isTables);
  timerDropdown->SetOptions({});
  timerDropdown->onChange.RemoveAllListeners();
  if (isTables) InitSixtySecondTimer();
  if (isMaths) InitMonkeyManiaTimer();
}

void Accessibility::InitSixtySecondTimer() {
  timerLabel->SetText(Terms::labelSixtySecondChallenge());
  Util::LoadSpriteToImage("settings/stopwatch", timerPicture);
  const int chosen = CurrentStateManager::GetJsonProperty(StateKeys::fuseLength, StateKeys::maxFuseLength);
  FillTimerDropdown({.first = StateKeys::minFuseLength, .last = StateKeys::maxFuseLength, .step = 1}, chosen);
  timerDropdown->onChange.Add(this, [this](int) { SaveSixtySecondTime(); });
}

void Accessibility::InitMonkeyManiaTimer() {
  using namespace accessibility;
  timerLabel->SetText(Terms::monkeyGame());
  const int chosen = State::GetJsonProperty(StateKeys::monkeyManiaTime, StateKeys::defaultMonkeyManiaTime);
  FillTimerDropdown({.first = minMonkeyTime, .last = maxMonkeyTime, .step = monkeyTimeStep}, chosen);

  timerDropdown->AddOption({Terms::labelNoTimeLimit(), {}});
  const int lastIndex = int(timerDropdown->Options().size()) - 1;
  const bool hasLimit = State::GetJsonProperty(StateKeys::monkeyManiaTimerEnabled, true);
  if (!hasLimit) timerDropdown->SetChosen(lastIndex);
  timerDropdown->onChange.Add(this, [this](int) { SaveMonkeyManiaTime(); });
}

void Accessibility::FillTimerDropdown(TimeRange times, int chosen) {
  for (int seconds = times.first; seconds <= times.last; seconds += times.step) {
    const std::string label = Format(Terms::labelXSeconds(), std::to_string(seconds));
    timerDropdown->AddOption({label, {}});
  }
  const int chosenIndex = (std::clamp(chosen, times.first, times.last) - times.first) / times.step;
  timerDropdown->SetChosen(chosenIndex);
}

void Accessibility::SaveSixtySecondTime() {
  CurrentStateManager::SetJsonProperty(StateKeys::fuseLength, StateKeys::minFuseLength + timerDropdown->Chosen());
  UserManager::SaveStudentSoon();
}

void Accessibility::SaveMonkeyManiaTime() {
  using namespace accessibility;
  const int noLimitIndex = int(timerDropdown->Options().size()) - 1;  // the last option
  const bool hasLimit = timerDropdown->Chosen() != noLimitIndex;
  const int seconds = minMonkeyTime + timerDropdown->Chosen() * monkeyTimeStep;
  if (hasLimit) State::SetJsonProperty(StateKeys::monkeyManiaTime, seconds);
  State::SetJsonProperty(StateKeys::monkeyManiaTimerEnabled, hasLimit);
  UserManager::SaveStudentSoon();
}
