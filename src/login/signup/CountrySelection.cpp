#include "login/signup/CountrySelection.h"

#include <algorithm>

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

void CountrySelection::ShowPopup() {
  if (!popup) return;
  MakeRows();
  MarkChosenRow();
  popup->SetActive(true);
}

void CountrySelection::HidePopup() {
  if (popup) popup->SetActive(false);
  InitialiseSelectionButton();
}

struct ListedCountry {
  std::string name, code;
};

static std::vector<ListedCountry> CountriesInAlphabeticalOrder() {
  std::vector<ListedCountry> countries;
  for (const auto& [code, name] : Constants::countryCodeAndName)
    countries.push_back({ILocalizationManager::GetTranslation("labelCountry" + name), code});
  auto isBefore = [](const std::string& a, const std::string& b) {
    return ILocalizationManager::CurrentCulture().Compare(a, b) < 0;
  };
  std::ranges::sort(countries, isBefore, &ListedCountry::name);
  return countries;
}

// Rebuilds the rows each time, because their names and order depend on the language.
void CountrySelection::MakeRows() {
  for (const Ref<SceneObject>& oldRow : countries->Children()) Destroy(oldRow);
  for (const auto& [name, code] : CountriesInAlphabeticalOrder()) {
    const Ref<SceneObject> row = Instantiate(rowTemplate, countries.Get());
    row->name = code;
    row->Find("label")->Get<Text>()->SetText(name);
    Util::LoadSpriteToImage("flag_" + code, row->Find("flag")->Get<Image>());
    row->Get<Button>()->onClick.Add(this, [this, code] {
      UpdateCountryFieldTextAndImage(code);
      MarkChosenRow();
    });
  }
}

void CountrySelection::MarkChosenRow() {
  for (const Ref<SceneObject>& row : countries->Children())
    row->Find("mark")->SetActive(row->name == currentCountryCode);
}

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
