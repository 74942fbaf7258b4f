#include "concepts/elements/tables/CFTableCell.h"

#include <algorithm>

#include "concepts/elements/Swipe.h"
#include "concepts/elements/tables/CETable.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/input/IgnoredInput.h"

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
  const Vec2 bottomLeft(dots.Left(), dots.Bottom());
  const Vec2 topLeft(dots.Left(), dots.Top());
  const Vec2 topRight(dots.Right(), dots.Top());
  const Vec2 bottomRight(dots.Right(), dots.Bottom());
  dottedInnerStroke->SetPoints({bottomLeft, topLeft, topRight, bottomRight, bottomLeft});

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
  const bool isGrey = Table().IsStatic() || UserCanSelectCells();
  const uint32_t fillColour = record.highlighted ? 0xFFE94D : 0xFFFFFF;
  const uint32_t strokeColour = isGrey ? 0xCCCCCC : 0x80E6FF;
  Show({.fill = fillColour, .stroke = strokeColour}, /*withInnerPanel=*/false);
}

void CFTableCell::SetSelectedState() {
  constexpr Look highlightedLook{.fill = 0xFFE94D, .stroke = 0xCCCCCC};
  constexpr Look selectedLook{.fill = 0x4DAAFE, .stroke = 0x0072E4, .innerStroke = 0x0072E4};
  constexpr Look openLook{.fill = 0xCCF5FF, .stroke = 0x80E6FF, .innerStroke = 0x80E6FF};
  if (record.highlighted) Show(highlightedLook, /*withInnerPanel=*/false);
  else if (selectedByUser) Show(selectedLook, /*withInnerPanel=*/true);
  else Show(openLook, /*withInnerPanel=*/!ContainsInteractiveElement());
}

void CFTableCell::SetHoverState() { Show({0x4DDBFF, 0x4DDBFF, 0x80E6FF, 0xB3F0FF}, !ContainsInteractiveElement()); }

// Shows a right cell that the child hasn't selected, with a dotted line instead of the panel's usual one.
void CFTableCell::SetMissingState() {
  Show({0xFFBD80, 0xFFA24D}, /*withInnerPanel=*/true);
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

void CFTableCell::ShowBoxResult(bool isCorrect) {
  if (isCorrect) SetCorrectState(/*showIcon=*/false);
  else SetIncorrectState(/*showIcon=*/false);
}

// --- Selection

// Shows whether the child was right to select the cell, or not to select it.
void CFTableCell::MarkCorrect() {
  markedCorrect = record.correct && selectedByUser;
  if (markedCorrect) SetCorrectState(/*showIcon=*/true);
  else if (selectedByUser) SetIncorrectState(/*showIcon=*/true);
  else if (record.correct && CETable::AllowMultipleAnswers()) SetMissingState();
  else SetSelectedState();
}

void CFTableCell::ToggleAnswerSelection() {
  selectedByUser = !selectedByUser;
  SetSelectedState();
  if (!CETable::AllowMultipleAnswers()) {
    for (const Ref<CFTableCell>& other : Table().cells) {
      if (other == this) continue;
      other->selectedByUser = false;
      other->SetSelectedState();
    }
  }
  if (selectedByUser) PlayTTS();
}

bool CFTableCell::IsSelectable() const {
  const bool isTableOpen = UserCanSelectCells() && !Table().markedCorrect && !Table().IsStatic();
  return isTableOpen && !markedCorrect && !record.highlighted;
}

void CFTableCell::SetDragSelectEnabled(bool allowed) {
  const bool isListening = bool(object->Get<PointerEvents>());
  if (!isListening && allowed)
    ListenToPointer(*object, PointerKind::Drag, this, [this](const PointerEvent& event) { OnDragSelect(event); });
  if (!isListening && !allowed)  // a drag scrolls the page, so only a tap chooses the cell
    ListenToPointer(*object, PointerKind::Click, this, [this](const PointerEvent& event) { OnElementClicked(event); });
  object->Get<PointerEvents>()->SetEnabled(IsSelectable());
}

void CFTableCell::OnPointerDown(const PointerEvent& event) {
  if (!IsSelectable()) return;
  Table().Page().PrioritiseElement(Table());
  if (CETable::AllowMultipleAnswers()) ToggleByTap();
}

// Also called for a tap on the cell's speaker.
void CFTableCell::OnElementClicked(const PointerEvent& event) {
  const bool hasToggledOnPress = CETable::AllowMultipleAnswers();
  if (!hasToggledOnPress && IsSelectable()) ToggleByTap();
}

void CFTableCell::ToggleByTap() {
  Input::IgnoreSecondTapOn(object);  // a second tap would undo the first
  ToggleAnswerSelection();
}

// Toggles every cell that the finger has crossed since the last event. During a tap, the finger may slip over the
// cell's edge without changing the neighbouring cell.
void CFTableCell::OnDragSelect(const PointerEvent& event) {
  if (event.MayBeTap()) return;
  const bool isSwipeStart = !Table().ShouldToggleAnswerSelection;
  if (isSwipeStart) {
    Table().ShouldToggleAnswerSelection = true;
    lastDragPosition = event.pressPosition;
    reached = this;  // OnPointerDown has already toggled this cell
  }

  for (Vec2 position : PointsOnSwipe(lastDragPosition, event.position)) {
    const Ref<SceneObject> hit = Input::TopmostObjectAt(position);
    const Ref<CFTableCell> cell = hit ? hit->GetInParents<CFTableCell>() : nullptr;
    if (cell == reached) continue;
    reached = cell;
    const bool isInThisTable = cell && &cell->Table() == &Table();
    if (isInThisTable && cell->IsSelectable()) cell->ToggleAnswerSelection();
  }
  lastDragPosition = event.position;
}

void CFTableCell::OnPointerUp(const PointerEvent& event) { Table().ShouldToggleAnswerSelection = false; }

void CFTableCell::OnPointerEnter(const PointerEvent& event) {
  const bool isSwiping = Table().ShouldToggleAnswerSelection;
  if (!IsSelectable() || !CETable::AllowMultipleAnswers() || isSwiping) return;
  if (!selectedByUser) SetHoverState();
}

void CFTableCell::OnPointerExit(const PointerEvent& event) {
  if (IsSelectable() && CETable::AllowMultipleAnswers() && !selectedByUser) SetSelectedState();
}
