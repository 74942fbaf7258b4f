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
  constexpr int fullTableWidth = 960, halfTableWidth = 480, minWidth = 96, maxWidth = 240;
  if (record.customCellSize) return std::clamp(record.customCellWidth, minWidth, fullTableWidth);
  if (record.squareCells) return CellHeight();
  const int tableWidth = record.isFullWidth ? fullTableWidth : halfTableWidth;
  return std::clamp(tableWidth / NumberOfTilesAlongXAxis(), minWidth, maxWidth);
}

int CETable::CellHeight() const {
  constexpr int fullTableHeight = 480, halfTableHeight = 240, minHeight = 48, maxHeight = 120;
  if (record.customCellSize) return std::clamp(record.customCellHeight, minHeight, fullTableHeight);
  const int tableHeight = record.isFullHeight ? fullTableHeight : halfTableHeight;
  return std::clamp(tableHeight / NumberOfTilesAlongYAxis(), minHeight, maxHeight);
}

void CETable::SetUpProperties() {
  constexpr float titleScale = 0.5f;
  Vec2 corner;  // top left corner of the next cell; y points down
  for (int column = 0; column < NumberOfTilesAlongXAxis(); column++) {
    const bool isTitleColumn = column == 0 && record.hasTitleColumn;
    const float width = CellWidth() * (isTitleColumn ? titleScale : 1);
    corner.y = 0;
    for (int row = 0; row < NumberOfTilesAlongYAxis(); row++) {
      const bool isTitleRow = row == 0 && record.hasTitleRow;
      const float height = CellHeight() * (isTitleRow ? titleScale : 1);
      const Ref<CFTableCell> cell = Instantiate<CFTableCell>(cellTemplate, object.Get());
      cells.push_back(cell);
      cell->SetUp(column, row, {width, height});
      cell->object->SetAnchoredPosition({corner.x + width / 2, -corner.y - height / 2});
      corner.y += height;
    }
    corner.x += width;
  }

  object->SetSize(corner);
  // Where it can be depends on its size.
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
    const bool canBeAnswered = !IsStatic() && (record.userCanSelectCells || cell->ContainsInteractiveElement());
    if (canBeAnswered) cell->SetSelectedState();
    else cell->SetStaticState();
  }
}

void CETable::UpdateDragSelect() {
  for (const Ref<CFTableCell>& cell : cells) cell->SetDragSelectEnabled(AllowMultipleAnswers());
}

// Returns the elements that the child can answer. For a sentence, that's the box in it.
std::vector<Ref<Element>> CETable::InteractiveElements() const {
  auto isTask = [](const Ref<Element>& element) { return element->IsTask(); };
  std::vector<Ref<Element>> boxes;
  for (const Ref<CFTableCell>& cell : cells) {
    for (const Ref<Element>& element : cell->content)
      std::ranges::copy_if(element->object->GetAllInSubtree<Element>(), std::back_inserter(boxes), isTask);
  }
  return boxes;
}

// --- Marking

// Outside maths, the child can only select one cell, and only one can be right. If a record has several by mistake, the
// first one counts.
bool CETable::IsCellSelectionCorrect() const {
  auto isWronglySelected = [](const Ref<CFTableCell>& cell) { return cell->selectedByUser && !cell->record.correct; };
  if (std::ranges::any_of(cells, isWronglySelected)) return false;

  std::vector<Ref<CFTableCell>> answer = cells;
  std::erase_if(answer, [](const Ref<CFTableCell>& cell) { return !cell->record.correct; });
  if (!AllowMultipleAnswers() && !answer.empty()) answer.resize(1);
  return std::ranges::all_of(answer, [](const Ref<CFTableCell>& cell) { return cell->selectedByUser; });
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
  if (record.userCanSelectCells) GradeCells();
  else GradeBoxes();
}

void CETable::GradeCells() {
  // If no cell is right, selecting none is the answer.
  const bool isIncomplete = !IsAnyCellSelected() && !IsCellSelectionCorrect();
  if (isIncomplete) return Page().MarkAsIncomplete();
  for (const Ref<CFTableCell>& cell : cells) cell->MarkCorrect();
  ShowResult(IsCellSelectionCorrect());
}

// A box that's still empty has no result, but also makes the table incorrect.
void CETable::GradeBoxes() {
  for (const Ref<Element>& box : InteractiveElements()) {
    box->Grade();
    const bool hasResult = box->markedCorrect || box->markedIncorrect;
    if (hasResult) CFTableCell::Of(*box)->ShowBoxResult(box->markedCorrect);
  }
  ShowResult(AreAllBoxesCorrect());
}

void CETable::ShowResult(bool isCorrect) {
  if (isCorrect) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
  UpdateDragSelect();  // right cells can't be toggled any more
}

// The child can also check each box on its own, so this notices when another one is right.
void CETable::Update() {
  auto isCorrect = [](const Ref<Element>& box) { return box->markedCorrect; };
  const int newCount = std::ranges::count_if(InteractiveElements(), isCorrect);
  if (newCount == correctBoxCount) return;
  correctBoxCount = newCount;

  // Earning the star for one box has closed the toolbox, but the other boxes still need it.
  if (!AreAllBoxesCorrect()) return Page().UpdateToolbox(/*skipToolboxAnimation=*/false);
  // Only earn a star if the section expects one from this table, or it would take the star of another task.
  if (!record.userCanSelectCells && IsTask()) Page().MarkCorrect(*this);
}

void CETable::Reset() {
  if (record.userCanSelectCells) {
    for (const Ref<CFTableCell>& cell : cells) {
      cell->selectedByUser = cell->markedCorrect;
      if (cell->markedCorrect) cell->SetCorrectState(/*showIcon=*/true);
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
