#include "concepts/elements/placevalue/CEPlaceValue.h"

#include "concepts/scrolling/Kinds.h"

COMPONENT(CEPlaceValue)
COMPONENT(CLPlaceValue)
LAYOUT_KIND("placeValue", "concepts/CLPlaceValue")

void CEPlaceValue::UpdateTable() {
  ReadValuesFromRecord();
  TruncateValuesToFiveDigits();
  const auto [first, last] = ShownColumnRange();
  for (const Ref<TableColumn>& column : columns) {
    column->object->SetActive(column->columnIndex >= first && column->columnIndex <= last);
    if (column->IsForOnes()) decimalPoint->SetActive(record.showDecimalPoint && column->IsActive());
  }
  SetCurrentValue(startingValue);
}

// The chart only has room for five columns, so this rounds all values down to the five highest places of the largest
// value.
void CEPlaceValue::TruncateValuesToFiveDigits() {
  int largest = startingValue;
  for (int value : finalValues) largest = std::max(largest, value);
  int unit = 1;
  while (largest / unit > 99'999) unit *= 10;
  startingValue -= startingValue % unit;
  for (int& value : finalValues) value -= value % unit;
}

// If too few columns have digits, adds some on one side, and if that isn't enough, on the other.
std::pair<int, int> CEPlaceValue::ShownColumnRange() const {
  auto [first, last] = NonZeroColumnRange();
  const bool addsLeftFirst = record.wholeLabelsAfterModel;  // this field of bar models has another meaning here
  for (bool isLeft : {addsLeftFirst, !addsLeftFirst}) {
    const int missing = std::max(0, MinimumColumns() - (last - first + 1));
    if (isLeft) first = std::max(0, first - missing);
    else last = std::min<int>(columns.size() - 1, last + missing);
  }
  return {first, last};
}

std::pair<int, int> CEPlaceValue::NonZeroColumnRange() const {
  std::vector<int> values = finalValues;
  values.push_back(startingValue);
  int first = columns.size();
  int last = 0;
  for (int value : values) {
    const std::vector<int> digits = GetIntArray(value);
    for (int i = 0; i < int(digits.size()); i++) {
      if (digits[i] == 0) continue;
      first = std::min(first, i);
      last = std::max(last, i);
    }
  }
  return {std::min(first, last), last};  // if there are only zeros, both are the first column
}
