#include "concepts/elements/placevalue/TCETable.h"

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
  for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit, number /= 10) *digit = number % 10;
  return digits;
}

void TCETable::SetCurrentValue(int number) {
  const std::vector<int> digits = GetIntArray(number);
  for (size_t i = 0; i < columns.size(); i++) columns[i]->SetItemCount(digits[i]);
}

void TCETable::Grade() {
  if (Ungraded()) return;
  CompleteCounterFlights();
  const bool isCorrect = std::ranges::count(finalValues, CurrentValue());
  correctIcon->SetActive(isCorrect);
  incorrectIcon->SetActive(!isCorrect);
  if (!isCorrect) return Page().MarkIncorrect(*this);
  Page().MarkCorrect(*this);
  for (const Ref<TableColumn>& column : columns) column->Refresh();
}

void TCETable::Reset() {
  if (Ref<TBBase10> panel = Panel()) panel->ClearFloatingContent();
  incorrectIcon->SetActive(false);
  SetCurrentValue(startingValue);
}

// --- Adding

void TCETable::CompleteCounterFlights() {
  for (const Ref<TableColumn>& column : columns) column->CompleteCounterFlight();
}

bool TCETable::CanInsert(int column) const {
  auto hasRoom = [](const Ref<TableColumn>& other) { return !other->IsFull(); };
  return !IsStatic() && std::any_of(columns.begin(), columns.begin() + column + 1, hasRoom);
}

void TCETable::InsertItem(int columnIndex, Vec2 canvasStart) {
  CompleteCounterFlights();
  // The counter that has just landed may have filled the table.
  if (!CanInsert(columnIndex)) {
    if (Ref<TBButton> button = columns[columnIndex]->ToolboxButton()) button->item->Remove(button->object->Position());
    return;
  }
  for (; columns[columnIndex]->IsFull(); columnIndex--) {
    TableColumn& full = *columns[columnIndex];
    full.SetItemCount(0);
    if (Ref<TBButton> button = full.ToolboxButton()) {
      button->item->object->SetPosition(canvasStart);
      button->item->Remove(columns[columnIndex - 1]->object->Position());
    }
    canvasStart = full.object->Position();
  }
  columns[columnIndex]->InsertItem(canvasStart);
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
  Ref<TBBase10> panel = toolbox.Panel<TBBase10>(Type());
  return panel->object->IsActive() && panel->table == this ? panel : nullptr;
}

void TCETable::UpdateToolbox() {
  Ref<TBBase10> panel = Panel();
  for (size_t i = 0; panel && i < columns.size(); i++)
    panel->GetButton(i)->SetInteractable(IsButtonActive(i) && CanInsert(i));
}

Ref<TBButton> TBBase10::GetButton(int index) const {
  return index >= 0 && index < int(buttons.size()) ? buttons[index] : nullptr;
}

void TBBase10::Show(Element& element) {
  constexpr float enlarged = 1.5f, largest = 96;
  ClearFloatingContent();
  table = element.object->Get<TCETable>();
  for (size_t i = 0; i < buttons.size(); i++) {
    TBButton& button = *buttons[i];
    button.object->SetActive(i < table->columns.size() && table->columns[i]->IsActive());
    if (!button.object->ActiveSelf()) continue;
    const TableColumn& column = *table->columns[i];
    button.SetPlainText(table->ButtonText(column));
    const float side = std::min(largest, column.itemPicture.Size().y * enlarged);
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
