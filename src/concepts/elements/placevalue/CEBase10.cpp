#include "concepts/elements/placevalue/CEBase10.h"

#include "concepts/scrolling/Kinds.h"

COMPONENT(CEBase10)
COMPONENT(CLBase10)
LAYOUT_KIND("base10", "concepts/CLBase10")

void CEBase10::UpdateTable() {
  // Even if the hundreds are hidden, their limit counts here, so that 123 shows as 23 and not as 99.
  const int maxOfAllColumns = MaxValue();
  columns[0]->object->SetActive(!record.disableTableColumn);
  ReadValuesFromRecord();
  SetCurrentValue(std::clamp(record.startingValue, 0, maxOfAllColumns));
  startingValue = CurrentValue();  // so that a reset shows the same number again
}

bool CEBase10::IsButtonActive(size_t column) const {
  if (column == 0) return !record.disableTableColumn;
  return column >= record.buttonsActive.size() || record.buttonsActive[column];
}
