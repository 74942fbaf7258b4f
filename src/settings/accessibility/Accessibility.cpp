#include "settings/accessibility/Accessibility.h"

#include <algorithm>

#include "badges/BadgeManager.h"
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

bool IsOn(const SceneObject& toggle) {
  if (!IsReadAloudToggle(toggle)) return !State::GetJsonProperty(MuteKey(toggle), "versioned", false);
  return State::GetJsonProperty(StateKeys::autoRead,
                                BuildSettings::IsCurrentProduct(Constants::SPELL) || State::GetActualAge() < 9);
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
  // The spelling app always reads its words aloud.
  textToSpeechRow->SetActive(!BuildSettings::IsCurrentProduct(Constants::SPELL) && ILocalizationManager::HasVoice());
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
  else State::SetJsonProperty(MuteKey(*toggle), !on, "versioned");
  UserManager::SaveStudentSoon();
}

void Accessibility::SaveChallengeMessagingValue() {
  CurrentStateManager::SetJsonProperty(StateKeys::challengeMessaging, seasonalChallengeToggle->IsOn());
  UserManager::SaveStudentSoon();
}

// --- The timer of the product's game

void Accessibility::InitTimer() {
  using namespace accessibility;
  timerRow->SetActive(BuildSettings::IsCurrentProduct(Constants::MATHS) ||
                      BuildSettings::IsCurrentProduct(Constants::TABLES));
  timerDropdown->SetOptions({});
  timerDropdown->onChange.RemoveAllListeners();
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) {
    timerLabel->SetText(Terms::labelSixtySecondChallenge());
    Util::LoadSpriteToImage("settings/stopwatch", timerPicture);
    FillTimerDropdown(StateKeys::minFuseLength, StateKeys::maxFuseLength, 1,
                      State::GetJsonProperty(StateKeys::fuseLength, StateKeys::maxFuseLength));
    timerDropdown->onChange.Add(this, [this](int) { SaveSixtySecondTime(); });
  } else if (BuildSettings::IsCurrentProduct(Constants::MATHS)) {
    timerLabel->SetText(Terms::monkeyGame());
    FillTimerDropdown(minMonkeyTime, maxMonkeyTime, monkeyTimeStep,
                      State::GetJsonProperty(StateKeys::monkeyManiaTime, StateKeys::defaultMonkeyManiaTime));
    timerDropdown->AddOption({Terms::labelNoTimeLimit(), {}});
    if (!State::GetJsonProperty(StateKeys::monkeyManiaTimerEnabled, true))
      timerDropdown->SetChosen(int(timerDropdown->Options().size()) - 1);
    timerDropdown->onChange.Add(this, [this](int) { SaveMonkeyManiaTime(); });
  }
}

void Accessibility::FillTimerDropdown(int first, int last, int step, int chosen) {
  for (int seconds = first; seconds <= last; seconds += step)
    timerDropdown->AddOption({Format(Terms::labelXSeconds(), std::to_string(seconds)), {}});
  timerDropdown->SetChosen((std::clamp(chosen, first, last) - first) / step);
}

void Accessibility::SaveSixtySecondTime() {
  CurrentStateManager::SetJsonProperty(StateKeys::fuseLength, StateKeys::minFuseLength + timerDropdown->Chosen());
  UserManager::SaveStudentSoon();
}

void Accessibility::SaveMonkeyManiaTime() {
  using namespace accessibility;
  const int seconds = minMonkeyTime + timerDropdown->Chosen() * monkeyTimeStep;
  const bool hasLimit = seconds <= maxMonkeyTime;
  if (hasLimit) State::SetJsonProperty(StateKeys::monkeyManiaTime, seconds);
  State::SetJsonProperty(StateKeys::monkeyManiaTimerEnabled, hasLimit);
  UserManager::SaveStudentSoon();
}
