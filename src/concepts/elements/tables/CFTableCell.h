// A cell of a table. If the child has to select cells, a tap toggles the cell, and in maths, a swipe toggles every
// cell it crosses.
#pragma once

#include "concepts/scrolling/Frame.h"
#include "engine/drawing/graphics/Line.h"

class CETable;

class CFTableCell : public Frame,
                    public HandlesPointerDown,
                    public HandlesPointerUp,
                    public HandlesPointerEnter,
                    public HandlesPointerExit {
 public:
  Ref<Graphic> stroke, innerFill, innerStroke;
  Ref<Line> dottedInnerStroke;
  Ref<Graphic> outerStrokeTop, outerStrokeBottom, outerStrokeLeft, outerStrokeRight;
  Ref<SceneObject> correctIcon, incorrectIcon;
  bool selectedByUser = false;
  bool markedCorrect = false;  // was selected and right when the answer was checked

  static Ref<CFTableCell> Of(const Element& element);  // null outside a table
  static Element& TableOrSelf(Element& element);  // returns the element's table, or if it isn't in one, the element
  CETable& Table() const;

  void SetUp(int column, int row, Vec2 size);
  void FitToInnerPanel(SceneObject& box) const;  // gives the box the position and size of the inner panel
  bool UserCanSelectCells() const override;
  bool ContainsInteractiveElement() const;  // a box that fills the cell, not one in a sentence
  void MarkCorrect();                       // shows if the child's choice was right
  void ToggleAnswerSelection();
  void SetDragSelectEnabled(bool allowed);  // if false, dragging on the cell scrolls the page

  void SetStaticState();
  void SetSelectedState();  // shows if the cell is selected
  void SetHoverState();
  void SetMissingState();
  void SetCorrectState(bool showIcon);
  void SetIncorrectState(bool showIcon);
  void ShowBoxResult(bool isCorrect);  // the tick or cross is on the box, not on the cell

  void OnElementPressed(const PointerEvent& event) override { OnPointerDown(event); }
  void OnElementClicked(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

  FIELDS(stroke, innerFill, innerStroke, dottedInnerStroke, outerStrokeTop, outerStrokeBottom, outerStrokeLeft,
         outerStrokeRight, correctIcon, incorrectIcon)

 private:
  struct Look {
    uint32_t fill, stroke, innerStroke = 0, innerFill = 0xFFFFFF;
  };

  Ref<CFTableCell> reached;  // the last cell reached by a swipe that began here
  Vec2 lastDragPosition;

  bool IsSelectable() const;
  void ToggleByTap();
  void OnDragSelect(const PointerEvent& event);
  void Show(const Look& look, bool withInnerPanel);  // a box in the cell replaces the panel
};
