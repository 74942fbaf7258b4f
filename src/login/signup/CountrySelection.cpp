#include "login/signup/CountrySelection.h"

#include "core/Constants.h"
#include "core/Util.h"
#include "engine/storage/StoredSettings.h"
#include "localisation/ILocalizationManager.h"
#include "login/Guest.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(CountrySelection)

void CountrySelection::InitialiseSelectionButton() {
  UpdateCountryFieldTextAndImage(CurrentStateManager::GetJsonProperty(StateKeys::countryCode, "eng"));
}

void CountrySelection::UpdateCountryFieldTextAndImage(const std::string& countryCode) {
  currentCountryCode = countryCode;
  const auto country = Constants::countryCodeAndName.find(countryCode);
  if (country == Constants::countryCodeAndName.end()) return;
  countryField->SetText(ILocalizationManager::GetTranslation("labelCountry" + country->second));
  if (countryFieldImage) Util::LoadSpriteToImage("flag_" + countryCode, countryFieldImage);
}

void CountrySelection::ShowPopup() { object->SetActive(true); }
void CountrySelection::HidePopup() { object->SetActive(false); }

void CountrySelection::SaveStudentDetails(const std::string& countryCode) {
  StoredSettings::SetText("ChildCurriculum", countryCode);
  if (UserManager::parent) return SaveStudentDetailsExistingParent(countryCode);
  Guest::Create(countryCode);
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "Login"});
}

void CountrySelection::SaveStudentDetailsExistingParent(const std::string& countryCode) {
  Guest::Create(countryCode, UserManager::parent->family_id);
  HidePopup();
  if (createChildProfileModal) createChildProfileModal->Show();
}
