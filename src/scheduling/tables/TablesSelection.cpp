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
  if (locked) ButtonDown();  // a locked table looks pressed
  else ButtonUp();
  const bool isBlocked = locked && IsPreExercise();  // grown-ups can still tap it, to unlock the table
  button->SetPressable(!isBlocked);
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
  const Json data = TablesData();
  if (data.IsNull()) return;

  bool areAllLocked = true;
  for (const auto& [table, record] : data.Members()) {
    const bool isLocked = record.Get("locked", false);
    areAllLocked = areAllLocked && isLocked;
    if (const auto button = ButtonOf(table)) button->SetLocked(isLocked);
  }
  if (areAllLocked) UnlockAllTables();  // or the child couldn't choose any
}

void TablesSelection::CheckForMasteredTables() {
  for (auto& [table, record] : TablesData().Members())
    if (auto button = ButtonOf(table)) button->SetMastered(record.Get("mastered", false));
}

void TablesSelection::UnlockAllTables() {
  Json data = TablesData();
  if (data.IsNull()) return;
  for (const auto& [table, record] : data.Members()) {
    if (auto button = ButtonOf(table)) button->SetLocked(false);
    data[table].Set("locked", false);
  }
  StoreTablesData(data);
}

void TablesSelection::RestrictTablesButtonOnClick(const Ref<TablesButton>& selectedTablesButton) {
  const bool isLocked = !selectedTablesButton->Locked();
  selectedTablesButton->SetLocked(isLocked);
  const Json data = TablesData();
  if (data.IsNull()) return;
  const std::string& table = selectedTablesButton->Table();
  if (data[table].IsObject()) data[table].Set("locked", isLocked);
  StoreTablesData(data);
}

void TablesSelection::SelectTablesForExercisePressed(const Ref<TablesButton>& selectedTablesButton) {
  if (selectedTablesButton->Locked()) return;
  const int table = ParseInt(selectedTablesButton->Table(), 1);
  SceneParameters::LoadScene("ExerciseIntro", {.conceptId = table, .exercise = ExerciseNames::learn});
}

// --- The dialog

// Updates the buttons, because the tables may have been rated again since the dialog was last open.
void TablesSelectionModal::ShowPopup() {
  Open();
  auto tables = object->GetInSubtree<TablesSelection>();
  tables->CheckForLockedTables();
  tables->CheckForMasteredTables();
}
