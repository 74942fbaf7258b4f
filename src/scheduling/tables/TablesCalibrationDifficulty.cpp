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
#include "state/progress/TablesProgress.h"

COMPONENT(TablesCalibrationSelector)
COMPONENT(TablesCalibrationDifficulty)

// --- One table

void TablesCalibrationSelector::Awake() {
  for (const Ref<CTAButton>& option : {easyButton, okButton, trickyButton})
    option->button->onClick.Add(this, [=, this] { SelectOption(option); });
}

void TablesCalibrationSelector::Start() { ResetSelector(); }

void TablesCalibrationSelector::SelectOption(const Ref<CTAButton>& option) {
  using enum CTAButton::ButtonIcon;
  using enum CTAButton::ColourTheme;
  Setting = option->object->name;
  for (const Ref<CTAButton>& button : {easyButton, okButton, trickyButton}) {
    const bool isSelected = button == option;
    button->Initialise(button->label->GetText(), None, None, isSelected ? Blue : White, !isSelected);
    if (object->IsActive()) button->SetPressState(isSelected);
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
  horizontalScrollSnap->SetEnabled(false);  // until the dialog has opened
  auto showFirstTable = [this] {
    horizontalScrollSnap->SetEnabled(true);
    horizontalScrollSnap->GoToPage(0, /*animated=*/false);
  };
  ShowPopup({.title = recalibration ? Terms::titleRateTimesTables() : Terms::titleHowDoesYourChildFindTimesTable(),
             .primaryLabel = Terms::labelConfirm(),
             .primaryRightIcon = CTAButton::ButtonIcon::ArrowRight,
             .primaryButtonOnClick = {this, [this] { ConfirmPressed(); }},
             .animationEndCallback = {this, showFirstTable},
             .keepOpenOnPress = true});
  primaryButton->object->SetActive(false);
  Log("calibration_open");
}

void TablesCalibrationDifficulty::PageChanged() {
  if (!horizontalScrollSnap->IsEnabled()) return;
  Input::IgnoreSecondTap();  // a second tap would skip a page

  const int page = horizontalScrollSnap->Page() + 1;
  const int pageCount = int(horizontalScrollSnap->Pages().size());
  Log(fmt::format("calibration_page_{}", page));
  paginationLabel->SetText(fmt::format("{} / {}", page, pageCount));
  primaryButton->object->SetActive(page == pageCount);
}

Task<void> TablesCalibrationDifficulty::ConfirmPressed() {
  co_await SaveCalibrationData();
  Log("calibration_close_confirm");
  if (!recalibration) onFirstRating.Call();
  ClosePopup(false);
}

// Returns the number of the question that the table starts with.
static int StartQuestionFor(const std::string& rating, const QuestionSchedulerManager::TableThresholds& thresholds) {
  if (rating == "Easy") return thresholds.easyThreshold;
  if (rating == "OK") return thresholds.okThreshold;
  return thresholds.trickyThreshold;
}

Task<void> TablesCalibrationDifficulty::SaveCalibrationData() {
  const auto thresholds = Util::LoadJson<QuestionSchedulerManager::TableThresholds>("ThresholdParametersTables", 0);
  Json tables = Json::Object();
  for (const Ref<TablesCalibrationSelector>& selector : tablesSelectors) {
    Json table = NewTableProgress();
    table.Set("question", StartQuestionFor(selector->Setting, thresholds));
    tables.Set(std::to_string(selector->timesTable), table);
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
