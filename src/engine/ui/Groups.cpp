#include "engine/ui/Groups.h"

#include <algorithm>

#include "engine/objects/Layouts.h"

COMPONENT(LayoutGroup)
COMPONENT(LinearGroup)
COMPONENT(Row)
COMPONENT(Column)
COMPONENT(Grid)
ELEMENT(row, "Row")
ELEMENT(column, "Column")
ELEMENT(grid, "Grid")

// --- Row and column

SizeRequest LinearGroup::Measure(LayoutBox& box, Axis axis) const {
  const bool isMainAxis = axis == MainAxis();
  SizeRequest total;
  int count = 0;
  box.ForEachArrangedChild([&](LayoutBox& child) {
    const SizeRequest& request = child.GetSizeRequest(axis);
    ++count;
    if (isMainAxis) {
      total.minimum += request.minimum;
      total.preferred += request.preferred;
      total.flexible += request.flexible;
    } else {
      total.minimum = std::max(total.minimum, request.minimum);
      total.preferred = std::max(total.preferred, request.preferred);
      total.flexible = std::max(total.flexible, request.flexible);
    }
  });

  const float totalGap = isMainAxis ? gap * std::max(0, count - 1) : 0;
  const float extra = TotalMargin(axis) + totalGap;
  total.minimum += extra;
  total.preferred += extra;
  if (ExpandsChildren(axis)) total.flexible = std::max(total.flexible, 1.f);  // the group itself takes spare room, too
  return total;
}

void LinearGroup::Arrange(LayoutBox& box, Axis axis) const {
  if (axis == MainAxis()) ArrangeOnMainAxis(box);
  else ArrangeOnCrossAxis(box, axis);
}

// Returns the child's share of the spare room along the main axis.
float LinearGroup::FlexibilityOf(const SizeRequest& request) const {
  return ExpandsChildren(MainAxis()) ? std::max(request.flexible, 1.f) : request.flexible;
}

LinearGroup::Totals LinearGroup::AddUpRequests(LayoutBox& box) const {
  Totals totals;
  box.ForEachArrangedChild([&](LayoutBox& child) {
    const SizeRequest& request = child.GetSizeRequest(MainAxis());
    totals.minimum += request.minimum;
    totals.preferred += request.preferred;
    totals.flexible += FlexibilityOf(request);
    ++totals.count;
  });
  return totals;
}

// If there isn't enough room, all children shrink in proportion towards their minimum size. Spare room goes to the
// flexible children.
void LinearGroup::ArrangeOnMainAxis(LayoutBox& box) const {
  const Axis axis = MainAxis();
  const Totals totals = AddUpRequests(box);
  const float room = box.Size(axis) - TotalMargin(axis) - gap * std::max(0, totals.count - 1);
  float growth = 1;  // from 0, where all children have their minimum size, to 1, where they have their preferred size
  const bool canShrink = totals.preferred > totals.minimum;
  if (canShrink) growth = std::clamp((room - totals.minimum) / (totals.preferred - totals.minimum), 0.f, 1.f);
  const float spareRoom = room - Lerp(totals.minimum, totals.preferred, growth);  // negative if the children overflow
  const bool childrenTakeSpareRoom = totals.flexible > 0 && spareRoom > 0;

  float start = Before(axis);
  if (!childrenTakeSpareRoom) start += spareRoom * Alignment(axis);
  box.ForEachArrangedChild([&](LayoutBox& child) {
    const SizeRequest& request = child.GetSizeRequest(axis);
    float slot = Lerp(request.minimum, request.preferred, growth);
    if (childrenTakeSpareRoom) slot += spareRoom * FlexibilityOf(request) / totals.flexible;
    const float size = request.fixed ? request.preferred : slot;
    child.Place(axis, start + (slot - size) * Alignment(axis), size);
    start += slot + gap;
  });
}

