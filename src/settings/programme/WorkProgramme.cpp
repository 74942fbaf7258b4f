#include "settings/programme/WorkProgramme.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "data/QuestionDAO.h"
#include "data/StudentDAO.h"
#include "engine/storage/PersistentStorage.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/ui/Layout.h"
#include "flow/AppDelegate.h"
#include "flow/menu/MainMenuNavigation.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "localisation/terms/settings.h"
#include "network/NetworkManager.h"
#include "settings/Dashboards.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(WorkProgramme)

namespace programme {

using State = CurrentStateManager;

struct Mode {
  std::string name;
  bool canRecalibrate = true;
};

static constexpr auto isMastered = [](const auto& table) { return table.second.Get("mastered", false); };

Mode TablesMode() {
  constexpr size_t tableCount = 12;
  const Json tables = State::GetJsonProperty(StateKeys::timesTablesData);
  const bool areAllRated = tables.IsObject() && tables.Size() >= tableCount;
  if (!areAllRated) return {Terms::titleSelfAssessment(), /*canRecalibrate=*/false};
  const bool areAllMastered = std::ranges::all_of(tables.Members(), isMastered);
  return {areAllMastered ? Terms::labelModeMastered() : Terms::labelModeNormal()};
}

Mode CurrentMode() {
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) return TablesMode();
  if (State::GetJsonProperty(StateKeys::appCompletionMessageShown)) return {Terms::labelModeRevision()};
  if (State::IsAssessmentDone()) return {Terms::labelModeNormal()};
  return {Terms::labelModeCalibration(), /*canRecalibrate=*/false};
}

}  // namespace programme

void WorkProgramme::OnShow() {
  using namespace programme;
  const bool isTables = BuildSettings::IsCurrentProduct(Constants::TABLES);
  SetQuestionSchedulingMode();
  countrySelection->InitialiseSelectionButton();
  countrySelectionPopup->SetActive(false);
  tablesSelectionModal->ClosePopup(/*animate=*/false);
  restrictedTablesField->SetActive(isTables && State::IsAssessmentDone());

  const std::string& product = Constants::productStrings.at(BuildSettings::Instance->productId);
  const std::string healthyLimit = std::to_string(Constants::dailyHealthyUsageStarLimit);
  modeTooltip->SetText(isTables ? Terms::messageAppModeTooltipTables()
                                : Format(Terms::messageAppModeTooltip(), product));
  healthyUsageTooltip->SetText(Format(Terms::settingsInfoHealthyUsageLimit(), healthyLimit));

  questionDatabaseField->SetActive(UserManager::HasAccount());  // the backend only sends questions to accounts
  healthyUsageField->SetOn(State::GetJsonProperty(StateKeys::healthyUsageEnabled, true));
  ToggleHealthyUsage();  // stores the default if nothing is stored yet
  UpdateSyncIcons();
}

void WorkProgramme::SetQuestionSchedulingMode() {
  const programme::Mode mode = programme::CurrentMode();
  modeText->SetText(mode.name);

  // Only the tables app recalibrates here. The others open a dashboard, which needs an account.
  const bool recalibratesHere = BuildSettings::IsCurrentProduct(Constants::TABLES);
  recalibrateButton->SetActive(mode.canRecalibrate && (recalibratesHere || UserManager::HasAccount()));
  recalibrateLabel->SetText(recalibratesHere ? Terms::labelSettingsRecalibrateTables()
                                             : Terms::messageOpenRespectiveDashboard());
}

// --- Changes

static void StoreCurriculum(const std::string& code) {
  CurrentStateManager::SetJsonProperty(StateKeys::countryCode, code);
  const int64_t lastChange = CurrentStateManager::GetJsonProperty(StateKeys::countryCodeTimestamp);
  // The latest choice wins, so this one has to be later, even if the clock was ahead last time.
  const int64_t thisChange = std::max(Days::Now(), lastChange + 1);
  CurrentStateManager::SetJsonProperty(StateKeys::countryCodeTimestamp, thisChange);

  // Remember the curriculum for the family's next child. In a class, it may only be right for this pupil.
  if (UserManager::NoSchool()) StoredSettings::SetText("ChildCurriculum", code);
  if (UserManager::student) UserManager::student->country_code = code;
}

