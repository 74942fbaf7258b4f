#include "concepts/elements/placevalue/TableColumn.h"

#include "concepts/elements/placevalue/TCETable.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"

COMPONENT(TableColumn)

TCETable& TableColumn::Table() const { return *object->GetInParents<TCETable>(); }

Ref<TBButton> TableColumn::ToolboxButton() const {
  Ref<TBBase10> panel = Table().Panel();
  return panel ? panel->GetButton(columnIndex) : nullptr;
}

std::string TableColumn::ValueText(int itemCount) const {
  std::string digits = fmt::format("{}", double(itemCount) * itemValue / scaleFactor);
  return Chars::ReplaceAll(digits, ".", Table().Page().ConceptCultureInfo().DecimalSeparator());
}

bool TableColumn::Contains(Vec2 canvasPosition) const {
  auto isIn = [&](const SceneObject& area) { return area.LocalRect().Contains(area.CanvasToLocal(canvasPosition)); };
  return isIn(*object) && !isIn(*Table().Page().toolbox->object);
}

void TableColumn::SetUp() {
  const CDElement& record = Table().record;
  grid->SetActive(!record.disableGrid);
  title->object->SetActive(!record.disableGrid);
  label->object->SetActive(!record.disableTableLabels);

  itemContainer->SetEnabled(!arrangeDiagonally);
  for (int i = 0; i < capacity; i++) {
    Ref<Image> counter = Instantiate<Image>(item, itemContainer->object.Get());
    counter->SetPicture(itemPicture);
    if (arrangeDiagonally) counter->SetNaturalSize();
  }

  ListenToPointer(*object, PointerKind::BeginDrag, this, [this](const PointerEvent& event) { OnBeginDrag(event); });
  ListenToPointer(*object, PointerKind::Drag, this, [this](const PointerEvent& event) { OnDrag(event); });
  ListenToPointer(*object, PointerKind::EndDrag, this, [this](const PointerEvent& event) { OnEndDrag(event); });
  Refresh();
}

void TableColumn::SetItemCount(int items) {
  count = std::clamp(items, 0, capacity);
  Refresh();
}

// A counter in flight already has a place in the column, but is invisible there.
void TableColumn::Refresh() {
  for (const Ref<Image>& counter : itemContainer->object->GetAllInSubtree<Image>(true)) {
    const int index = counter->object->SiblingIndex();
    const bool hasLanded = index < count;
    counter->object->SetActive(index < ShownCount());
    counter->SetColor(itemColor.WithAlpha(hasLanded ? 1 : 0));
  }

  if (arrangeDiagonally) ArrangeItemsDiagonally();
  label->SetText(Table().ShowNumericalValues() ? ValueText(count) : std::to_string(count));
  // If there is nothing to drag, a drag scrolls the page.
  object->Get<PointerEvents>()->SetEnabled(!Table().IsStatic() && (count > 0 || isDragging));
  Table().UpdateToolbox();
}

void TableColumn::ArrangeItemsDiagonally() {
  constexpr Vec2 halfStep(8, -8);
  const int lastIndex = ShownCount() - 1;
  for (int i = 0; i <= lastIndex; i++) {
    const int halfStepsFromCentre = 2 * i - lastIndex;
    itemContainer->object->Child(i)->SetLocalPosition(halfStep * halfStepsFromCentre);
  }
}

void TableColumn::InsertItem(Vec2 canvasStart) {
  const Ref<TBButton> button = ToolboxButton();
  if (!button) return SetItemCount(count + 1);
  isArriving = true;
  Refresh();
  LayoutNow(*itemContainer->object);

  const Vec2 target = itemContainer->object->Child(count)->Position();
  const Callback<> land(this, [this] { CompleteCounterFlight(); });
  button->item->Hide();
  button->item->object->SetPosition(canvasStart);
  button->item->Insert(target, land);
}

void TableColumn::CompleteCounterFlight() {
  if (!isArriving) return;
  isArriving = false;
  SetItemCount(count + 1);
}

// Only shows the counter flying back, because the callers have already taken it out of `count`.
void TableColumn::RemoveItem(Vec2 canvasStart) {
  Ref<TBButton> button = ToolboxButton();
  if (!button) return;
  button->item->Hide();
  button->item->object->SetPosition(canvasStart);
  button->item->Remove(button->object->Position());
}

// --- Taps and drags

void TableColumn::OnPointerClick(const PointerEvent& event) {
  Table().CompleteCounterFlights();
  if (Table().IsStatic() || count == 0) return;
  SetItemCount(count - 1);
  RemoveItem(event.position);
}

void TableColumn::OnBeginDrag(const PointerEvent& event) {
  Table().CompleteCounterFlights();
  isDragging = true;
  SetItemCount(count - 1);
  if (Ref<TBButton> button = ToolboxButton()) button->item->Show(/*scaleAnimation=*/false);
  OnDrag(event);
}

void TableColumn::OnDrag(const PointerEvent& event) {
  if (Ref<TBButton> button = ToolboxButton()) button->item->object->SetPosition(event.position);
}

// A counter that's dropped on its own column is put back.
void TableColumn::OnEndDrag(const PointerEvent& event) {
  isDragging = false;
  Refresh();
  if (Contains(event.position)) Table().InsertItem(columnIndex, event.position);
  else RemoveItem(event.position);
}
