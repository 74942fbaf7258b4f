#include "settings/About.h"

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/storage/StoredSettings.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(About)
COMPONENT(Hyperlink)
COMPONENT(InitPlayerPreferences)

void About::OnShow() {
  productText->SetText(Util::GetProductNameFromID(Util::thisProduct, CurrentStateManager::UserRegion()));
  applicationVersionText->SetText(Util::GetCurrentAppVersion());
  links->SetActive(UserManager::HasAccount());  // a guest can't reach these pages
}

void Hyperlink::OpenUrl() {
  using namespace Constants;
  const bool inUS = CurrentStateManager::UserRegion() == Region::US;
  if (url == "privacyPolicyUrl") Util::OpenURL(inUS ? privacyPolicyUrlUS() : privacyPolicyUrl());
  else if (url == "termsAndConditionsUrl") Util::OpenURL(inUS ? termsAndConditionsUrlUS() : termsAndConditionsUrl());
  else Util::OpenURL(url);
}

void InitPlayerPreferences::Start() { questionTesterButton->SetActive(BuildSettings::Instance->isDevelopmentEnabled); }

void InitPlayerPreferences::Init() {
  constexpr int on = 1;
  if (!UserManager::student) return;
  for (const char* setting : {"sounds", "music", "textToSpeech"}) {
    const std::string key = std::to_string(UserManager::student->id) + setting;
    if (!StoredSettings::Has(key)) StoredSettings::SetNumber(key, on);
  }
}

void InitPlayerPreferences::LoadQuestiontester() { SceneParameters::LoadScene("MainMenu"); }
