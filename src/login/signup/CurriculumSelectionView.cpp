#include "login/signup/CurriculumSelectionView.h"

#include <algorithm>
#include <optional>

#include "core/helpers/StringExtensions.h"
#include "engine/objects/Stage.h"
#include "engine/storage/StoredSettings.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/ILocalizationManager.h"
#include "login/Guest.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(CurriculumSelectionView)

// In the order of the list. The names shown are the terms curriculumEng, curriculumSco…
const std::vector<std::string> CurriculumSelectionView::countryCodes = {"eng", "sco", "wal", "ni",  "usa", "roi", "esp",
                                                                        "aus", "br",  "can", "chn", "col", "dom", "leb",
                                                                        "nz",  "nig", "sng", "saf", "eur", "oth"};

void CurriculumSelectionView::Initialise() {
  SignUpListView::Initialise();
  std::vector<DropDownOption> options;
  for (const std::string& code : countryCodes)
    options.push_back({ILocalizationManager::GetTranslation("curriculum" + FirstToUpper(code)), {}});
  dropdown->SetOptions(options);
  dropdown->onChange.Add(this, [this](int chosen) { selectedCountryCode = countryCodes[chosen]; });
}

// Returns the curriculum that most children with this region or language follow.
static std::string LikelyCurriculum() {
  const std::string language = ILocalizationManager::CurrentLanguage();
  const bool isEnglish = language.starts_with("en");
  if (isEnglish) return CurrentStateManager::UserRegion() == Constants::Region::US ? "usa" : "eng";

  const auto& codes = CurriculumSelectionView::countryCodes;
  const auto found = std::ranges::find(codes, language, ILocalizationManager::LocaleForCountryCode);
  return found == codes.end() ? "eng" : *found;
}

// Preselects the likely curriculum, whatever the child had before.
void CurriculumSelectionView::Show() {
  SignUpView::Show();
  selectedCountryCode = LikelyCurriculum();
  const auto selected = std::ranges::find(countryCodes, selectedCountryCode);
  dropdown->SetChosen(int(selected - countryCodes.begin()));
}

void CurriculumSelectionView::NextButtonOnClick() {
  SignUpView::NextButtonOnClick();
  if (UserManager::student) {  // there's already a child, so no guest is needed
    CurrentStateManager::SetJsonProperty(StateKeys::countryCode, selectedCountryCode);
    RefreshMainMenu();
    return ShowNextViewIfRequired();
  }

  StoredSettings::SetText("ChildCurriculum", selectedCountryCode);
  if (UserManager::parent) {
    Guest::Create(selectedCountryCode, UserManager::parent->family_id);
    ShowNextViewIfRequired();
  } else {
    BeginAsGuest();
  }
}

// In a browser, the translations may have to be downloaded first, so this shows the loading overlay.
static Task<void> ApplyChosenLanguage() {
  const Task<void> texts = ILocalizationManager::SetLocaleForCurrentUserAsync();
  std::optional<ScopedLoadingOverlay> cover;
  if (texts.IsRunning()) cover.emplace();
  co_await texts;
}

// Reloads the view behind this page, because its language and exercises were chosen for a child without a curriculum.
Task<void> CurriculumSelectionView::RefreshMainMenu() {
  const auto menu = Stage::Scene().GetInSubtree<MainMenuNavigation>(true);
  if (!menu) co_return;
  co_await ApplyChosenLanguage();
  menu->RefreshCurrentView();
}

// Lets the child use the app straight away. The other sign-up steps follow when they're needed.
Task<void> CurriculumSelectionView::BeginAsGuest() {
  Guest::Create(selectedCountryCode);
  Hide();
  co_await ApplyChosenLanguage();
  StoredSettings::SetText("FirstTimeLoadingLearningZone", "true");
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "Login"});
}
