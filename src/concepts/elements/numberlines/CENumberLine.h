// Base class of both number lines: the divisions and labels, the value that the child has reached, and marking.
//
// Division 0 is the left end, divisions 1 to n have labels, and n + 1 is the right end. Values are stored as numbers,
// and only converted to text for display.
#pragma once

#include "concepts/scrolling/Element.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/objects/Layouts.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/values/Decimal.h"

class NumberLineLabel : public Component {
 public:
  Ref<FormulaText> label;
  Ref<Graphic> bezel, border;  // visible while the label is selected

  const std::string& PlainText() const { return plainText; }
  void SetPlainText(const std::string& text, bool isFraction, bool isVertical);
  bool IsSelected() const { return border->object->ActiveSelf(); }
  void Show(bool isReadable, bool isSelected, Color colour);

  FIELDS(label, bezel, border)

 private:
  std::string plainText;
};

class CENumberLine : public Element {
 public:
  static constexpr int minLength = 2, maxLength = 21;

  Ref<SceneObject> axis, steps, labels;  // the axis has its origin at the centre of the line
  Ref<Graphic> line;
  Ref<SceneObject> touchArea;  // a drag that begins anywhere else scrolls the page
  Template label, lineDivision, endLineDivision;
  std::vector<Ref<NumberLineLabel>> labelList;
  std::vector<Ref<Graphic>> divisions;

  int NumberOfSteps() const { return numberOfSteps; }
  int StartingPosition() const { return std::clamp(record.startingPosition, 0, numberOfSteps); }
  double CurrentValue() const { return currentValue; }
  std::optional<int> DivisionAtCurrentValue() const;  // returns nothing if the value is between two divisions
  float DivisionToX(double division) const { return (division - (numberOfSteps + 1) / 2.0) * pitch; }

  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  void OnEnable() override { SetDragEnabled(IsDraggable()); }
  void OnDisable() override { SetDragEnabled(false); }

  FIELDS(axis, steps, labels, line, touchArea, label, lineDivision, endLineDivision)

 protected:
  double firstValue = 0, step = 1, currentValue = 0;
  int stepDenominator = 1;  // common denominator of the first value, the step and the labels, if they are fractions
  int decimalPlaces = 0;
  float labelsHeight = 0;
  bool hasJustCheckedAnswer = false;

  virtual float DefaultHeight() const = 0;
  virtual float HeightAboveLine() const = 0;  // returns the height needed above the line
  virtual void UpdateLabels() = 0;
  virtual bool IsDraggable() const { return !IsStatic(); }

  double Read(const std::string& text) const;
  static Decimal Rounded(double value) { return Decimal(value).Round(6); }
  double DivisionToValue(double division) const { return firstValue + (division - 1) * step; }
  double ValueToDivision(double value) const { return (value - firstValue) / step + 1; }
  double XToDivision(float x) const { return x / pitch + (numberOfSteps + 1) / 2.0; }
  double Target() const { return minTarget; }
  bool IsAlwaysLabelled(int division) const;
  void SetLineAndStepColour(Color colour);

 private:
  int numberOfSteps = minLength;
  double minTarget = 0, maxTarget = 0;
  float pitch = 1;

  void SetDragEnabled(bool on);
  void ReadRecord();
  int DecimalPlacesNeeded() const;  // for the labels
  // These return 0 if the number has too many digits to fit on the line.
  double ParseTarget(const std::string& text) const;
  double ParseFractionTarget(const std::string& text) const;
  std::string LabelText(int division) const;
  bool NeedsVerticalLabels() const;
  bool IsLabelVertical(const std::string& text) const;
  void BuildLabels();
  float CreateLabels();  // returns the width of the widest one
  void SizeElement();
  void BuildDivisions();
};
