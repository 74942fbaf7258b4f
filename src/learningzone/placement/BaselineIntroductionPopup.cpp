#include "learningzone/placement/BaselineIntroductionPopup.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "flow/overlays/ProductLogo.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Voices.h"
#include "login/parts/AvatarMessageManager.h"
#include "login/signup/SignUpManager.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(BaselineIntroductionPopup)

// Returns "< 10", "10-19" … "50-59" or "60+".
static std::string RangeOf(int64_t seconds) {
  if (seconds < 10) return "< 10";
  if (seconds > 59) return "60+";
  return fmt::format("{0}0-{0}9", seconds / 10);
}

void LogReadingTime(const std::string& buttonPressed, int64_t unixTimeStampOnOpen) {
  const bool hasContinued = buttonPressed == "ok";
  const char* event = hasContinued ? "baseline_modal_lets_go_button_press" : "baseline_modal_close_button_press";
  AnalyticsManager::LogEvent(event, "time_taken", RangeOf(Days::Now() - unixTimeStampOnOpen));
}

void ExplainPlacementAloud(AudioSource& source) {
  const bool isTables = BuildSettings::IsCurrentProduct(Constants::TABLES);
  const std::string name = isTables ? "TTS/AssessmentExplanationTables" : "TTS/AssessmentExplanationMathsEnglishSpell";
  const Clip clip = Util::LoadAudioClip(LocalizedClipName(ILocalizationManager::CurrentLanguage(), name));
  if (!clip) return;
  source.Stop();
  source.clip = clip;
  source.Play();
  ProductLogo::AnimateTalkingWith(&source);
}

bool MustSignUpBeforePlacement() {
  const bool isStepMissing = SignUpManager::Instance && SignUpManager::Instance->ViewIsRequired();
  const bool isOnline = NetworkManager::Instance && NetworkManager::Instance->internetIsAvailable;
  return isStepMissing && isOnline;
}

void BaselineIntroductionPopup::ShowPopup(Content showing) {
  auto begin = [this, onBegin = showing.primaryButtonOnClick] {
    if (MustSignUpBeforePlacement()) SignUpManager::Instance->ShowNextViewIfRequired();
    else onBegin.Call();
    RecordTimeToReadPopup("ok");
  };
  showing.primaryButtonOnClick = {this, begin};
  showing.closeButtonOnClick = {this, [this] { RecordTimeToReadPopup("close"); }};
  if (!showing.message) {
    const std::string product = FirstToUpper(CurrentStateManager::GetProduct());
    showing.message = ILocalizationManager::GetTranslation("labelAssessmentExplanation" + product);
  }

  unixTimeStampOnOpen = Days::Now();
  AnalyticsManager::LogEvent("baseline_explanation_seen");
  readAloudButton->SetActive(ILocalizationManager::HasVoice());
  GenericPopup::ShowPopup(std::move(showing));
}

void BaselineIntroductionPopup::PlayAssessmentAudio() { ExplainPlacementAloud(*audioSource); }

void BaselineIntroductionPopup::ClosePopup(bool animate) {
  GenericPopup::ClosePopup(animate);
  if (AvatarMessageManager::Instance) AvatarMessageManager::Instance->Hide(true);
}

void BaselineIntroductionPopup::RecordTimeToReadPopup(const std::string& buttonPressed) {
  LogReadingTime(buttonPressed, unixTimeStampOnOpen);
}
