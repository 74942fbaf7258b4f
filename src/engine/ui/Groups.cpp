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
  SizeRequest all;
  int count = 0;
  box.ForEachArrangedChild([&](LayoutBox& child) {
    const SizeRequest& request = child.GetSizeRequest(axis);
    ++count;
    if (axis == MainAxis()) {
      all.minimum += request.minimum;
      all.preferred += request.preferred;
      all.flexible += request.flexible;
    } else {
      all.minimum = std::max(all.minimum, request.minimum);
      all.preferred = std::max(all.preferred, request.preferred);
      all.flexible = std::max(all.flexible, request.flexible);
    }
  });
  float around = TotalMargin(axis) + (axis == MainAxis() ? gap * std::max(0, count - 1) : 0);
  all.minimum += around;
  all.preferred += around;
  if (ExpandsChildren(axis)) all.flexible = std::max(all.flexible, 1.f);
  return all;
}

void LinearGroup::Arrange(LayoutBox& box, Axis axis) const {
  axis == MainAxis() ? ArrangeOnMainAxis(box) : ArrangeOnCrossAxis(box, axis);
}

// If there isn't enough room, all children shrink in proportion towards their minimum size. Spare room goes to the
// flexible children.
void LinearGroup::ArrangeOnMainAxis(LayoutBox& box) const {
  Axis along = MainAxis();
  auto flexibility = [&](const SizeRequest& request) {
    return ExpandsChildren(along) ? std::max(request.flexible, 1.f) : request.flexible;
  };
  float minimum = 0, preferred = 0, flexible = 0;
  int count = 0;
  box.ForEachArrangedChild([&](LayoutBox& child) {
    const SizeRequest& request = child.GetSizeRequest(along);
    minimum += request.minimum;
    preferred += request.preferred;
    flexible += flexibility(request);
    ++count;
  });
  float room = box.Size(along) - TotalMargin(along) - gap * std::max(0, count - 1);
  float share = preferred > minimum ? std::clamp((room - minimum) / (preferred - minimum), 0.f, 1.f) : 1;
  float left = room - Lerp(minimum, preferred, share);
  float start = Before(along);
  if (flexible == 0 || left < 0) start += left * Alignment(along);

  box.ForEachArrangedChild([&](LayoutBox& child) {
    const SizeRequest& request = child.GetSizeRequest(along);
    float slot = Lerp(request.minimum, request.preferred, share);
    if (flexible > 0 && left > 0) slot += left * flexibility(request) / flexible;
    float size = request.fixed ? request.preferred : slot;
    child.Place(along, start + (slot - size) * Alignment(along), size);
    start += slot + gap;
  });
}

void LinearGroup::ArrangeOnCrossAxis(LayoutBox& box, Axis axis) const {
  float room = box.Size(axis) - TotalMargin(axis);
  box.ForEachArrangedChild([&](LayoutBox& child) {
    const SizeRequest& request = child.GetSizeRequest(axis);
    float most = request.flexible > 0 || ExpandsChildren(axis) ? room : std::min(room, request.preferred);
    float size = request.fixed ? request.preferred : std::max(request.minimum, most);
    child.Place(axis, Before(axis) + (room - size) * Alignment(axis), size);
  });
}

// --- Grid

static int LinesNeeded(int children, int perLine) { return (children + perLine - 1) / perLine; }

Grid::Counts Grid::Count(int children, float width) const {
  if (columns > 0) return {columns, LinesNeeded(children, columns)};
  if (rows > 0) return {LinesNeeded(children, rows), rows};
  float room = width - TotalMargin(Axis::X) + gap.x, each = cell.x + gap.x;
  int fitting = each > 0 ? std::clamp(int(room / each + 0.001f), 1, std::max(1, children)) : 1;
  return {fitting, LinesNeeded(children, fitting)};
}

float Grid::Span(int cells, Axis axis) const {
  return cells > 0 ? cells * (On(cell, axis) + On(gap, axis)) - On(gap, axis) : 0;
}

SizeRequest Grid::Measure(LayoutBox& box, Axis axis) const {
  int children = 0;
  box.ForEachArrangedChild([&](LayoutBox&) { ++children; });
  Counts counts = Count(children, box.Size(Axis::X));
  if (axis == Axis::Y) {
    float height = TotalMargin(axis) + Span(counts.rows, axis);
    return {height, height};
  }
  bool any = columns == 0 && rows == 0;  // the width can be anything from one column to all children in one line
  return {TotalMargin(axis) + Span(any ? std::min(children, 1) : counts.columns, axis),
          TotalMargin(axis) + Span(any ? children : counts.columns, axis)};
}

void Grid::Arrange(LayoutBox& box, Axis axis) const {
  int children = 0;
  box.ForEachArrangedChild([&](LayoutBox&) { ++children; });
  if (children == 0) return;
  Counts counts = Count(children, box.Size(Axis::X));
  int perLine = byColumn ? counts.rows : counts.columns;
  bool alongLine = (axis == Axis::Y) == byColumn;
  int used = alongLine ? std::min(perLine, children) : LinesNeeded(children, perLine);
  bool backwards = axis == Axis::X ? int(corner) % 2 == 1 : int(corner) / 2 == 1;
  float start = Before(axis) + (box.Size(axis) - TotalMargin(axis) - Span(used, axis)) * Alignment(axis);

  int index = 0;
  box.ForEachArrangedChild([&](LayoutBox& child) {
    int place = alongLine ? index % perLine : index / perLine;
    if (backwards) place = used - 1 - place;
    child.Place(axis, start + place * (On(cell, axis) + On(gap, axis)), On(cell, axis));
    ++index;
  });
}
