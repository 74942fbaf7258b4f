// The pieces of a bar model: parts, bars and bracketed labels. Each shows its value in a caption, or "?" until the
// child puts a value from the toolbox there.
#pragma once

#include "engine/drawing/graphics/Line.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/text/formulas/FormulaText.h"

// Knows whether the finger is over it, also while that drags a value.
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

  void SetText(const std::string& plain);  // and takes its width

  FIELDS(label, labelBackground, dottedBorder, labelBorder, correctIcon, incorrectIcon)
};

class BarModel : public Component {
 public:
  static constexpr float minValue = 0.001f;

  float currentValue = 0;
  std::string customLabel, symbol;
  bool showing = true, fillByUser = false;
  bool correct = false;  // what lies in it is right
  bool graded = false;   // a check has confirmed that, and it can no longer be changed
  int source = -1;       // the toolbox's value that lies in it

  void SetCustomLabel(const std::string& text);  // one with a "/" that is no fraction is left out
  std::string AnswerText() const;                // without its unit
  std::string CaptionText() const;
  bool IsOpen() const { return fillByUser && !graded; }
  bool IsWaiting() const { return IsOpen() && placed.empty(); }
  bool HoveringOver() const;
  Ref<BarCaption> Caption() const { return object->GetBelow<BarCaption>(true); }

  void Place(const std::string& text, int from);
  void ShowGrade();
  void Reset();
  void Redraw();

 protected:
  virtual std::string OwnText() const;
  virtual void Paint(std::optional<Color> mark) = 0;  // none: its own colour
  virtual bool HasBoxedCaption() const { return false; }
  std::string UnitText(float value) const;

 private:
  std::string placed;
  bool judgedWrong = false, changedSinceCheck = false;
};

class BarModelPart : public BarModel {
 public:
  Template part;

  void SetColorName(const std::string& name);
  // Cuts it into equal cells. Its pivot is at its left end.
  void SetSize(Vec2 size, int cells = 1);

  FIELDS(part)

 private:
  Color fillColor;

  void Paint(std::optional<Color> mark) override;
};

// Each of its parts shows its share.
class BarModelBar : public BarModelPart {
 public:
  static constexpr int maxNumberOfParts = 10;
  int numberOfParts = 1;

 private:
  std::string OwnText() const override;
};

class BarModelLabel : public BarModel {
 public:
  Ref<Line> bracket;

  // Along a stretch of the model's edge, with the caption on the side to which `outwards` points.
  void Span(Vec2 from, Vec2 to, Vec2 outwards);

  FIELDS(bracket)

 private:
  Vec2 side;

  void Paint(std::optional<Color> mark) override;
  bool HasBoxedCaption() const override { return true; }
};
