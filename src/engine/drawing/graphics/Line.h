// A line through points, drawn in child order. A translucent line is darker where it crosses itself. To avoid this,
// fade a Group around it instead.
#pragma once

#include "engine/drawing/graphics/Graphic.h"

class Line : public Graphic {
 public:
  size_t Count() const { return points.size(); }
  const std::vector<Vec2>& Points() const { return points; }
  void Add(Vec2 point);
  void SetPoint(size_t index, Vec2 point);  // does nothing if the index is out of range
  void SetPoints(std::vector<Vec2> value);
  void Clear() { SetPoints({}); }

  // Points in world units stay where they are on the screen when the object moves.
  void SetInWorldUnits(bool value);
  // Sets the width in the object's units, even if the points are in world units.
  void SetWidth(float value) { SetWidths(value, value); }
  void SetWidths(float start, float end);
  // Sets the colours at both ends. They are multiplied by the graphic's own colour.
  void SetColors(const Color& start, const Color& end);
  void SetKind(LineKind value);
  // Sets the length of each dash, and of the gap after it. For dots, the gap is the distance between their centres.
  void SetDashPattern(float dashLength, float gapLength);
  void SetPicture(const Picture& value);
  // Repeats the picture after this length. At 0, stretches it along the whole line.
  void SetPictureRepeatLength(float value);

  void PopulateMesh(Mesh& mesh) override;
  Picture ShownPicture() const override { return picture; }
  void Paint(Painter& painter) override;
  Rect DrawnBounds() override;

  FIELDS(points, inWorldUnits, startWidth, endWidth, startColor, endColor, kind, dash, gap, roundEnds, picture,
         pictureLength)

 private:
  void MarkDirtyIfMoved();

  std::vector<Vec2> points;
  bool inWorldUnits = false, roundEnds = true;
  float startWidth = 8, endWidth = 8, dash = 0, gap = 0, pictureLength = 0;
  Color startColor, endColor;
  LineKind kind = LineKind::Solid;
  Picture picture;
  Transform builtForTransform;
};
