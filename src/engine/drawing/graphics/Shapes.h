// Builds meshes of plain shapes. Every function adds to the mesh, so later shapes lie over earlier
// ones. Where two touch, let the lower one reach under the upper: a hairline would show between them.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/drawing/Mesh.h"

// Radii or points of corners: top right, top left, bottom left, bottom right.
using CornerRadii = std::array<float, 4>;

// A rectangle with round corners, as shadows, outlines and masks see a shape.
struct RoundBox {
  Rect rect;
  CornerRadii radii = {};

  RoundBox(Rect rect = {}, float radius = 0) : rect(rect), radii{radius, radius, radius, radius} {}
  RoundBox(Rect rect, CornerRadii radii) : rect(rect), radii(radii) {}
  // Larger by `by` on each side, smaller when negative. Round corners stay round, sharp ones sharp.
  RoundBox Grown(float by) const;
  // No corner larger than half the shorter side.
  RoundBox Fitted() const;
};

// Segments of a quarter circle that stay within 0.2 pixels of the curve.
int CornerSegments(float radiusInPixels);

// The outline, counter-clockwise from the right end of the top right corner.
std::vector<Vec2> OutlineOf(const RoundBox& box, int cornerSegments);
std::vector<Vec2> CirclePoints(Vec2 centre, float radius, int segments);

// The picture, if there is one, is stretched over `frame`.
void AddBox(Mesh& mesh, Rect rect, Color32 color, Rect uv = {0, 0, 1, 1});
void AddPolygon(Mesh& mesh, std::span<const Vec2> outline, Color32 color, Rect frame = {});
void AddRoundBox(Mesh& mesh, const RoundBox& box, int cornerSegments, Color32 color);
void AddCircle(Mesh& mesh, Vec2 centre, float radius, int segments, Color32 color);
// A convex, counter-clockwise outline moved outwards by `by`, inwards when negative, with as many points.
std::vector<Vec2> GrownOutline(std::span<const Vec2> outline, float by);
// Between two outlines with equally many points.
void AddRing(Mesh& mesh, std::span<const Vec2> outer, std::span<const Vec2> inner, Color32 color);
// A ring inside the box.
void AddRoundRing(Mesh& mesh, const RoundBox& box, float thickness, int cornerSegments, Color32 color);

enum class LineKind { Solid, Dashed, Dotted };

struct LineStyle {
  float startWidth = 1, endWidth = 1;
  Color startColor, endColor;
  LineKind kind = LineKind::Solid;
  float dash = 0, gap = 0;  // lengths; 0: two widths and one. Dots are `gap` apart, centre to centre
  bool roundEnds = true;
  int segments = 8;        // of a half circle
  float tolerance = 0.1f;  // points that lie closer to the line between others are left out
  float repeat = 0;        // a picture comes again after this length; 0: it is stretched over the line
};

// Through all points in order, with round joints. Fewer than two points draw nothing.
void AddLine(Mesh& mesh, std::span<const Vec2> points, const LineStyle& style);

// Cuts triangles whose picture repeats into pieces that each lie within one copy of it.
void CutRepeats(Mesh& mesh);

// A colour at a place from 0 to 1 along a gradient.
struct GradientKey {
  float at = 0;
  Color color;
  bool operator==(const GradientKey&) const = default;
};
// Multiplies the mesh's colours by a gradient that runs from one point to the other and stays as it
// is beyond them. Triangles are cut where its slope changes.
void ColorAlong(Mesh& mesh, Vec2 from, Vec2 to, std::span<const GradientKey> keys);
