// A grid of up to ten by ten cells. The child selects the right cells, fills in the boxes in them, or just reads it.
#pragma once

#include "concepts/elements/tables/CFTableCell.h"
#include "concepts/scrolling/Layout.h"
#include "engine/objects/Layouts.h"

class CETable : public Element {
 public:
  Template cellTemplate;
  std::vector<Ref<CFTableCell>> cells;       // column by column
  bool ShouldToggleAnswerSelection = false;  // true during a swipe

  static bool AllowMultipleAnswers();  // true in maths
  int NumberOfTilesAlongXAxis() const;
  int NumberOfTilesAlongYAxis() const;
  int CellWidth() const;
  int CellHeight() const;
  Ref<CFTableCell> CellAt(int column, int row) const;
  std::vector<Ref<Element>> InteractiveElements() const;

  std::string Type() const override { return ConceptConstants::elementTable; }
  bool AllowReset() const override { return record.userCanSelectCells || !InteractiveElements().empty(); }
  bool Ungraded() const override { return record.ungraded || !AllowReset(); }
  bool AllowHint() const override { return true; }
  void SetUpProperties() override;  // creates the cells
  void SetUpCells();                // called once they have their records and elements
  void Grade() override;
  void Reset() override;
  void Update() override;

  FIELDS(cellTemplate)

 private:
  int correctBoxCount = 0;

  void GradeCells();
  void GradeBoxes();
  void ShowResult(bool isCorrect);
  bool IsAnyCellSelected() const;
  bool IsCellSelectionCorrect() const;
  bool AreAllBoxesCorrect() const;
  void UpdateCellStyle();
  void UpdateDragSelect();
};

class CLTable : public Layout {
 public:
  Ref<CETable> table;

  // Once there is nothing left to do in the table, it counts as ungraded, so that the toolbox can serve the task below.
  bool Ungraded() const override { return table->markedCorrect || table->IsStatic() || table->Ungraded(); }
  Ref<Element> CreateElement(const CDElement& element, Frame& frame) override;
  Ref<Frame> CellAt(int column, int row) override { return table->CellAt(column, row); }
  void SetUpProperties() override { table->SetUpCells(); }

  FIELDS(table)
};
