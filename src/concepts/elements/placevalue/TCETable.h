// A number as columns of counters, the highest place first: base-ten blocks and the place-value chart. The toolbox has
// a button for each column, and a counter too many carries into the column on the left.
#pragma once

#include "concepts/elements/placevalue/TableColumn.h"
#include "concepts/scrolling/around/Toolbox.h"

class TCETable;

class TBBase10 : public ToolboxPanel {
 public:
  std::vector<Ref<TBButton>> buttons;
  Ref<TCETable> table;  // that it serves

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
  void ValueTapped(TBButton& button) override;
  void ValueDropped(TBButton& button, const PointerEvent& event) override;
  // Its size is that of its template.
  void SetWidth(float width) override {}
  void SetHeight(float height) override {}

  virtual int MaxValue() const;  // of the shown columns
  int CurrentValue() const;
  virtual bool ShowNumericalValues() const { return record.showNumericalValues; }
  virtual std::string ButtonText(const TableColumn& column) const { return ""; }

  Ref<TBBase10> Panel() const;  // none unless the toolbox serves it
  void UpdateToolbox();
  void InsertItem(int columnIndex, Vec2 fromCanvas);
  // For whatever touches the table: the counters on their way count first.
  void LandCounters();

  FIELDS(columns, correctIcon, incorrectIcon)

 protected:
  int startingValue = 0;
  std::vector<int> finalValues;

  virtual void UpdateTable() = 0;  // chooses the columns, and gives them their first counters
  virtual bool IsButtonActive(size_t column) const { return true; }
  std::vector<int> GetIntArray(int number) const;  // a digit for each column
  void SetCounts(int number);
  void TakeValues();  // from the record, as far as the table can show them

 private:
  bool CanInsert(int column) const;
};
