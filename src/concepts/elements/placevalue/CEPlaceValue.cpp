#include "concepts/elements/placevalue/CEPlaceValue.h"

#include "concepts/scrolling/Kinds.h"

COMPONENT(CEPlaceValue)
COMPONENT(CLPlaceValue)
LAYOUT_KIND("placeValue", "concepts/CLPlaceValue")

void CEPlaceValue::UpdateTable() {
  ReadValuesFromRecord();
  TruncateValuesToFiveDigits();
  auto [first, last] = NonZeroColumnRange();
  for (bool toLeft : {record.wholeLabelsAfterModel, !record.wholeLabelsAfterModel}) {
    const int missing = std::max(0, MinimumColumns() - (last - first + 1));
    if (toLeft) first = std::max(0, first - missing);
    else last = std::min<int>(columns.size() - 1, last + missing);
  }
  for (const Ref<TableColumn>& column : columns) {
    column->object->SetActive(column->columnIndex >= first && column->columnIndex <= last);
    if (column->scaleFactor == column->itemValue)
      decimalPoint->SetActive(record.showDecimalPoint && column->IsActive());
  }
  SetCurrentValue(startingValue);
}

// The chart only has room for five columns, so this rounds all values down to the five highest places of the largest
// value.
void CEPlaceValue::TruncateValuesToFiveDigits() {
  int largest = startingValue, unit = 1;
  for (int value : finalValues) largest = std::max(largest, value);
  while (largest / unit > 99'999) unit *= 10;
  startingValue -= startingValue % unit;
  for (int& value : finalValues) value -= value % unit;
}

std::pair<int, int> CEPlaceValue::NonZeroColumnRange() const {
  std::vector<int> values = finalValues;
  values.push_back(startingValue);
  int first = columns.size(), last = 0;
  for (int value : values) {
    const std::vector<int> digits = GetIntArray(value);
    for (int i = 0; i < int(digits.size()); i++) {
      if (digits[i] == 0) continue;
      first = std::min(first, i);
      last = std::max(last, i);
    }
  }
  return {std::min(first, last), last};
}
