// A circle or bar divided into equal parts. The child shades them by tapping, by swiping, or with the toolbox.
#pragma once

#include "concepts/scrolling/Element.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/objects/Layouts.h"
#include "engine/text/formulas/FormulaText.h"

// A cell of a bar, or a sector of a circle, which starts at the top and goes clockwise.
class DiagramSegment : public Graphic {
 public:
  float share = 0;           // the sector's share of the circle; 0 for a cell
  bool filled = false;       // shaded by the child
  bool locked = false;       // shaded from the start
  bool draggedOver = false;  // already toggled by the current tap or swipe

  bool Holds(Vec2 canvasPoint) const;
  void PopulateMesh(Mesh& mesh) override;

 private:
  bool IsCell() const { return share == 0; }
  void AddSector(Mesh& mesh) const;
};

class CEFractionDiagram : public Element {
 public:
  Ref<UIRoundedRect> background;
  Ref<FormulaText> label;
  Template segmentTemplate, circleLineTemplate;
  std::vector<Ref<DiagramSegment>> segments;  // clockwise from the top, or row by row

  std::string Type() const override { return ConceptConstants::elementFractionDiagram; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  bool IsCircle() const { return record.imageName == ConceptConstants::diagramCircle; }
  int MaxValue() const;
  int CurrentValue() const;  // includes locked parts

  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  void AddOrRemoveSegment(bool isPositive);

  void OnEnable() override { SetInputEnabled(!IsStatic()); }
  void OnDisable() override { SetInputEnabled(false); }
  void OnTap(const PointerEvent& event);
  void OnBeginDrag(const PointerEvent& event);
  void OnDrag(const PointerEvent& event);

  FIELDS(background, label, segmentTemplate, circleLineTemplate)
  ACTIONS(OnTap, OnBeginDrag, OnDrag)

 private:
  Vec2 lastDragPosition;
  double lastTapTime = -1;

  int MaxBarColumns() const { return record.twentyFrame ? 20 : 10; }
  bool HasTwoRows(int count) const;  // of a bar with this number of cells
  Color FillColor() const;
  void SetInputEnabled(bool on);
  void CreateSegments();
  void SizeBackground();
  void ArrangeSegmentsInCircle();
  void ArrangeSegmentsInBar();
  void BeginTogglingSegments();
  void ToggleSegmentAt(Vec2 canvasPoint);
  void Redraw();
  std::string LabelText() const;
};
