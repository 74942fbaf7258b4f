// A number shown as counters in up to five columns, from ten thousands to thousandths. Values are in thousandths.
#pragma once

#include "concepts/elements/BuiltInElementLayout.h"
#include "concepts/elements/placevalue/TCETable.h"

class CEPlaceValue : public TCETable {
 public:
  static constexpr int minColumnsAllowed = 2, maxColumnsAllowed = 5;

  Ref<SceneObject> decimalPoint;

  std::string Type() const override { return ConceptConstants::elementPlaceValue; }
  int MaxValue() const override { return 99'999'000; }
  bool ShowNumericalValues() const override { return record.showNumericalValues && !record.showDecimalPoint; }
  std::string ButtonText(const TableColumn& column) const override { return column.ValueText(1); }
  int MinimumColumns() const { return std::clamp(record.minimumColumns, minColumnsAllowed, maxColumnsAllowed); }

  FIELDS(decimalPoint)

 protected:
  void UpdateTable() override;

 private:
  void TruncateValuesToFiveDigits();
  // These return the first and the last column.
  std::pair<int, int> NonZeroColumnRange() const;
  std::pair<int, int> ShownColumnRange() const;
};

class CLPlaceValue : public BuiltInElementLayout {
 public:
  Ref<CEPlaceValue> placeValue;

  FIELDS(placeValue)

 protected:
  Element& Own() const override { return *placeValue; }
};
