#include "concepts/elements/placevalue/CEBase10.h"

#include "concepts/scrolling/Kinds.h"

COMPONENT(CEBase10)
COMPONENT(CLBase10)
LAYOUT_KIND("base10", "concepts/CLBase10")

void CEBase10::UpdateTable() {
  const int most = MaxValue();
  columns[0]->object->SetActive(!record.disableTableColumn);
  ReadValuesFromRecord();
  SetCurrentValue(std::clamp(record.startingValue, 0, most));
}

bool CEBase10::IsButtonActive(size_t column) const {
  if (column == 0) return !record.disableTableColumn;
  return column >= record.buttonsActive.size() || record.buttonsActive[column];
}
