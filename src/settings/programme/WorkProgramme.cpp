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
  const Json tables = State::GetJsonProperty(StateKeys::timesTablesData);
  if (!tables.IsObject() || tables.Size() < 12) return {Terms::titleSelfAssessment(), false};
  return {std::ranges::all_of(tables.Members(), isMastered) ? Terms::labelModeMastered() : Terms::labelModeNormal()};
}

Mode CurrentMode() {
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) return TablesMode();
  if (State::GetJsonProperty(StateKeys::appCompletionMessageShown)) return {Terms::labelModeRevision()};
  if (State::IsAssessmentDone()) return {Terms::labelModeNormal()};
  return {Terms::labelModeCalibration(), false};
}

}  // namespace programme

void WorkProgramme::OnShow() {
  using namespace programme;
  SetQuestionSchedulingMode();
  countrySelection->InitialiseSelectionButton();
  countrySelectionPopup->SetActive(false);
  tablesSelectionModal->ClosePopup(false);
  restrictedTablesField->SetActive(BuildSettings::IsCurrentProduct(Constants::TABLES) && State::IsAssessmentDone());
  const std::string& product = Constants::productStrings.at(BuildSettings::Instance->productId);
  modeTooltip->SetText(BuildSettings::IsCurrentProduct(Constants::TABLES)
                           ? Terms::messageAppModeTooltipTables()
                           : Format(Terms::messageAppModeTooltip(), product));
  healthyUsageTooltip->SetText(
      Format(Terms::settingsInfoHealthyUsageLimit(), std::to_string(Constants::dailyHealthyUsageStarLimit)));
  questionDatabaseField->SetActive(UserManager::HasAccount());  // the backend only sends questions to accounts
  healthyUsageField->SetOn(State::GetJsonProperty(StateKeys::healthyUsageEnabled, true));
  ToggleHealthyUsage();
  UpdateSyncIcons();
}

void WorkProgramme::SetQuestionSchedulingMode() {
  const programme::Mode mode = programme::CurrentMode();
  modeText->SetText(mode.name);
  const bool isTables =
      BuildSettings::IsCurrentProduct(Constants::TABLES);  // the other apps recalibrate on a dashboard
  recalibrateButton->SetActive(mode.canRecalibrate && (isTables || UserManager::HasAccount()));
  recalibrateLabel->SetText(isTables ? Terms::labelSettingsRecalibrateTables()
                                     : Terms::messageOpenRespectiveDashboard());
}

// --- Changes

Task<void> WorkProgramme::SaveCurriculum() {
  const std::string code = countrySelection->currentCountryCode;
  CurrentStateManager::SetJsonProperty(StateKeys::countryCode, code);
  const int64_t lastChange = CurrentStateManager::GetJsonProperty(StateKeys::countryCodeTimestamp);
  CurrentStateManager::SetJsonProperty(StateKeys::countryCodeTimestamp, std::max(Days::Now(), lastChange + 1));
  // Remember the curriculum for the family's next child. In a class, it may only be right for this pupil.
  if (UserManager::NoSchool()) StoredSettings::SetText("ChildCurriculum", code);
  if (UserManager::student) UserManager::student->country_code = code;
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
  const Callback<> rate = {this, [this] { tablesCalibrationPopup->Show(true); }};
  const Json tables = CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData);
  if (std::ranges::none_of(tables.Members(), programme::isMastered)) return rate.Call();
  yesOrNoPopup->ShowPopup({.message = Terms::messageMasteredTablesStartAgain(),
                           .title = Terms::labelAreYouSure(),
                           .yesButtonOnClick = {rate}});
}

void WorkProgramme::UpdateQuestionDatabaseButtonOnClick() {
  yesOrNoPopup->ShowPopup({.message = Terms::messageUpdateQuestionDatabase(),
                           .title = Terms::labelAreYouSure(),
                           .yesButtonOnClick = {{this, [this] { updateDatabase->UpdateQuestionsAndConcepts(true); }}}});
}

// --- Sync status

void WorkProgramme::UpdateSyncIcons() {
  serverSyncIcon->object->Parent()->SetActive(UserManager::HasAccount());  // a guest's work stays on the device
  syncButton->object->SetActive(UserManager::HasAccount());
  auto show = [this](Image& icon, bool isSaved) {
    icon.SetPicture(isSaved ? successfulSyncSprite : unsuccessfulSyncSprite);
    icon.SetColor(isSaved ? successfulSyncColor : unsuccessfulSyncColor);
  };
  show(*serverSyncIcon, NetworkManager::Instance->progressSavedOnServer);
  show(*deviceSyncIcon, StudentDAO::Instance->progressSavedOnDevice && !IsStorageFull());
  syncButton->SetInteractable(!NetworkManager::Instance->progressSavedOnServer);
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
  co_await Until([] { return !LoadingIndicator::Instance || !LoadingIndicator::Instance->IsShowing(); });
  UpdateSyncIcons();
  connectivityPopup->ClosePopup();
}
