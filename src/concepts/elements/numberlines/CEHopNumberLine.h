// A number line on which the child makes hops: with the toolbox's buttons, or freely, by dragging or with two taps.
#pragma once

#include "concepts/elements/numberlines/CENumberLine.h"
#include "engine/drawing/graphics/Line.h"

// An arc labelled with the size of the hop. Hops to the right are above the line, others are below the labels.
class NumberLineHop : public Component {
 public:
  Ref<Line> arc, arrow;
  Ref<FormulaText> text;

  void SetUp(float fromX, float toX, float thickness, Color colour);

  FIELDS(arc, arrow, text)

 private:
  void PlaceArrowhead(const std::vector<Vec2>& arcPoints);
};

class CEHopNumberLine : public CENumberLine {
 public:
  Ref<SceneObject> positiveHopContainer, negativeHopContainer;
  Template hop;

  std::string Type() const override { return ConceptConstants::elementHopNumberline; }
  bool LineSelected() const { return lineSelected; }
  void UpdateHopButtons();
  void MoveWithHop(int buttonIndex);

  void SetUpProperties() override;
  void Reset() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnTap(const PointerEvent& event);
  void OnDrag(const PointerEvent& event);
  void OnEndDrag(const PointerEvent& event);

  FIELDS(positiveHopContainer, negativeHopContainer, hop)
  ACTIONS(OnTap, OnDrag, OnEndDrag)

 private:
  bool lineSelected = false, wasSelected = false;  // wasSelected is the state before the latest press
  Ref<NumberLineHop> incompleteHop;

  float DefaultHeight() const override {
    return ShowsHops() && ValueToDivision(Target()) > StartingPosition() ? 280 : 450;
  }
  float HeightAboveLine() const override { return 190; }
  void UpdateLabels() override;
  bool IsDraggable() const override { return record.freeformHops && !IsStatic(); }
  bool ShowsHops() const { return IsStatic() && !record.minTargetValue.empty(); }
  void SetLineSelected(bool on);
  std::optional<double> HopSizeForButton(int index) const;
  bool CanHop(double by) const;
  std::optional<double> DestinationAt(float x) const;  // returns nothing beyond the ends of the line
  void MoveWithPointer(const PointerEvent& event);
  void HopTo(double destination);
  Ref<NumberLineHop> CreateHop(float toX, double value, bool incomplete);
  // Returns the hop's size with its sign, such as "+ 2" or "-1/4". Lines without fractions ignore `fractionText`.
  std::string FormatSigned(double value, const std::string& fractionText) const;
  // Compares the sizes with their signs, so on a line with a positive step, only hops to the right can be large.
  bool IsLarge(double hopSize) const { return Rounded(hopSize) > Rounded(step); }
  double NearestFractionTo(double value) const;
};
