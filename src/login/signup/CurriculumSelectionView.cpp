#include "login/signup/CurriculumSelectionView.h"

#include <algorithm>

#include "engine/objects/Stage.h"
#include "engine/storage/StoredSettings.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/ILocalizationManager.h"
#include "login/Guest.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(CurriculumSelectionView)

const CurriculumSelectionView::CountryList CurriculumSelectionView::countriesAndCountryCodes = {
    {"English National Curriculum", "eng"},
    {"Scottish Curriculum for Excellence", "sco"},
    {"Curriculum for Wales", "wal"},
    {"Northern Ireland Curriculum", "ni"},
    {"US Common Core State Standards", "usa"},
    {"Irish curriculum", "roi"},
    {"Spanish National Curriculum", "esp"},
    {"Australian curriculum", "aus"},
    {"Brazilian curriculum", "br"},
    {"Canadian curriculum", "can"},
    {"Chinese national curriculum", "chn"},
    {"Colombian curriculum", "col"},
    {"Dominican Republic curriculum", "dom"},
    {"Lebanese curriculum", "leb"},
    {"New Zealand curriculum", "nz"},
    {"Nigerian curriculum", "nig"},
    {"Singapore curriculum", "sng"},
    {"South African curriculum", "saf"},
    {"Other (Europe) curriculum", "eur"},
    {"Other (non-Europe) curriculum", "oth"}};

void CurriculumSelectionView::Initialise() {
  ChoiceView::Initialise();
  std::vector<DropDownOption> options;
  for (const auto& [name, code] : countriesAndCountryCodes) options.push_back({name, {}});
  dropdown->SetOptions(options);
  dropdown->onChange.Add(this, [this](int chosen) { selectedCountryCode = countriesAndCountryCodes[chosen].second; });
}

// Opens with what most children of the region follow, whatever the child had before.
void CurriculumSelectionView::Show() {
  SignUpView::Show();
  selectedCountryCode = CurrentStateManager::UserRegion() == Constants::Region::US ? "usa" : "eng";
  const auto found = std::ranges::find(countriesAndCountryCodes, selectedCountryCode,
                                       [](const auto& country) { return country.second; });
  dropdown->SetChosen(int(found - countriesAndCountryCodes.begin()));
}

void CurriculumSelectionView::NextButtonOnClick() {
  SignUpView::NextButtonOnClick();
  if (UserManager::student) {
    CurrentStateManager::SetJsonProperty(StateKeys::countryCode, selectedCountryCode);
    RenewMenu();
    return ShowNextViewIfRequired();
  }
  StoredSettings::SetText("ChildCurriculum", selectedCountryCode);
  if (UserManager::parent) {
    Guest::Create(selectedCountryCode, UserManager::parent->family_id);
    return ShowNextViewIfRequired();
  }
  BeginAsGuest();
}

// What lies behind the page was made for a child without a curriculum: its language, its exercises.
Task<void> CurriculumSelectionView::RenewMenu() {
  const auto menu = Stage::Scene().GetBelow<MainMenuNavigation>(true);
  if (!menu) co_return;
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  menu->RefreshCurrentView();
}

// The child uses the app at once; the other steps come when they are needed.
Task<void> CurriculumSelectionView::BeginAsGuest() {
  Guest::Create(selectedCountryCode);
  Hide();
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  StoredSettings::SetText("FirstTimeLoadingLearningZone", "true");
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "Login"});
}
