#include "concepts/elements/placevalue/TCETable.h"

#include <ranges>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"

COMPONENT(TCETable)
COMPONENT(TBBase10)
TOOLBOX_PANEL("base10", "concepts/TBBase10")
TOOLBOX_PANEL("placeValue", "concepts/TBBase10")

void TCETable::SetUpProperties() {
  for (const Ref<TableColumn>& column : columns) column->SetUp();
  UpdateTable();
}

void TCETable::ReadValuesFromRecord() {
  startingValue = std::clamp(record.startingValue, 0, MaxValue());
  finalValues = record.finalValues;
  for (int& value : finalValues) value = std::clamp(value, 0, MaxValue());
}

int TCETable::MaxValue() const {
  int sum = 0;
  for (const Ref<TableColumn>& column : columns) sum += column->IsActive() ? column->MaxValue() : 0;
  return sum;
}

int TCETable::CurrentValue() const {
  int sum = 0;
  for (const Ref<TableColumn>& column : columns) sum += column->IsActive() ? column->CurrentValue() : 0;
  return sum;
}

std::vector<int> TCETable::GetIntArray(int number) const {
  std::vector<int> digits(columns.size());
  for (int& digit : std::views::reverse(digits)) {
    digit = number % 10;
    number /= 10;
  }
  return digits;
}

void TCETable::SetCurrentValue(int number) {
  const std::vector<int> digits = GetIntArray(number);
  for (size_t i = 0; i < columns.size(); i++) columns[i]->SetItemCount(digits[i]);
}

void TCETable::Grade() {
  if (Ungraded()) return;
  CompleteCounterFlights();
  const bool isCorrect = std::ranges::count(finalValues, CurrentValue()) > 0;
  correctIcon->SetActive(isCorrect);
  incorrectIcon->SetActive(!isCorrect);
  if (!isCorrect) return Page().MarkIncorrect(*this);
  Page().MarkCorrect(*this);
  for (const Ref<TableColumn>& column : columns) column->Refresh();  // the child can't move the counters any more
}

void TCETable::Reset() {
  const Ref<TBBase10> panel = Panel();
  if (panel) panel->ClearFloatingContent();
  incorrectIcon->SetActive(false);
  SetCurrentValue(startingValue);
}

// --- Adding

void TCETable::CompleteCounterFlights() {
  for (const Ref<TableColumn>& column : columns) column->CompleteCounterFlight();
}

// A full column carries over to its left, so it's enough if one of the columns from there on has room.
bool TCETable::CanInsert(int column) const {
  if (IsStatic()) return false;
  auto hasRoom = [](const Ref<TableColumn>& other) { return !other->IsFull(); };
  return std::any_of(columns.begin(), columns.begin() + column + 1, hasRoom);
}

// Empties a full column. Its counters turn into one in the next column, so the new counter flies there, unless the
// toolbox is serving another task.
static void CarryOver(TableColumn& fullColumn, const TableColumn& nextColumn, Vec2 canvasStart) {
  fullColumn.SetItemCount(0);
  const Ref<TBButton> button = fullColumn.ToolboxButton();
  if (!button) return;
  button->item->object->SetPosition(canvasStart);
  button->item->Remove(nextColumn.object->Position());
}

void TCETable::InsertItem(int columnIndex, Vec2 canvasStart) {
  CompleteCounterFlights();
  // The counter that has just landed may have filled the table.
  if (!CanInsert(columnIndex)) {
    const Ref<TBButton> button = columns[columnIndex]->ToolboxButton();
    if (button) button->item->Remove(button->object->Position());
    return;
  }

  int target = columnIndex;
  Vec2 start = canvasStart;
  while (columns[target]->IsFull()) {
    TableColumn& fullColumn = *columns[target];
    target--;
    CarryOver(fullColumn, *columns[target], start);
    start = fullColumn.object->Position();  // the next column's counter comes from there
  }
  columns[target]->InsertItem(start);
}

void TCETable::OnValueTapped(TBButton& button) { InsertItem(button.buttonIndex, button.item->object->Position()); }

void TCETable::OnValueDropped(TBButton& button, const PointerEvent& event) {
  CompleteCounterFlights();
  if (columns.at(button.buttonIndex)->Contains(event.position)) InsertItem(button.buttonIndex, event.position);
  else button.item->Remove(button.object->Position());
}

// --- The panel

Ref<TBBase10> TCETable::Panel() const {
  Toolbox& toolbox = *Page().toolbox;
  if (toolbox.currentElement != this) return {};
  const Ref<TBBase10> panel = toolbox.Panel<TBBase10>(Type());
  const bool servesThis = panel->object->IsActive() && panel->table == this;
  return servesThis ? panel : nullptr;
}

void TCETable::UpdateToolbox() {
  const Ref<TBBase10> panel = Panel();
  if (!panel) return;
  for (size_t i = 0; i < columns.size(); i++) panel->GetButton(i)->SetInteractable(IsButtonActive(i) && CanInsert(i));
}

Ref<TBButton> TBBase10::GetButton(int index) const {
  return index >= 0 && index < int(buttons.size()) ? buttons[index] : nullptr;
}

void TBBase10::Show(Element& element) {
  constexpr float enlargement = 1.5f, maxSide = 96;
  ClearFloatingContent();
  table = element.object->Get<TCETable>();
  for (size_t i = 0; i < buttons.size(); i++) {
    TBButton& button = *buttons[i];
    const bool hasColumn = i < table->columns.size() && table->columns[i]->IsActive();
    button.object->SetActive(hasColumn);
    if (!hasColumn) continue;

    const TableColumn& column = *table->columns[i];
    button.SetPlainText(table->ButtonText(column));
    const float side = std::min(maxSide, column.itemPicture.Size().y * enlargement);
    for (const Ref<Image>& picture : {button.picture, button.item->picture}) {
      picture->SetPicture(column.itemPicture);
      picture->SetColor(column.itemColor);
      picture->object->SetSize({side, side});
    }
  }
  table->UpdateToolbox();
}

void TBBase10::ClearFloatingContent() {
  if (table) table->CompleteCounterFlights();
  for (const Ref<TBButton>& button : buttons) {
    if (button && button->item) button->item->Hide();
  }
}
