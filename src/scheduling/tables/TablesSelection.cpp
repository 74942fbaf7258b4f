#include "scheduling/tables/TablesSelection.h"

#include "core/helpers/StringExtensions.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(TablesButton)
COMPONENT(TablesSelection)
COMPONENT(TablesSelectionModal)

// --- One table

bool TablesButton::IsPreExercise() const {
  auto selection = object->GetInParents<TablesSelection>();
  return !selection || selection->isPreExercise;
}

void TablesButton::SetLocked(bool value) {
  locked = value;
  lockIcon->SetActive(locked);
  border->SetColor(locked ? Color(lockedColor) : borderColor);
  locked ? ButtonDown() : ButtonUp();
  button->SetPressable(!(locked && IsPreExercise()));
}

void TablesButton::SetMastered(bool value) {
  mastered = value;
  masteredIcon->SetActive(mastered);
}

// --- All tables

// Returns the object in the child's document, not a copy. It has a member for each table, or is null if none are rated.
static Json TablesData() { return CurrentStateManager::GetJsonProperty(StateKeys::timesTablesData); }
static void StoreTablesData(const Json& data) {
  CurrentStateManager::SetJsonProperty(StateKeys::timesTablesData, data);
  UserManager::SaveStudentSoon();
}

void TablesSelection::Start() {
  CheckForLockedTables();
  CheckForMasteredTables();
  if (isPreExercise) return;
  for (const Ref<TablesButton>& table : tablesButtons)
    table->button->onClick.Add(this, [=, this] { RestrictTablesButtonOnClick(table); });
}

Ref<TablesButton> TablesSelection::ButtonOf(const std::string& table) const {
  auto found = std::ranges::find_if(tablesButtons, [&](const auto& button) { return button->Table() == table; });
  return found == tablesButtons.end() ? Ref<TablesButton>() : *found;
}

void TablesSelection::CheckForLockedTables() {
  Json data = TablesData();
  if (data.IsNull()) return;
  bool allLocked = true;
  for (auto& [table, record] : data.Members()) {
    bool locked = record.Get("locked", false);
    allLocked = allLocked && locked;
    if (auto button = ButtonOf(table)) button->SetLocked(locked);
  }
  if (allLocked) UnlockAllTables();
}

void TablesSelection::CheckForMasteredTables() {
  for (auto& [table, record] : TablesData().Members())
    if (auto button = ButtonOf(table)) button->SetMastered(record.Get("mastered", false));
}

void TablesSelection::UnlockAllTables() {
  Json data = TablesData();
  if (data.IsNull()) return;
  for (auto& [table, record] : data.Members()) {
    if (auto button = ButtonOf(table)) button->SetLocked(false);
    Json(record).Set("locked", false);
  }
  StoreTablesData(data);
}

void TablesSelection::RestrictTablesButtonOnClick(const Ref<TablesButton>& selectedTablesButton) {
  selectedTablesButton->SetLocked(!selectedTablesButton->Locked());
  Json data = TablesData();
  if (data.IsNull()) return;
  Json record = data[selectedTablesButton->Table()];
  if (record.IsObject()) record.Set("locked", selectedTablesButton->Locked());
  StoreTablesData(data);
}

void TablesSelection::SelectTablesForExercisePressed(const Ref<TablesButton>& selectedTablesButton) {
  if (selectedTablesButton->Locked()) return;
  SceneParameters::LoadScene(
      "ExerciseIntro", {.conceptId = ParseInt(selectedTablesButton->Table(), 1), .exercise = ExerciseNames::learn});
}

// --- The dialog

// Updates the buttons, because the tables may have been rated again since the dialog was last open.
void TablesSelectionModal::ShowPopup() {
  Open();
  auto tables = object->GetInSubtree<TablesSelection>();
  tables->CheckForLockedTables();
  tables->CheckForMasteredTables();
}
