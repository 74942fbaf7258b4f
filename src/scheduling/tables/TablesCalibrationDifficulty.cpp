#include "scheduling/tables/TablesCalibrationDifficulty.h"

#include <algorithm>

#include "core/Util.h"
#include "data/StudentDAO.h"
#include "engine/input/Pointer.h"
#include "engine/values/Clock.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/KeptAchievements.h"

COMPONENT(TablesCalibrationSelector)
COMPONENT(TablesCalibrationDifficulty)

// --- One table

void TablesCalibrationSelector::Awake() {
  for (const Ref<CTAButton>& option : {easyButton, okButton, trickyButton})
    option->button->onClick.Add(this, [=, this] { SelectOption(option); });
}

void TablesCalibrationSelector::Start() { ResetSelector(); }

void TablesCalibrationSelector::SelectOption(const Ref<CTAButton>& option) {
  Setting = option->object->name;
  for (const Ref<CTAButton>& button : {easyButton, okButton, trickyButton}) {
    const bool isChosen = button == option;
    button->Initialise(button->label->GetText(), CTAButton::ButtonIcon::None, CTAButton::ButtonIcon::None,
                       isChosen ? CTAButton::ColourTheme::Blue : CTAButton::ColourTheme::White, !isChosen);
    if (object->IsActive()) button->SetPressState(isChosen);
  }
}

void TablesCalibrationSelector::ResetSelector() {
  SelectOption(okButton);
  tablesText->SetText(Format(Terms::labelXTable(), timesTable));
}

// --- All tables

void TablesCalibrationDifficulty::ResetCalibrationSelectors() {
  for (const Ref<TablesCalibrationSelector>& selector : tablesSelectors) selector->ResetSelector();
}

void TablesCalibrationDifficulty::Show(bool recalibration) {
  this->recalibration = recalibration;
  ResetCalibrationSelectors();
  horizontalScrollSnap->SetEnabled(false);
  ShowPopup({.title = recalibration ? Terms::titleRateTimesTables() : Terms::titleHowDoesYourChildFindTimesTable(),
             .primaryLabel = Terms::labelConfirm(),
             .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
             .primaryButtonOnClick = {this, [this] { ConfirmPressed(); }},
             .animationEndCallback = {this,
                                      [this] {
                                        horizontalScrollSnap->SetEnabled(true);
                                        horizontalScrollSnap->GoToPage(0, false);
                                      }},
             .keepOpenOnPress = true});
  primaryButton->object->SetActive(false);
  Log("calibration_open");
}

void TablesCalibrationDifficulty::PageChanged() {
  if (!horizontalScrollSnap->IsEnabled()) return;
  const int page = horizontalScrollSnap->Page() + 1, pages = int(horizontalScrollSnap->Pages().size());
  Input::IgnoreSecondTap();  // a second tap would skip a page
  Log(fmt::format("calibration_page_{}", page));
  paginationLabel->SetText(fmt::format("{} / {}", page, pages));
  primaryButton->object->SetActive(page == pages);
}

// If saving fails, the dialog stays open.
Task<void> TablesCalibrationDifficulty::ConfirmPressed() {
  co_await SaveCalibrationData();
  Log("calibration_close_confirm");
  if (!recalibration) onFirstRating.Call();
  ClosePopup(false);
}

Task<void> TablesCalibrationDifficulty::SaveCalibrationData() {
  const auto thresholds = Util::LoadJson<QuestionSchedulerManager::TableThresholds>("ThresholdParametersTables", 0);
  Json tables = Json::Object();
  for (const Ref<TablesCalibrationSelector>& selector : tablesSelectors) {
    const int question = selector->Setting == "Easy" ? thresholds.easyThreshold
                         : selector->Setting == "OK" ? thresholds.okThreshold
                                                     : thresholds.trickyThreshold;
    const Json nothingYet = Json::Object({{"answered", 0}, {"correct", 0}});
    tables.Set(std::to_string(selector->timesTable), Json::Object({{"mastered", false},
                                                                   {"locked", false},
                                                                   {"question", question},
                                                                   {"accuracyLearn", nothingYet},
                                                                   {"accuracy60sLast", nothingYet},
                                                                   {"accuracy60sPrev", nothingYet}}));
  }
  CurrentStateManager::SetJsonProperty(StateKeys::timesTablesData, tables);
  CurrentStateManager::SetJsonProperty(StateKeys::tablesRatedTimestamp, Clock::UnixSeconds());
  UserManager::SaveStudentOnDevice();
  co_return;
}

void TablesCalibrationDifficulty::Log(const std::string& ending) {
  AnalyticsManager::LogEvent((recalibration ? "tables_re" : "tables_") + ending);
}

void TablesCalibrationDifficulty::CloseButtonPressed() {
  ChoiceModal::CloseButtonPressed();
  Log("calibration_close_button");
}

// Once a table has been rated, taps on the background don't close the dialog. The grown-up may just have missed an
// arrow near the edge, and would otherwise have to rate all tables again.
void TablesCalibrationDifficulty::BackgroundPressed() {
  const bool isBegun = std::ranges::any_of(tablesSelectors, [](const auto& table) { return table->Setting != "OK"; });
  if (isBegun) return;
  ChoiceModal::BackgroundPressed();
  Log("calibration_close_overlay");
}
