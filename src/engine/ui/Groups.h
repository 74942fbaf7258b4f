// Groups arrange their children in a row, a column or a grid. Layout.h explains how large each child gets.
//
//   <row gap="16" margin="32 32 8 8"> <image/> <text anchor="wide"/> </row>
//   <grid columns="3" cell="200 80" gap="16"> … </grid>
//
// Row and Column: gap="16"
//                 expand = "None", "Wide", "High" or "Both": the children share all the space
//                 keepSizes="yes": sets the positions of the children, but not their sizes, except for those that are
//                 anchored "wide" or "high", have a Fitter, or are groups without a size of their own
// Grid:           cell="200 80"    gap="16" or "16 8"    columns="3" or rows="2", or neither for as many as fit
//                 corner = "TopLeft", "TopRight", "BottomLeft", "BottomRight": where the first child goes
//                 byColumn="yes": fills one column after the other
// All:            margin="32" or "left right top bottom"
//                 align="top left", "centre", …: where the children go if there is space to spare.
//                 Default: left for a row, top for a column, top left for a grid
//
// A disabled group leaves its children where they are.
#pragma once

#include "engine/text/TextGraphic.h"
#include "engine/ui/LayoutBox.h"

class LayoutGroup : public LayoutPart {
 public:
  void SetMargin(const Edges& value) { Change(margin, value); }
  const Edges& Margin() const { return margin; }

  // Called by the layout.
  virtual SizeRequest Measure(LayoutBox& box, Axis axis) const = 0;
  virtual void Arrange(LayoutBox& box, Axis axis) const = 0;
  virtual bool KeepsChildSizes() const { return false; }

  FIELDS(margin, align)

 protected:
  explicit LayoutGroup(TextAlign align) : align(align) {}

  Edges margin;
  TextAlign align;

  float Before(Axis axis) const { return axis == Axis::X ? margin.left : margin.top; }
  float TotalMargin(Axis axis) const {
    return axis == Axis::X ? margin.left + margin.right : margin.top + margin.bottom;
  }
  // Returns 0 for the left or top edge, 0.5 for the middle, 1 for the right or bottom edge.
  float Alignment(Axis axis) const { return On(AlignmentFraction(align), axis); }
};

enum class Expand { None, Wide, High, Both };

class LinearGroup : public LayoutGroup {
 public:
  void SetGap(float value) { Change(gap, value); }

  SizeRequest Measure(LayoutBox& box, Axis axis) const override;
  void Arrange(LayoutBox& box, Axis axis) const override;
  bool KeepsChildSizes() const override { return keepSizes; }

  FIELDS(gap, expand, keepSizes)

 protected:
  explicit LinearGroup(TextAlign align) : LayoutGroup(align) {}
  virtual Axis MainAxis() const = 0;

 private:
  float gap = 0;
  Expand expand = Expand::None;
  bool keepSizes = false;

  bool ExpandsChildren(Axis axis) const {
    return expand == Expand::Both || expand == (axis == Axis::X ? Expand::Wide : Expand::High);
  }
  // The sums of what the children ask for along the main axis.
  struct Totals {
    float minimum = 0, preferred = 0, flexible = 0;
    int count = 0;
  };
  Totals AddUpRequests(LayoutBox& box) const;
  float FlexibilityOf(const SizeRequest& request) const;
  void ArrangeOnMainAxis(LayoutBox& box) const;
  void ArrangeOnCrossAxis(LayoutBox& box, Axis axis) const;
};

class Row : public LinearGroup {
 public:
  Row() : LinearGroup(TextAlign::Left) {}
  Axis MainAxis() const override { return Axis::X; }
};

class Column : public LinearGroup {
 public:
  Column() : LinearGroup(TextAlign::Top) {}
  Axis MainAxis() const override { return Axis::Y; }
};

enum class GridCorner { TopLeft, TopRight, BottomLeft, BottomRight };

class Grid : public LayoutGroup {
 public:
  Grid() : LayoutGroup(TextAlign::TopLeft) {}
  void SetCellSize(Vec2 size) { Change(cell, size); }
  void SetGap(Vec2 value) { Change(gap, value); }
  void SetColumns(int count) { Change(columns, count); }  // 0: not fixed
  void SetRows(int count) { Change(rows, count); }
  void SetFillsByColumn(bool on) { Change(byColumn, on); }

  SizeRequest Measure(LayoutBox& box, Axis axis) const override;
  void Arrange(LayoutBox& box, Axis axis) const override;

  FIELDS(cell, gap, columns, rows, corner, byColumn)

 private:
  Vec2 cell{100, 100}, gap;
  int columns = 0, rows = 0;
  GridCorner corner = GridCorner::TopLeft;
  bool byColumn = false;

  struct Counts {
    int columns, rows;
  };
  Counts Count(int children, float width) const;
  float Span(int cells, Axis axis) const;
  bool IsReversed(Axis axis) const;
};