Task<void> WorkProgramme::SaveCurriculum() {
  StoreCurriculum(countrySelection->currentCountryCode);
  QuestionDAO::Instance->ClearCache();  // it contains the ages of the old curriculum
  learningZone->loaded = false;
  SaveStudent();

  ScopedLoadingOverlay cover;
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  OnShow();
  UpdateLayouts();
}

// Callers don't wait for this, because the icons show the result.
Task<void> WorkProgramme::SaveStudent() {
  co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();
  UpdateSyncIcons();
}

Task<void> WorkProgramme::UpdateLayouts() {
  co_await NextFrame();
  LayoutNow(*questionDatabaseField);
}

void WorkProgramme::ToggleHealthyUsage() {
  CurrentStateManager::SetJsonProperty(StateKeys::healthyUsageEnabled, healthyUsageField->IsOn());
  UserManager::SaveStudentSoon();
  // Update the menu, because this limit may have locked the games.
  if (auto menu = object->GetInParents<MainMenuNavigation>()) menu->RefreshLockStatusOfButtons();
}

void WorkProgramme::RecalibrateButtonOnClick() {
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) return OpenTablesCalibration();
  const bool isTeacher = UserManager::NoParent() || NetworkManager::Instance->verifiedBy == "teacher";
  Util::OpenURL(isTeacher ? Dashboards::TeacherLoginUrl() : Dashboards::ParentLoginUrl());
}

// Warns before mastered tables are lost. An adult who only wants to make one table easier wouldn't expect that.
void WorkProgramme::OpenTablesCalibration() {
  const Callback<> rateTables = {this, [this] { tablesCalibrationPopup->Show(/*recalibration=*/true); }};
  const Json tables = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData);
  const bool hasMasteredAny = std::ranges::any_of(tables.Members(), programme::isMastered);
  if (!hasMasteredAny) return rateTables.Call();
  yesOrNoPopup->ShowPopup({.message = Terms::messageMasteredTablesStartAgain(),
                           .title = Terms::labelAreYouSure(),
                           .yesButtonOnClick = {rateTables}});
}

void WorkProgramme::UpdateQuestionDatabaseButtonOnClick() {
  auto update = [this] { updateDatabase->UpdateQuestionsAndConcepts(/*showPopupOnComplete=*/true); };
  yesOrNoPopup->ShowPopup({.message = Terms::messageUpdateQuestionDatabase(),
                           .title = Terms::labelAreYouSure(),
                           .yesButtonOnClick = {{this, update}}});
}

// --- Sync status

void WorkProgramme::UpdateSyncIcons() {
  const bool hasAccount = UserManager::HasAccount();
  serverSyncIcon->object->Parent()->SetActive(hasAccount);  // a guest's work stays on the device
  syncButton->object->SetActive(hasAccount);

  auto showStatus = [this](Image& icon, bool isSaved) {
    icon.SetPicture(isSaved ? successfulSyncSprite : unsuccessfulSyncSprite);
    icon.SetColor(isSaved ? successfulSyncColor : unsuccessfulSyncColor);
  };
  const bool isSavedOnServer = NetworkManager::Instance->progressSavedOnServer;
  const bool isSavedOnDevice = StudentDAO::Instance->progressSavedOnDevice && !IsStorageFull();
  showStatus(*serverSyncIcon, isSavedOnServer);
  showStatus(*deviceSyncIcon, isSavedOnDevice);
  syncButton->SetInteractable(!isSavedOnServer);
}

void WorkProgramme::SyncInformationOnClick() {
  connectivityPopup->ShowPopup({.title = Terms::titleNotSavedOnline(),
                                .message = Terms::messageNotSavedOnline(),
                                .okButtonText = Terms::buttonTrySavingAgain(),
                                .okButtonOnClick = {this, [this] { RetrySyncOnClick(); }},
                                .dismissOnOk = false,
                                .showCloseButton = true});
}

Task<void> WorkProgramme::RetrySyncOnClick() {
  {
    ScopedLoadingOverlay cover;
    co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();
  }
  // Wait until the overlay has gone, so that the adult sees the icons change.
  co_await Until(LoadingIndicator::IsHidden);
  UpdateSyncIcons();
  connectivityPopup->ClosePopup();
}