void LinearGroup::ArrangeOnCrossAxis(LayoutBox& box, Axis axis) const {
  const float room = box.Size(axis) - TotalMargin(axis);
  box.ForEachArrangedChild([&](LayoutBox& child) {
    const SizeRequest& request = child.GetSizeRequest(axis);
    const bool fillsRoom = request.flexible > 0 || ExpandsChildren(axis);
    const float wantedSize = fillsRoom ? room : std::min(room, request.preferred);
    const float size = request.fixed ? request.preferred : std::max(request.minimum, wantedSize);
    child.Place(axis, Before(axis) + (room - size) * Alignment(axis), size);
  });
}

// --- Grid

static int CountArrangedChildren(LayoutBox& box) {
  int count = 0;
  box.ForEachArrangedChild([&](LayoutBox&) { ++count; });
  return count;
}

static int LinesNeeded(int children, int perLine) { return (children + perLine - 1) / perLine; }

Grid::Counts Grid::Count(int children, float width) const {
  if (columns > 0) return {columns, LinesNeeded(children, columns)};
  if (rows > 0) return {LinesNeeded(children, rows), rows};

  const float columnWidth = cell.x + gap.x;
  const float room = width - TotalMargin(Axis::X) + gap.x;  // the last column needs no gap
  int fittingColumns = 1;
  // Despite rounding errors, a column that fits exactly must count.
  if (columnWidth > 0) fittingColumns = std::clamp(int(room / columnWidth + 0.001f), 1, std::max(1, children));
  return {fittingColumns, LinesNeeded(children, fittingColumns)};
}

float Grid::Span(int cells, Axis axis) const {
  if (cells <= 0) return 0;
  return cells * (On(cell, axis) + On(gap, axis)) - On(gap, axis);
}

SizeRequest Grid::Measure(LayoutBox& box, Axis axis) const {
  const int children = CountArrangedChildren(box);
  const Counts counts = Count(children, box.Size(Axis::X));
  if (axis == Axis::Y) {
    const float height = TotalMargin(axis) + Span(counts.rows, axis);
    return {.minimum = height, .preferred = height};
  }

  int minColumns = counts.columns;
  int preferredColumns = counts.columns;
  const bool isFixed = columns != 0 || rows != 0;
  if (!isFixed) {  // the width can be anything from one column to all children in one line
    minColumns = std::min(children, 1);
    preferredColumns = children;
  }
  return {.minimum = TotalMargin(axis) + Span(minColumns, axis),
          .preferred = TotalMargin(axis) + Span(preferredColumns, axis)};
}

// Returns true if the first child goes to the right, or to the bottom.
bool Grid::IsReversed(Axis axis) const {
  const bool startsAtRight = corner == GridCorner::TopRight || corner == GridCorner::BottomRight;
  const bool startsAtBottom = corner == GridCorner::BottomLeft || corner == GridCorner::BottomRight;
  return axis == Axis::X ? startsAtRight : startsAtBottom;
}

// Fills line by line. A line is a row, or a column if `byColumn` is set.
void Grid::Arrange(LayoutBox& box, Axis axis) const {
  const int children = CountArrangedChildren(box);
  if (children == 0) return;

  const Counts counts = Count(children, box.Size(Axis::X));
  const int cellsPerLine = byColumn ? counts.rows : counts.columns;
  const Axis lineAxis = byColumn ? Axis::Y : Axis::X;
  const bool isAlongLine = axis == lineAxis;
  const int usedCells = isAlongLine ? std::min(cellsPerLine, children) : LinesNeeded(children, cellsPerLine);
  const bool isReversed = IsReversed(axis);
  const float spareRoom = box.Size(axis) - TotalMargin(axis) - Span(usedCells, axis);
  const float start = Before(axis) + spareRoom * Alignment(axis);

  int index = 0;
  box.ForEachArrangedChild([&](LayoutBox& child) {
    int cellIndex = isAlongLine ? index % cellsPerLine : index / cellsPerLine;
    if (isReversed) cellIndex = usedCells - 1 - cellIndex;
    child.Place(axis, start + cellIndex * (On(cell, axis) + On(gap, axis)), On(cell, axis));
    ++index;
  });
}
