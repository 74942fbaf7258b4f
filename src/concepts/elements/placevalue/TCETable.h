// Base class of base-ten blocks and the place-value chart, which show a number as columns of counters. The toolbox has
// a button for each column. If a column is full, the next counter carries over to the column on its left.
#pragma once

#include "concepts/elements/placevalue/TableColumn.h"
#include "concepts/scrolling/around/Toolbox.h"

class TCETable;

class TBBase10 : public ToolboxPanel {
 public:
  std::vector<Ref<TBButton>> buttons;
  Ref<TCETable> table;  // the table that the panel is for

  void Show(Element& element) override;
  void ClearFloatingContent() override;
  void OnDisable() override { ClearFloatingContent(); }
  Ref<TBButton> GetButton(int index) const;

  FIELDS(buttons)
};

class TCETable : public Element {
 public:
  std::vector<Ref<TableColumn>> columns;
  Ref<SceneObject> correctIcon, incorrectIcon;

  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  bool IsStatic() const override { return record.isStatic || markedCorrect; }
  bool Ungraded() const override { return record.ungraded || IsStatic(); }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  void OnValueTapped(TBButton& button) override;
  void OnValueDropped(TBButton& button, const PointerEvent& event) override;
  // The table always has the size of its template.
  void SetWidth(float width) override {}
  void SetHeight(float height) override {}

  virtual int MaxValue() const;  // the largest number that fits into the visible columns
  int CurrentValue() const;
  virtual bool ShowNumericalValues() const { return record.showNumericalValues; }
  virtual std::string ButtonText(const TableColumn& column) const { return ""; }

  Ref<TBBase10> Panel() const;  // null unless the toolbox serves this table
  void UpdateToolbox();
  void InsertItem(int columnIndex, Vec2 canvasStart);
  // Call this before using or changing the number, so that counters still in flight are included.
  void CompleteCounterFlights();

  FIELDS(columns, correctIcon, incorrectIcon)

 protected:
  int startingValue = 0;
  std::vector<int> finalValues;

  virtual void UpdateTable() = 0;  // chooses the columns and sets their first counters
  virtual bool IsButtonActive(size_t column) const { return true; }
  std::vector<int> GetIntArray(int number) const;  // returns one digit for each column
  void SetCurrentValue(int number);
  void ReadValuesFromRecord();  // limits them to what the table can show

 private:
  bool CanInsert(int column) const;
};
