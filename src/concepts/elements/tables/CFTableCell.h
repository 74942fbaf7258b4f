// One cell of a table. Where cells are chosen it takes the finger: a press toggles it, and in maths a sweep toggles
// every cell on its way.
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
  bool markedCorrect = false;  // it was right and chosen at a Check

  static Ref<CFTableCell> Of(const Element& element);  // empty outside a table
  static Element& TableOr(Element& element);           // whom the toolbox serves for it
  CETable& Table() const;

  void SetUp(int column, int row, Vec2 size);
  void FillWith(SceneObject& box) const;  // gives it the place and size of the inner panel
  bool UserCanSelectCells() const override;
  bool ContainsInteractiveElement() const;
  void MarkCorrect();
  void ToggleAnswerSelection();
  void AllowSweeping(bool allowed);  // off, a drag on it scrolls the page

  void SetStaticState();
  void SetSelectedState();
  void SetHoverState();
  void SetMissingState();
  void SetCorrectState(bool showIcon);
  void SetIncorrectState(bool showIcon);
  void ShowResultOfBox(bool isRight);  // the box in it has the tick or cross

  void PassPress(const PointerEvent& event) override { OnPointerDown(event); }
  void PassClick(const PointerEvent& event) override { OnPointerUp(event); }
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

  Ref<CFTableCell> reached;  // by the sweep that began here
  Vec2 sweptTo;

  bool CanBeChosen() const;
  void Sweep(const PointerEvent& event);
  void Show(const Look& look, bool withInnerPanel);
};
