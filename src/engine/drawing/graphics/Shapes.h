// Builds meshes of plain shapes. Every function adds to the mesh, so later shapes cover earlier ones. Where two shapes
// touch, extend the lower one under the upper one. Otherwise, a hairline shows between them.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/drawing/Mesh.h"

// The radii of the corners: top right, top left, bottom left, bottom right.
using CornerRadii = std::array<float, 4>;

// A rectangle with rounded corners. Shadows, outlines and masks are based on it.
struct RoundedRect {
  Rect rect;
  CornerRadii radii = {};

  RoundedRect(Rect rect = {}, float radius = 0) : rect(rect), radii{radius, radius, radius, radius} {}
  RoundedRect(Rect rect, CornerRadii radii) : rect(rect), radii(radii) {}
  // Returns a box that is larger by `margin` on each side, or smaller if `margin` is negative. The radii grow or
  // shrink, too, but sharp corners stay sharp.
  RoundedRect Grown(float margin) const;
  // Returns a copy in which no radius is larger than half the shorter side.
  RoundedRect WithFittedRadii() const;
};

// Returns the number of segments that a quarter circle needs to stay within 0.2 pixels of the curve.
int CornerSegments(float radiusInPixels);

// Returns the outline, counter-clockwise from the right end of the top right corner.
std::vector<Vec2> OutlineOf(const RoundedRect& box, int cornerSegments);
std::vector<Vec2> CirclePoints(Vec2 centre, float radius, int segments);

// If the graphic has a picture, AddPolygon stretches it over `pictureRect`.
void AddRect(Mesh& mesh, Rect rect, Color32 color, Rect uv = {0, 0, 1, 1});
void AddPolygon(Mesh& mesh, std::span<const Vec2> outline, Color32 color, Rect pictureRect = {});
void AddRoundedRect(Mesh& mesh, const RoundedRect& box, int cornerSegments, Color32 color);
void AddCircle(Mesh& mesh, Vec2 centre, float radius, int segments, Color32 color);
// Returns how far a corner has to move so that both of its edges move outwards by `distance`. Takes the directions of
// the edges before and after the corner, counter-clockwise.
inline Vec2 CornerOffset(Vec2 in, Vec2 out, float distance) {
  constexpr float minSpread = 0.25f;  // otherwise, very sharp corners would become long spikes
  // The sharper the corner, the shorter the sum of the two normals, and the further the corner has to move.
  const Vec2 sumOfNormals = Vec2(in.y, -in.x) + Vec2(out.y, -out.x);
  return sumOfNormals * (distance / std::max(1 + Dot(in, out), minSpread));
}
// Returns a convex, counter-clockwise outline moved outwards by `distance`, or inwards if `distance` is negative. The
// number of points stays the same.
std::vector<Vec2> OffsetOutline(std::span<const Vec2> outline, float distance);
// Fills the area between two outlines, which must have the same number of points.
void AddRing(Mesh& mesh, std::span<const Vec2> outer, std::span<const Vec2> inner, Color32 color);
// Adds a ring along the inside of the box's edge.
void AddRoundedRectRing(Mesh& mesh, const RoundedRect& box, float thickness, int cornerSegments, Color32 color);

enum class LineKind { Solid, Dashed, Dotted };

struct LineStyle {
  float startWidth = 1, endWidth = 1;
  Color startColor, endColor;
  LineKind kind = LineKind::Solid;
  // At 0, a dash is two line widths long, and the gap after it one. Dots are `gap` apart, from centre to centre, or two
  // line widths at 0.
  float dash = 0, gap = 0;
  bool roundEnds = true;
  int segments = 8;        // of a half circle
  float tolerance = 0.1f;  // leaves out points that are closer than this to the line between others
  float repeat = 0;        // the picture repeats after this length; 0: it is stretched along the line
};

// Adds a line through all points in order, with rounded joints. Adds nothing for fewer than two different points.
void AddLine(Mesh& mesh, std::span<const Vec2> points, const LineStyle& style);

// Cuts triangles with a repeating picture into pieces, so that each piece lies within one copy of the picture.
void SplitAtPictureRepeats(Mesh& mesh);

// A colour at a position from 0 to 1 along a gradient.
struct GradientKey {
  float at = 0;
  Color color;
  bool operator==(const GradientKey&) const = default;
};
// Multiplies the mesh's colours by a gradient between two points. Outside them, the first and last colours continue.
// Cuts triangles at the keys of the gradient.
void ApplyLinearGradient(Mesh& mesh, Vec2 from, Vec2 to, std::span<const GradientKey> keys);
