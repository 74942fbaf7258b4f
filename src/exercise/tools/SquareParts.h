// The parts of the multiplication square.
#pragma once

#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/tasks/Task.h"

class MultiplicationSquare;

// A cell with a product, the heading of a row or column, or the corner, which highlights the square numbers.
class MSTile : public Component, public HandlesPointerDown, public HandlesPointerUp, public HandlesPointerEnter {
 public:
  enum class Type { Internal, Row, Column, Square };

  Ref<Image> highlightOverlay, tileBack, tilePattern;
  Ref<MultiplicationSquare> parent;
  Type type = Type::Internal;
  int number = 0;  // products are numbered down the columns
  bool isHighlighted = false;
  Color overrideColor = Color(1, 1, 1, 1);
  int overridePattern = 1;

  void SetHighlight(bool should);  // true makes the highlight stronger each time; false doesn't remove it
  void ClearHighlight();
  void SetColor(const Color& colour, int pattern);

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;

  FIELDS(highlightOverlay, tileBack, tilePattern)

 private:
  void Touch();
};

// A group of cells: the headings of one side, or the products.
class MSGroup : public Component {
 public:
  MSTile::Type type = MSTile::Type::Internal;
  FIELDS(type)
};

// A button that pans the view for as long as it's held, faster and faster.
class MSPan : public Component,
              public HandlesPointerDown,
              public HandlesPointerUp,
              public HandlesPointerEnter,
              public HandlesPointerExit {
 public:
  Event<> onPan;

  void OnPointerDown(const PointerEvent&) override { Hold(); }
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent&) override { repeating.Stop(); }
  void OnPointerExit(const PointerEvent&) override { repeating.Stop(); }

  FIELDS(onPan)

 private:
  Routine repeating;

  void Hold();
  Routine Repeat();
};

// A colour swatch. Each colour has its own pattern, for children who can't tell the colours apart.
class MSColorPicker : public Component, public HandlesPointerDown, public HandlesPointerClick {
 public:
  Color overrideColor = Color(1, 1, 1, 1);
  int pattern = 1;

  void OnPointerDown(const PointerEvent&) override {}  // otherwise, the square would clear its highlights
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(overrideColor, pattern)
};
