#include "concepts/elements/tables/CFTableCell.h"

#include <algorithm>

#include "concepts/elements/tables/CETable.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/input/SecondTap.h"

COMPONENT(CFTableCell)

Ref<CFTableCell> CFTableCell::Of(const Element& element) { return element.object->GetInParents<CFTableCell>(); }
Element& CFTableCell::TableOrSelf(Element& element) { return Of(element) ? Of(element)->Table() : element; }
CETable& CFTableCell::Table() const { return *object->GetInParents<CETable>(); }
bool CFTableCell::UserCanSelectCells() const { return Table().record.userCanSelectCells; }

bool CFTableCell::ContainsInteractiveElement() const {
  using namespace ConceptConstants;
  static const Names boxes = {elementTextInput, elementDropdown, elementFractionInput};
  return std::ranges::any_of(content, [](const Ref<Element>& element) { return boxes.Contains(element->Type()); });
}

void CFTableCell::SetUp(int column, int row, Vec2 size) {
  record.columnIndex = column;
  record.rowIndex = row;
  object->SetSize(size);
  const Rect dots = dottedInnerStroke->object->LocalRect();
  dottedInnerStroke->SetPoints({dots.Position(),
                                {dots.Left(), dots.Top()},
                                {dots.Right(), dots.Top()},
                                {dots.Right(), dots.Bottom()},
                                dots.Position()});
  outerStrokeTop->object->SetActive(row == 0);
  outerStrokeBottom->object->SetActive(row == Table().NumberOfTilesAlongYAxis() - 1);
  outerStrokeLeft->object->SetActive(column == 0);
  outerStrokeRight->object->SetActive(column == Table().NumberOfTilesAlongXAxis() - 1);
}

void CFTableCell::FitToInnerPanel(SceneObject& box) const {
  box.SetSize(innerFill->object->Size());
  box.SetLocalPosition({});
}

// --- Appearance

void CFTableCell::Show(const Look& look, bool withInnerPanel) {
  fill->SetColor(Color::Hex(look.fill));
  for (const Ref<Graphic>& line : {stroke, outerStrokeTop, outerStrokeBottom, outerStrokeLeft, outerStrokeRight})
    line->SetColor(Color::Hex(look.stroke));
  innerFill->SetColor(Color::Hex(look.innerFill));
  innerStroke->SetColor(Color::Hex(look.innerStroke));
  innerFill->object->SetActive(withInnerPanel);
  innerStroke->object->SetActive(withInnerPanel);
  for (const Ref<SceneObject>& mark : {correctIcon, incorrectIcon, dottedInnerStroke->object}) mark->SetActive(false);
}

void CFTableCell::SetStaticState() {
  const bool isPlain = Table().IsStatic() || UserCanSelectCells();
  Show({record.highlighted ? 0xFFE94Du : 0xFFFFFFu, isPlain ? 0xCCCCCCu : 0x80E6FFu}, false);
}

void CFTableCell::SetSelectedState() {
  if (record.highlighted) Show({0xFFE94D, 0xCCCCCC}, false);
  else if (selectedByUser) Show({0x4DAAFE, 0x0072E4, 0x0072E4}, true);
  else Show({0xCCF5FF, 0x80E6FF, 0x80E6FF}, !ContainsInteractiveElement());
}

void CFTableCell::SetHoverState() { Show({0x4DDBFF, 0x4DDBFF, 0x80E6FF, 0xB3F0FF}, !ContainsInteractiveElement()); }

void CFTableCell::SetMissingState() {
  Show({0xFFBD80, 0xFFA24D}, true);
  innerStroke->object->SetActive(false);
  dottedInnerStroke->object->SetActive(true);
}

void CFTableCell::SetCorrectState(bool showIcon) {
  Show({0x82E9AC, 0x50E08B, 0x05D359}, !ContainsInteractiveElement());
  correctIcon->SetActive(showIcon);
  correctIcon->SetAsLastSibling();
}

void CFTableCell::SetIncorrectState(bool showIcon) {
  Show({0xFEB3C0, 0xFE8096, 0xFD4D6C}, !ContainsInteractiveElement());
  incorrectIcon->SetActive(showIcon);
  incorrectIcon->SetAsLastSibling();
}

void CFTableCell::ShowBoxResult(bool isCorrect) { isCorrect ? SetCorrectState(false) : SetIncorrectState(false); }

// --- Selection

void CFTableCell::MarkCorrect() {
  markedCorrect = record.correct && selectedByUser;
  if (markedCorrect) SetCorrectState(true);
  else if (selectedByUser) SetIncorrectState(true);
  else if (record.correct && CETable::AllowMultipleAnswers()) SetMissingState();
  else SetSelectedState();
}

void CFTableCell::ToggleAnswerSelection() {
  selectedByUser = !selectedByUser;
  SetSelectedState();
  for (const Ref<CFTableCell>& other : Table().cells) {
    if (other == this || CETable::AllowMultipleAnswers()) continue;
    other->selectedByUser = false;
    other->SetSelectedState();
  }
  if (selectedByUser) PlayTTS();
}

bool CFTableCell::IsSelectable() const {
  return UserCanSelectCells() && !Table().markedCorrect && !Table().IsStatic() && !markedCorrect && !record.highlighted;
}

void CFTableCell::SetDragSelectEnabled(bool allowed) {
  Ref<PointerEvents> sweep = object->Get<PointerEvents>();
  if (!sweep)
    ListenToPointer(*object, PointerKind::Drag, this, [this](const PointerEvent& event) { OnDragSelect(event); });
  object->Get<PointerEvents>()->SetEnabled(allowed && IsSelectable());
}

void CFTableCell::OnPointerDown(const PointerEvent& event) {
  if (!IsSelectable()) return;
  Input::IgnoreSecondTapOn(object);  // a second tap would undo the first
  Table().Page().PrioritiseElement(Table());
  ToggleAnswerSelection();
}

// Toggles every cell that the finger has crossed since the last event. During a tap, the finger may slip over the
// cell's edge without changing the neighbouring cell.
void CFTableCell::OnDragSelect(const PointerEvent& event) {
  if (event.MayBeTap()) return;
  if (!std::exchange(Table().ShouldToggleAnswerSelection, true)) {
    lastDragPosition = event.pressPosition;
    reached = this;
  }
  const int steps = 1 + Distance(lastDragPosition, event.position) / 16;
  for (int i = 1; i <= steps; i++) {
    const Ref<SceneObject> hit = Input::TopmostObjectAt(Lerp(lastDragPosition, event.position, float(i) / steps));
    const Ref<CFTableCell> cell = hit ? hit->GetInParents<CFTableCell>() : nullptr;
    if (cell == reached) continue;
    reached = cell;
    if (cell && &cell->Table() == &Table() && cell->IsSelectable()) cell->ToggleAnswerSelection();
  }
  lastDragPosition = event.position;
}

void CFTableCell::OnPointerUp(const PointerEvent& event) { Table().ShouldToggleAnswerSelection = false; }

void CFTableCell::OnPointerEnter(const PointerEvent& event) {
  if (!IsSelectable() || !CETable::AllowMultipleAnswers() || Table().ShouldToggleAnswerSelection) return;
  if (!selectedByUser) SetHoverState();
}

void CFTableCell::OnPointerExit(const PointerEvent& event) {
  if (IsSelectable() && CETable::AllowMultipleAnswers() && !selectedByUser) SetSelectedState();
}
