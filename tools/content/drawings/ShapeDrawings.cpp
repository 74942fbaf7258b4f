// Draws flat shapes, and things such as a ball.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "Drawings.h"

namespace drawings {
namespace {

// Returns a well-known curve that looks like a heart, scaled to a radius of about 1.
std::vector<Dot> HeartOutline() {
  std::vector<Dot> dots;
  for (int i = 0; i < 72; ++i) {
    const double angle = i * std::numbers::pi / 36;
    const double x = std::pow(std::sin(angle), 3);
    const double y = 13 * std::cos(angle) - 5 * std::cos(2 * angle) - 2 * std::cos(3 * angle) - std::cos(4 * angle);
    dots.push_back({x * 0.95, -y / 17 - 0.12});
  }
  return dots;
}

// Returns the corners of a star with five tips, from the top.
std::vector<Dot> StarCorners(Dot centre, double radius, double innerRadius) {
  std::vector<Dot> corners;
  for (int tip = 0; tip < 5; ++tip) {
    corners.push_back(Around(centre, radius, tip / 5.0));
    corners.push_back(Around(centre, innerRadius, (tip + 0.5) / 5));
  }
  return corners;
}

// Returns the shapes by name. Each roughly fits into a circle of radius 1. Shapes to cut must be tall enough for a
// stroke from edge to edge.
const std::map<std::string, std::vector<Dot>>& Outlines() {
  static const std::map<std::string, std::vector<Dot>> outlines = {
      {"circle", Curve({0, 0}, {0.9, 0.9}, 0, 1)},
      {"oval", Curve({0, 0}, {1, 0.62}, 0, 1)},
      {"semicircle", Curve({0, 0.45}, {0.95, 0.95}, -0.25, 0.25)},
      {"triangle", RegularCorners({0, 0.2}, 1.05, 3)},
      {"isosceles", {{0, -1}, {0.55, 0.85}, {-0.55, 0.85}}},
      {"scalene", {{-0.25, -0.7}, {1, 0.5}, {-0.9, 0.5}}},
      {"righttriangle", {{-0.8, -0.65}, {0.9, 0.6}, {-0.8, 0.6}}},
      {"square", RegularCorners({0, 0}, 1.1, 4, 0.125)},
      {"rectangle", {{-0.98, -0.62}, {0.98, -0.62}, {0.98, 0.62}, {-0.98, 0.62}}},
      {"rhombus", {{0, -0.62}, {1, 0}, {0, 0.62}, {-1, 0}}},
      {"parallelogram", {{-0.5, -0.45}, {1, -0.45}, {0.5, 0.45}, {-1, 0.45}}},
      {"trapezium", {{-0.5, -0.62}, {0.5, -0.62}, {1, 0.62}, {-1, 0.62}}},
      {"kite", {{0, -1}, {0.62, -0.4}, {0, 1}, {-0.62, -0.4}}},
      {"pentagon", RegularCorners({0, 0.05}, 1, 5)},
      {"hexagon", RegularCorners({0, 0}, 1, 6, 1.0 / 12)},
      {"heptagon", RegularCorners({0, 0}, 1, 7)},
      {"octagon", RegularCorners({0, 0}, 1, 8, 1.0 / 16)},
      {"house", {{0, -0.95}, {0.7, -0.3}, {0.7, 0.85}, {-0.7, 0.85}, {-0.7, -0.3}}},
      {"ell", {{-0.65, -0.85}, {-0.05, -0.85}, {-0.05, 0.25}, {0.65, 0.25}, {0.65, 0.85}, {-0.65, 0.85}}},
      {"star", StarCorners({0, 0.05}, 1.05, 0.525)},
      {"heart", HeartOutline()}};
  return outlines;
}

// Turns the point clockwise around the origin.
Dot Turned(Dot dot, double turn) {
  const Dot up = Around({0, 0}, 1, turn);
  return {-dot.x * up.y - dot.y * up.x, dot.x * up.x - dot.y * up.y};
}

void DrawOutline(Canvas& canvas, const std::string& name, Dot centre, double radius, double turn, const char* fill) {
  std::vector<Dot> corners = FindIn(Outlines(), name);
  for (Dot& corner : corners) corner = centre + Turned(corner, turn) * radius;
  const double lineWidth = radius > 100 ? 8 : 4;
  canvas.Polygon(corners, fill, {lineWidth});
}

// Adds seams, or the ball would look like a circle.
void DrawBall(Canvas& canvas, Dot centre, double radius) {
  canvas.Circle(centre, radius, orange, {4});
  const Pen seam{std::max(2.5, radius / 16), "#8A3C00"};
  constexpr double tilt = 0.08;
  constexpr double halfLength = 0.128;
  for (double side : {-1, 1}) {
    const Dot focus = centre + Turned({side * 1.3, 0}, tilt) * radius;
    const double middleTurn = tilt - side * 0.25;
    canvas.Arc(focus, radius * 0.95, middleTurn - halfLength, middleTurn + halfLength, seam);
  }
}

void DrawFlower(Canvas& canvas, Dot centre, double radius) {
  for (Dot petal : RegularCorners(centre, radius * 0.55, 5)) canvas.Circle(petal, radius * 0.42, "#B980FF", {4});
  canvas.Circle(centre, radius * 0.35, gold, {4});
}

void Shape(Canvas& canvas, const Parts& parts) {
  const bool isTurned = parts.Count() > 1;
  const double turn = isTurned ? parts.Number(1, 0, 360) / 360.0 : 0;
  canvas.Square();
  DrawOutline(canvas, parts.Word(0), middle, 168, turn, blue);
}

void Sized(Canvas& canvas, const Parts& parts) {
  canvas.Square();
  DrawThing(canvas, parts.Word(0), middle, 20 + 30.0 * parts.Number(1, 1, 5));
}

// Draws things in a row. Each is followed by a number, such as its size. "q" is a question mark, and has no number.
// `draw` gets the index of the thing's part.
void Row(Canvas& canvas, const Parts& parts, void (*draw)(Canvas&, const Parts&, size_t thing, Dot centre)) {
  Dot centre{0, 0};
  size_t part = 0;
  while (part < parts.Count()) {
    const bool isAsked = parts.Word(part) == "q";
    if (isAsked) canvas.Text(centre, "?", 76);
    else draw(canvas, parts, part, centre);
    part += isAsked ? 1 : 2;
    centre.x += 100;
  }
}

void TurnedRow(Canvas& canvas, const Parts& parts) {
  Row(canvas, parts, [](Canvas& canvas, const Parts& parts, size_t thing, Dot centre) {
    const double turn = parts.Number(thing + 1, 0, 360) / 360.0;
    DrawOutline(canvas, parts.Word(thing), centre, 42, turn, blue);
  });
}

void SizedRow(Canvas& canvas, const Parts& parts) {
  Row(canvas, parts, [](Canvas& canvas, const Parts& parts, size_t thing, Dot centre) {
    const double radius = 5 + 8.0 * parts.Number(thing + 1, 1, 5);
    DrawThing(canvas, parts.Word(thing), centre, radius);
  });
}

// Draws a shape and a dashed line, which may be a mirror line.
void Mirror(Canvas& canvas, const Parts& parts) {
  canvas.Square();
  DrawOutline(canvas, parts.Word(0), middle, 150, 0, medium);
  const double turn = parts.Number(1, 0, 180) / 360.0;
  canvas.Line(Around(middle, 190, turn), Around(middle, -190, turn), {7, red, true});
}

// Draws a circle with its radius, diameter or circumference in red, and optionally a label.
void CirclePart(Canvas& canvas, const Parts& parts) {
  constexpr double radius = 170;
  const std::string& part = parts.Word(0);
  const bool isRadius = part == "radius";
  const bool isDiameter = part == "diameter";
  const bool isCircumference = part == "circumference";
  if (!isRadius && !isDiameter && !isCircumference) Parts::Refuse("expected radius, diameter or circumference");

  const Dot left = middle - Dot{radius, 0};
  const Dot right = middle + Dot{radius, 0};
  canvas.Circle(middle, radius, pale, isCircumference ? Pen{18, red} : Pen{4});
  if (isRadius) canvas.Line(middle, right, {12, red});
  if (isDiameter) canvas.Line(left, right, {12, red});
  canvas.Circle(middle, 10, ink, {0});

  const bool hasLabel = parts.Count() > 1;
  const double labelX = isRadius ? 280 : middle.x;
  if (hasLabel) canvas.Text({labelX, 160}, parts.Label(1), 48);
}

// These label a line, such as the side of a shape.
constexpr double labelSize = 48, besideLine = 16;
void LabelAbove(Canvas& canvas, Dot middleOfLine, const std::string& label) {
  canvas.Text(middleOfLine + Dot{0, -36}, label, labelSize);
}
void LabelBelow(Canvas& canvas, Dot middleOfLine, const std::string& label) {
  canvas.Text(middleOfLine + Dot{0, 38}, label, labelSize);
}
void LabelOnLeft(Canvas& canvas, Dot middleOfLine, const std::string& label) {
  canvas.Text(middleOfLine + Dot{-besideLine, 0}, label, labelSize, Align::Right);
}
void LabelOnRight(Canvas& canvas, Dot middleOfLine, const std::string& label) {
  canvas.Text(middleOfLine + Dot{besideLine, 0}, label, labelSize, Align::Left);
}

// Marks the right angle between a line to the right and one upwards.
void MarkRightAngle(Canvas& canvas, Dot corner, double size) {
  MarkAngle(canvas, corner, /*from=*/0, /*degrees=*/90, size);
}

// The parts are the labels of the sides, such as "6cm" or "q".
void Rectangle(Canvas& canvas, const Parts& parts) {
  constexpr double width = 300;
  const double height = width * Proportion(parts.Length(1), parts.Length(0), 0.6);
  canvas.Box({0, 0}, {width, height}, medium);
  LabelAbove(canvas, {width / 2, 0}, parts.Label(0));
  LabelOnRight(canvas, {width, height / 2}, parts.Label(1));
}

// Draws a rectangle, and its enlargement below it. The parts are the width and height of each, and one can be "q".
void Similar(Canvas& canvas, const Parts& parts) {
  const double width = parts.Length(0);
  const double height = parts.Length(1);
  const double enlargedWidth = parts.Length(2);
  const double enlargedHeight = parts.Length(3);

  // Returns 0 if one of the lengths is unknown.
  const auto ratio = [](double side, double other) { return side > 0 && other > 0 ? side / other : 0; };
  const auto firstKnown = [](double first, double second) { return first > 0 ? first : second; };
  const double enlargement = firstKnown(ratio(enlargedHeight, height), ratio(enlargedWidth, width));
  const double heightForWidth = firstKnown(ratio(enlargedHeight, enlargedWidth), ratio(height, width));
  if (enlargement <= 0 || heightForWidth <= 0) Parts::Refuse("at most one side can be unknown");

  constexpr double largerWidth = 260;
  constexpr double gap = 84;
  const double smallerWidth = largerWidth / std::clamp(enlargement, 1.4, 3.0);
  double top = 0;
  for (bool isEnlarged : {false, true}) {
    const size_t firstPart = isEnlarged ? 2 : 0;
    const double drawnWidth = isEnlarged ? largerWidth : smallerWidth;
    const double drawnHeight = drawnWidth * std::clamp(heightForWidth, 0.3, 1.0);
    canvas.Box({0, top}, {drawnWidth, drawnHeight}, medium);
    canvas.Text({drawnWidth / 2, top - 32}, parts.Label(firstPart), 44);
    canvas.Text({drawnWidth + 14, top + drawnHeight / 2}, parts.Label(firstPart + 1), 44, Align::Left);
    top += drawnHeight + gap;
  }
}

// The parts are the labels of the base, the height and, if there's a third one, the longest side.
void RightTriangle(Canvas& canvas, const Parts& parts) {
  constexpr double base = 320;
  const double height = base * Proportion(parts.Length(1), parts.Length(0), 0.7);
  canvas.Polygon({{0, 0}, {base, 0}, {0, -height}}, medium);
  MarkRightAngle(canvas, {0, 0}, 44);
  LabelBelow(canvas, {base / 2, 0}, parts.Label(0));
  LabelOnLeft(canvas, {0, -height / 2}, parts.Label(1));

  constexpr double aboveSlope = 32;  // or the slope would cross the label
  const bool hasLongestSide = parts.Count() > 2;
  if (hasLongestSide) LabelOnRight(canvas, {base / 2, -height / 2 - aboveSlope}, parts.Label(2));
}

// The parts are the labels of the base and the height.
void Parallelogram(Canvas& canvas, const Parts& parts) {
  constexpr double base = 280;
  constexpr double left = 100;  // where the upper side begins
  const double height = base * Proportion(parts.Length(1), parts.Length(0), 0.6);
  canvas.Polygon({{0, 0}, {base, 0}, {left + base, -height}, {left, -height}}, medium);
  canvas.Line({left, 0}, {left, -height}, {5, ink, true});
  MarkRightAngle(canvas, {left, 0}, 32);
  LabelBelow(canvas, {base / 2, 0}, parts.Label(0));
  LabelOnRight(canvas, {left, -height / 2 - 8}, parts.Label(1));
}

// The parts are the labels of the upper side, the lower side and the height.
void Trapezium(Canvas& canvas, const Parts& parts) {
  constexpr double lowerSide = 320;
  const double upperSide = lowerSide * std::min(0.8, Proportion(parts.Length(0), parts.Length(1), 0.6));
  const double height = lowerSide * std::min(0.7, Proportion(parts.Length(2), parts.Length(1), 0.5));
  const double left = (lowerSide - upperSide) * 0.4;  // where the upper side begins
  canvas.Polygon({{0, 0}, {lowerSide, 0}, {left + upperSide, -height}, {left, -height}}, medium);
  canvas.Line({left, 0}, {left, -height}, {5, ink, true});
  MarkRightAngle(canvas, {left, 0}, 32);
  LabelAbove(canvas, {left + upperSide / 2, -height}, parts.Label(0));
  LabelBelow(canvas, {lowerSide / 2, 0}, parts.Label(1));
  LabelOnRight(canvas, {left, -height / 2 - 8}, parts.Label(2));
}

// Draws a shape that is divided into triangles from one corner.
void Split(Canvas& canvas, const Parts& parts) {
  constexpr double radius = 185;
  const std::vector<Dot>& corners = parts.Choose(0, Outlines());
  canvas.Square();
  DrawOutline(canvas, parts.Word(0), middle, radius, 0, medium);
  for (size_t i = 2; i + 1 < corners.size(); ++i)
    canvas.Line(middle + corners[0] * radius, middle + corners[i] * radius, {6, red, true});
}

// Draws a shape, a mirror line and the shape's reflection.
void Reflected(Canvas& canvas, const Parts& parts) {
  constexpr double radius = 76;
  constexpr double distance = 1.25;  // from the mirror line to the middle of each shape, in radii
  for (bool isReflection : {false, true}) {
    const int direction = isReflection ? -1 : 1;
    std::vector<Dot> corners = parts.Choose(0, Outlines());
    for (Dot& corner : corners) corner = Dot{direction * (corner.x - distance), corner.y} * radius;
    canvas.Polygon(corners, isReflection ? medium : blue, {5});
  }
  canvas.Line({0, -90}, {0, 90}, {5, red, true});
}

}  // namespace

void DrawThing(Canvas& canvas, const std::string& name, Dot centre, double radius) {
  static const std::map<std::string, const char*> colours = {
      {"star", gold}, {"heart", "#F2557A"}, {"triangle", "#05B347"}, {"square", "#B980FF"}};
  if (name == "ball") return DrawBall(canvas, centre, radius * 0.88);
  if (name == "flower") return DrawFlower(canvas, centre, radius);
  const char* const fill = colours.contains(name) ? colours.at(name) : blue;
  DrawOutline(canvas, name, centre, radius, /*turn=*/0, fill);
}

// Lists the kinds of picture, each with an example of a name: "shape_trapezium_20" is a trapezium, turned by 20°.
Kinds ShapeKinds() {
  return {{"shape_trapezium_20", Shape},
          {"sized_flower_3", Sized},
          {"turned_kite_0_kite_90_q", TurnedRow},
          {"sizes_star_1_star_5_q", SizedRow},
          {"mirror_kite_0", Mirror},
          {"circlepart_radius_5cm", CirclePart},
          {"oblong_6cm_4cm", Rectangle},
          {"similar_3cm_2cm_9cm_q", Similar},
          {"righttriangle_4cm_3cm_q", RightTriangle},
          {"parallelogram_6cm_4cm", Parallelogram},
          {"trapezium_4cm_8cm_3cm", Trapezium},
          {"split_hexagon", Split},
          {"reflected_scalene", Reflected}};
}

}  // namespace drawings
