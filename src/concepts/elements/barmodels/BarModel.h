// The pieces of a bar model: parts, bars and bracketed labels. Each shows its value in a caption, or "?" until the
// child puts a value from the toolbox there.
#pragma once

#include "engine/drawing/graphics/Line.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/text/formulas/FormulaText.h"

// Tracks whether the pointer is over this object, even while the child is dragging a value.
class LabelReceiver : public Component, public HandlesPointerEnter, public HandlesPointerExit {
 public:
  bool pointerInBounds = false;

  void OnPointerEnter(const PointerEvent& event) override { pointerInBounds = true; }
  void OnPointerExit(const PointerEvent& event) override { pointerInBounds = false; }
};

class BarCaption : public LabelReceiver {
 public:
  Ref<FormulaText> label;
  Ref<Graphic> labelBackground;
  Ref<Line> dottedBorder;
  Ref<SceneObject> labelBorder, correctIcon, incorrectIcon;

  void SetText(const std::string& plain);  // also fits the width to the text

  FIELDS(label, labelBackground, dottedBorder, labelBorder, correctIcon, incorrectIcon)

 private:
  float WidthOfText() const;
  void DrawDottedBorder();
};

class BarModel : public Component {
 public:
  static constexpr float minValue = 0.001f;

  float currentValue = 0;
  std::string customLabel, symbol;
  bool showing = true;  // its value is visible; ignored if the child fills it in
  bool fillByUser = false;
  bool correct = false;  // the value placed here is right
  bool graded = false;   // a check has found it correct, so it can't be changed any more
  int source = -1;       // button index of the toolbox value placed here, or -1

  void SetCustomLabel(const std::string& text);  // ignores text with a "/" that isn't a fraction
  std::string AnswerText() const;                // without the unit
  std::string CaptionText() const;
  bool AcceptsValue() const { return fillByUser && !graded; }
  bool IsMissingValue() const { return AcceptsValue() && placed.empty(); }
  bool HoveringOver() const;
  Ref<BarCaption> Caption() const { return object->GetInSubtree<BarCaption>(true); }

  void Place(const std::string& text, int from);
  void Grade();
  void Reset();
  void Redraw();

 protected:
  virtual std::string LabelOrValue() const;
  virtual void Paint(std::optional<Color> mark) = 0;  // without a mark, uses the piece's own colour
  virtual bool HasBoxedCaption() const { return false; }
  std::string FormatWithUnit(float value) const;

 private:
  std::string placed;
  bool markedIncorrect = false;  // by the last check; the cross stays until the next one, even on a new value
  bool changedSinceCheck = false;
};

class BarModelPart : public BarModel {
 public:
  Template part;

  void SetColorByName(const std::string& name);
  // Also divides the piece into equal cells. Its pivot is at its left end.
  void SetSize(Vec2 size, int cells = 1);

  FIELDS(part)

 private:
  Color fillColor;

  void Paint(std::optional<Color> mark) override;
};

// A bar that can be divided into equal parts, each of which shows its share of the value.
class BarModelBar : public BarModelPart {
 public:
  static constexpr int maxNumberOfParts = 10;
  int numberOfParts = 1;

 private:
  std::string LabelOrValue() const override;
};

class BarModelLabel : public BarModel {
 public:
  Ref<Line> bracket;

  // Draws the bracket along the model's edge, with the caption on the side that `outwards` points to.
  void Span(Vec2 from, Vec2 to, Vec2 outwards);

  FIELDS(bracket)

 private:
  Vec2 side;

  void Paint(std::optional<Color> mark) override;
  void PlaceCaption();
  bool HasBoxedCaption() const override { return true; }
};
