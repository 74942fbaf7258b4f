#include "engine/drawing/graphics/Line.h"

#include "engine/objects/Layouts.h"

COMPONENT(Line)
ELEMENT(line, "Line")

void Line::Add(Vec2 point) {
  points.push_back(point);
  MarkDirty();
}

void Line::SetPoint(size_t index, Vec2 point) {
  if (index < points.size() && Change(points[index], point)) MarkDirty();
}

void Line::SetPoints(std::vector<Vec2> value) {
  if (Change(points, value)) MarkDirty();
}

void Line::SetInWorldUnits(bool value) {
  if (Change(inWorldUnits, value)) MarkDirty();
}

void Line::SetWidths(float start, float end) {
  bool changed = Change(startWidth, start);
  if (Change(endWidth, end) || changed) MarkDirty();
}

void Line::SetColors(const Color& start, const Color& end) {
  bool changed = Change(startColor, start);
  if (Change(endColor, end) || changed) MarkDirty();
}

void Line::SetKind(LineKind value) {
  if (Change(kind, value)) MarkDirty();
}

void Line::SetDashPattern(float dashLength, float gapLength) {
  bool changed = Change(dash, dashLength);
  if (Change(gap, gapLength) || changed) MarkDirty();
}

void Line::SetPicture(const Picture& value) {
  if (Change(picture, value)) MarkDirty();
}

void Line::SetPictureRepeatLength(float value) {
  if (Change(pictureLength, value)) MarkDirty();
}

void Line::PopulateMesh(Mesh& mesh) {
  builtForTransform = object->LocalToCanvas();
  std::vector<Vec2> localPoints = points;
  if (inWorldUnits) {
    const Transform canvasToLocal = builtForTransform.Inverse();
    for (Vec2& point : localPoints) point = canvasToLocal.Point(point * Stage::CanvasUnitsPerWorldUnit());
  }

  LineStyle style;
  style.startWidth = startWidth;
  style.endWidth = endWidth;
  style.startColor = startColor * color;
  style.endColor = endColor * color;
  style.kind = kind;
  style.dash = dash;
  style.gap = gap;
  style.roundEnds = roundEnds && !picture;
  style.segments = 2 * CornerSegmentCount(std::max(startWidth, endWidth) / 2);
  style.tolerance = 0.15f * UnitsPerPixel();
  style.repeat = pictureLength;
  AddLine(mesh, localPoints, style);
}

// Points in world units stay where they are, so the mesh changes when the object moves.
void Line::MarkDirtyIfMoved() {
  if (inWorldUnits && !(builtForTransform == object->LocalToCanvas())) MarkDirty();
}

void Line::Paint(Painter& painter) {
  MarkDirtyIfMoved();
  Graphic::Paint(painter);
}

Rect Line::DrawnBounds() {
  MarkDirtyIfMoved();
  return Graphic::DrawnBounds();
}
