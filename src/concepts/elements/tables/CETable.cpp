#include "concepts/elements/tables/CETable.h"

#include <algorithm>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "localisation/Terms.h"

COMPONENT(CETable)
COMPONENT(CLTable)
LAYOUT_KIND("table", "concepts/CLTable")

Ref<Element> CLTable::CreateElement(const CDElement& element, Frame& frame) {
  if (element.type != ConceptConstants::elementTable) return Layout::CreateElement(element, frame);
  if (table->object->ActiveSelf()) return {};  // there is only room for one table
  table->object->SetActive(true);
  return table;
}

// --- The grid

bool CETable::AllowMultipleAnswers() { return BuildSettings::IsCurrentProduct(Constants::MATHS); }

int CETable::NumberOfTilesAlongXAxis() const {
  return std::clamp(record.numberOfTilesAlongXAxis, 1, record.isFullWidth ? 10 : 5);
}

int CETable::NumberOfTilesAlongYAxis() const {
  return std::clamp(record.numberOfTilesAlongYAxis, 1, record.isFullHeight ? 10 : 5);
}

int CETable::CellWidth() const {
  if (record.customCellSize) return std::clamp(record.customCellWidth, 96, 960);
  if (record.squareCells) return CellHeight();
  return std::clamp((record.isFullWidth ? 960 : 480) / NumberOfTilesAlongXAxis(), 96, 240);
}

int CETable::CellHeight() const {
  if (record.customCellSize) return std::clamp(record.customCellHeight, 48, 480);
  return std::clamp((record.isFullHeight ? 480 : 240) / NumberOfTilesAlongYAxis(), record.isFullHeight ? 48 : 24, 120);
}

void CETable::SetUpProperties() {
  constexpr float titleStyleModifier = 0.5f;
  Vec2 corner;  // top left corner of the next cell; y points down
  for (int column = 0; column < NumberOfTilesAlongXAxis(); column++) {
    const float width = CellWidth() * (column == 0 && record.hasTitleColumn ? titleStyleModifier : 1);
    corner.y = 0;
    for (int row = 0; row < NumberOfTilesAlongYAxis(); row++) {
      const float height = CellHeight() * (row == 0 && record.hasTitleRow ? titleStyleModifier : 1);
      cells.push_back(Instantiate<CFTableCell>(cellTemplate, object.Get()));
      cells.back()->SetUp(column, row, {width, height});
      cells.back()->object->SetAnchoredPosition({corner.x + width / 2, -corner.y - height / 2});
      corner.y += height;
    }
    corner.x += width;
  }
  object->SetSize(corner);
  SetX(record.x);
  SetY(record.y);
}

Ref<CFTableCell> CETable::CellAt(int column, int row) const {
  auto found = std::ranges::find_if(cells, [&](const Ref<CFTableCell>& cell) {
    return cell->record.columnIndex == column && cell->record.rowIndex == row;
  });
  return found == cells.end() ? Ref<CFTableCell>() : *found;
}

void CETable::SetUpCells() {
  for (const Ref<CFTableCell>& cell : cells) cell->selectedByUser = cell->record.selected;
  UpdateCellStyle();
  UpdateDragSelect();
}

void CETable::UpdateCellStyle() {
  for (const Ref<CFTableCell>& cell : cells) {
    if (IsStatic() || (!record.userCanSelectCells && !cell->ContainsInteractiveElement())) cell->SetStaticState();
    else cell->SetSelectedState();
  }
}

void CETable::UpdateDragSelect() {
  for (const Ref<CFTableCell>& cell : cells) cell->SetDragSelectEnabled(AllowMultipleAnswers());
}

// Returns the elements that the child can answer. For a sentence, that's the box in it.
std::vector<Ref<Element>> CETable::InteractiveElements() const {
  std::vector<Ref<Element>> boxes;
  for (const Ref<CFTableCell>& cell : cells) {
    for (const Ref<Element>& element : cell->content) {
      std::ranges::copy_if(element->object->GetAllInSubtree<Element>(), std::back_inserter(boxes),
                           [](const Ref<Element>& part) { return part->IsTask(); });
    }
  }
  return boxes;
}

// --- Marking

// Outside maths, the child can only select one cell. If the record has several right cells, the answer is the first.
bool CETable::IsCellSelectionCorrect() const {
  bool isNeeded = true;
  for (const Ref<CFTableCell>& cell : cells) {
    if (cell->record.correct ? isNeeded && !cell->selectedByUser : cell->selectedByUser) return false;
    if (cell->record.correct) isNeeded = AllowMultipleAnswers();
  }
  return true;
}

bool CETable::IsAnyCellSelected() const {
  return std::ranges::any_of(cells, [](const Ref<CFTableCell>& cell) { return cell->selectedByUser; });
}

bool CETable::AreAllBoxesCorrect() const {
  const auto boxes = InteractiveElements();
  return !boxes.empty() && std::ranges::all_of(boxes, [](const Ref<Element>& box) { return box->markedCorrect; });
}

void CETable::Grade() {
  if (markedCorrect || Ungraded()) return;
  if (record.userCanSelectCells) {
    if (!IsAnyCellSelected() && !IsCellSelectionCorrect()) return Page().MarkAsIncomplete();
    for (const Ref<CFTableCell>& cell : cells) cell->MarkCorrect();
  } else {
    for (const Ref<Element>& box : InteractiveElements()) {
      box->Grade();
      if (box->markedCorrect || box->markedIncorrect) CFTableCell::Of(*box)->ShowBoxResult(box->markedCorrect);
    }
  }
  if (record.userCanSelectCells ? IsCellSelectionCorrect() : AreAllBoxesCorrect()) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
  UpdateDragSelect();
}

void CETable::Update() {
  const int right =
      std::ranges::count_if(InteractiveElements(), [](const Ref<Element>& box) { return box->markedCorrect; });
  if (std::exchange(correctBoxCount, right) == right) return;
  // Earning the star for one box has closed the toolbox, but the other boxes still need it.
  if (!AreAllBoxesCorrect()) return Page().UpdateToolbox(false);
  // Only earn a star if the section expects one from this table, or it would take the star of another task.
  if (!record.userCanSelectCells && IsTask()) Page().MarkCorrect(*this);
}

void CETable::Reset() {
  if (record.userCanSelectCells) {
    for (const Ref<CFTableCell>& cell : cells) {
      cell->selectedByUser = cell->markedCorrect;
      if (cell->markedCorrect) cell->SetCorrectState(true);
      else cell->SetSelectedState();
    }
  } else {
    for (const Ref<Element>& box : InteractiveElements()) {
      if (!box->markedCorrect) box->Reset();
    }
    UpdateCellStyle();
  }
  Page().ShowResponse(Terms::messageConceptTableReset(), BrandColor::neutralToastColor);
}
