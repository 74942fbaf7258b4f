// Draws flat shapes, lines and angles.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Drawings.h"

namespace drawings {
namespace {

constexpr Dot middle{200, 200};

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
      {"scalene", {{-0.55, -0.7}, {1, 0.5}, {-0.9, 0.5}}},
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
  canvas.Polygon(corners, fill, {radius > 100 ? 8.0 : 4});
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

void Mirror(Canvas& canvas, const Parts& parts) {
  canvas.Square();
  DrawOutline(canvas, parts.Word(0), middle, 150, 0, medium);
  const double turn = parts.Number(1, 0, 180) / 360.0;
  canvas.Line(Around(middle, 190, turn), Around(middle, -190, turn), {7, red, true});
}

// Converts degrees to turns. They go anticlockwise from the right, as on a protractor.
double TurnOf(double degrees) { return 0.25 - degrees / 360; }

// Marks a right angle with a square, and any other with an arc.
void MarkAngle(Canvas& canvas, Dot corner, double from, double degrees, double radius) {
  if (degrees != 90) return canvas.Arc(corner, radius, TurnOf(from), TurnOf(from + degrees), {5});
  const double side = radius * 0.8;
  const Dot alongFirst = Around({0, 0}, side, TurnOf(from));
  const Dot alongSecond = Around({0, 0}, side, TurnOf(from + 90));
  canvas.Lines({corner + alongFirst, corner + alongFirst + alongSecond, corner + alongSecond}, {5});
}

void Angle(Canvas& canvas, const Parts& parts) {
  const int degrees = parts.Number(0, 5, 355);
  const Dot corner{degrees > 90 ? 0.0 : -60, 0};
  for (Dot end : {Dot{-124, -124}, {124, 10}}) canvas.Reach(end);  // the same scale for all angles up to 180°
  MarkAngle(canvas, corner, 0, degrees, 40);
  canvas.Lines({Around(corner, 120, TurnOf(0)), corner, Around(corner, 120, TurnOf(degrees))}, {8});
}

void LabelAngle(Canvas& canvas, Dot corner, double from, double degrees, const std::string& label) {
  MarkAngle(canvas, corner, from, degrees, 36);
  const double distance = degrees < 50 ? 135 : 92;  // a narrow angle has no room near its corner
  canvas.Text(Around(corner, distance, TurnOf(from + degrees / 2)), label, 40);
}

void LabelAngle(Canvas& canvas, Dot corner, double from, double degrees, bool isAsked) {
  LabelAngle(canvas, corner, from, degrees, isAsked ? "?" : std::to_string(int(degrees)) + "°");
}

// Draws a line from the middle of the picture to its edge.
void LineFromMiddle(Canvas& canvas, double degrees) { canvas.Line(middle, Around(middle, 200, TurnOf(degrees)), {7}); }

// Draws the given angles, and a last one with a question mark that makes up the total.
void AnglesUpTo(int total, Canvas& canvas, const Parts& parts) {
  constexpr int minAngle = 20;
  int from = 0;
  for (size_t i = 0; i <= parts.Count(); ++i) {
    const bool isAsked = i == parts.Count();
    const int rest = total - from;
    const int degrees = isAsked ? rest : parts.Number(i, minAngle, rest - minAngle);
    LineFromMiddle(canvas, from);
    LabelAngle(canvas, middle, from, degrees, isAsked);
    from += degrees;
  }
  LineFromMiddle(canvas, total);
}

// Draws two or three lines through one point. The parts are the labels of all angles in turn. The first ones must be
// numbers, because the other angles depend on them.
void CrossedLines(Canvas& canvas, const Parts& parts) {
  const size_t lines = parts.Count() / 2;
  if (parts.Count() != 4 && parts.Count() != 6) Parts::Refuse("expected four or six angles");
  std::vector<int> sizes;
  int rest = 180;
  for (size_t i = 0; i + 1 < lines; ++i) {
    sizes.push_back(parts.Number(i, 25, rest - 25));
    rest -= sizes.back();
  }
  sizes.push_back(rest);

  int from = 0;
  for (size_t i = 0; i < parts.Count(); ++i) {
    const int degrees = sizes[i % lines];
    const bool isNumber = parts.IsNumber(i);
    if (isNumber && parts.Number(i, 0, 180) != degrees)
      Parts::Refuse(fmt::format("an angle of {}° cannot be labelled {}°", degrees, parts.Label(i)));

    const std::string unit = isNumber ? "°" : "";
    const bool hasLabel = parts.Word(i) != "x";
    LineFromMiddle(canvas, from);
    if (hasLabel) LabelAngle(canvas, middle, from, degrees, parts.Label(i) + unit);
    from += degrees;
  }
}

// The parts are the angles at the bottom left and right. The third one shows "?".
void TriangleAngles(Canvas& canvas, const Parts& parts) {
  const int left = parts.Number(0, 25, 125);
  const int right = parts.Number(1, 25, 155 - left);
  const int top = 180 - left - right;

  // Each side is as long as the sine of the angle opposite. The longest one is 480.
  const auto sine = [](int degrees) { return std::sin(degrees * std::numbers::pi / 180); };
  const double scale = 480 / std::max({sine(left), sine(right), sine(top)});
  const Dot leftCorner{0, 0};
  const Dot rightCorner{scale * sine(top), 0};
  const Dot topCorner = Around(leftCorner, scale * sine(right), TurnOf(left));
  canvas.Polygon({leftCorner, rightCorner, topCorner}, pale, {7});
  LabelAngle(canvas, leftCorner, 0, left, /*isAsked=*/false);
  LabelAngle(canvas, rightCorner, 180 - right, right, /*isAsked=*/false);
  LabelAngle(canvas, topCorner, 180 + left, top, /*isAsked=*/true);
}

// Returns the point where two lines meet. Each is given by a point and a direction.
Dot Crossing(Dot first, Dot firstDirection, Dot second, Dot secondDirection) {
  const auto cross = [](Dot a, Dot b) { return a.x * b.y - a.y * b.x; };
  return first + firstDirection * (cross(second - first, secondDirection) / cross(firstDirection, secondDirection));
}

// Draws a quadrilateral. The parts are its angles at the bottom left, bottom right and top right. The fourth shows "?".
void QuadrilateralAngles(Canvas& canvas, const Parts& parts) {
  const int bottomLeft = parts.Number(0, 55, 125);
  const int bottomRight = parts.Number(1, 55, 125);
  const int topRight = parts.Number(2, 55, 125);
  const int topLeft = 360 - bottomLeft - bottomRight - topRight;
  if (topLeft < 55 || topLeft > 125) Parts::Refuse("the fourth angle must be from 55 to 125");

  const auto direction = [](double degrees) { return Around({0, 0}, 1, TurnOf(degrees)); };
  const Dot bottomLeftCorner{0, 0};
  const Dot bottomRightCorner{400, 0};
  const Dot topLeftCorner = direction(bottomLeft) * 290;
  const Dot topRightCorner =
      Crossing(topLeftCorner, direction(bottomLeft + 180 + topLeft), bottomRightCorner, direction(180 - bottomRight));
  canvas.Polygon({bottomLeftCorner, bottomRightCorner, topRightCorner, topLeftCorner}, pale, {7});
  LabelAngle(canvas, bottomLeftCorner, 0, bottomLeft, /*isAsked=*/false);
  LabelAngle(canvas, bottomRightCorner, 180 - bottomRight, bottomRight, /*isAsked=*/false);
  LabelAngle(canvas, topRightCorner, 360 - bottomRight - topRight, topRight, /*isAsked=*/false);
  LabelAngle(canvas, topLeftCorner, bottomLeft + 180, topLeft, /*isAsked=*/true);
}

void TwoLines(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, std::vector<Dot>> ends = {
      {"horizontal", {{40, 200}, {360, 200}}},
      {"vertical", {{200, 40}, {200, 360}}},
      {"sloping", {{60, 320}, {340, 80}}},
      {"parallel", {{40, 200}, {320, 80}, {80, 320}, {360, 200}}},
      {"perpendicular", {{50, 260}, {350, 140}, {140, 50}, {260, 350}}},
      {"crossing", {{40, 270}, {360, 130}, {40, 150}, {360, 250}}}};
  canvas.Square();
  const std::vector<Dot>& dots = parts.Choose(0, ends);
  for (size_t i = 0; i < dots.size(); i += 2) canvas.Line(dots[i], dots[i + 1], {12});
}

void CirclePart(Canvas& canvas, const Parts& parts) {
  const std::string& part = parts.Word(0);
  canvas.Circle(middle, 170, pale, part == "circumference" ? Pen{18, red} : Pen{4});
  if (part == "radius") canvas.Line(middle, {370, 200}, {12, red});
  else if (part == "diameter") canvas.Line({30, 200}, {370, 200}, {12, red});
  else if (part != "circumference") Parts::Refuse("expected radius, diameter or circumference");
  canvas.Circle(middle, 10, ink, {0});
  if (parts.Count() > 1) canvas.Text({part == "radius" ? 280.0 : 200, 160}, parts.Label(1), 48);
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

  double top = 0;
  for (bool isEnlarged : {false, true}) {
    const double drawnWidth = isEnlarged ? 260 : 260 / std::clamp(enlargement, 1.4, 3.0);
    const double drawnHeight = drawnWidth * std::clamp(heightForWidth, 0.3, 1.0);
    canvas.Box({0, top}, {drawnWidth, drawnHeight}, medium);
    canvas.Text({drawnWidth / 2, top - 32}, parts.Label(isEnlarged ? 2 : 0), 44);
    canvas.Text({drawnWidth + 14, top + drawnHeight / 2}, parts.Label(isEnlarged ? 3 : 1), 44, Align::Left);
    top += drawnHeight + 84;
  }
}

// The parts are the labels of the base, the height and, if there's a third one, the longest side.
void RightTriangle(Canvas& canvas, const Parts& parts) {
  constexpr double base = 320;
  const double height = base * Proportion(parts.Length(1), parts.Length(0), 0.7);
  canvas.Polygon({{0, 0}, {base, 0}, {0, -height}}, medium);
  MarkAngle(canvas, {0, 0}, 0, 90, 44);
  LabelBelow(canvas, {base / 2, 0}, parts.Label(0));
  LabelOnLeft(canvas, {0, -height / 2}, parts.Label(1));

  constexpr double aboveSlope = 32;  // or the slope would cross the label
  const bool hasLongestSide = parts.Count() > 2;
  if (hasLongestSide) LabelOnRight(canvas, {base / 2, -height / 2 - aboveSlope}, parts.Label(2));
}

void Parallelogram(Canvas& canvas, const Parts& parts) {
  const double height = 280 * Proportion(parts.Length(1), parts.Length(0), 0.6);
  canvas.Polygon({{0, 0}, {280, 0}, {380, -height}, {100, -height}}, medium);
  canvas.Line({100, 0}, {100, -height}, {5, ink, true});
  MarkAngle(canvas, {100, 0}, 0, 90, 32);
  LabelBelow(canvas, {140, 0}, parts.Label(0));
  LabelOnRight(canvas, {100, -height / 2 - 8}, parts.Label(1));
}

// The parts are the labels of the upper side, the lower side and the height.
void Trapezium(Canvas& canvas, const Parts& parts) {
  constexpr double lowerSide = 320;
  const double upperSide = lowerSide * std::min(0.8, Proportion(parts.Length(0), parts.Length(1), 0.6));
  const double height = lowerSide * std::min(0.7, Proportion(parts.Length(2), parts.Length(1), 0.5));
  const double left = (lowerSide - upperSide) * 0.4;
  canvas.Polygon({{0, 0}, {lowerSide, 0}, {left + upperSide, -height}, {left, -height}}, medium);
  canvas.Line({left, 0}, {left, -height}, {5, ink, true});
  MarkAngle(canvas, {left, 0}, 0, 90, 32);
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
  for (int side : {1, -1}) {
    std::vector<Dot> corners = parts.Choose(0, Outlines());
    for (Dot& corner : corners) corner = Dot{side * (corner.x - 1.25), corner.y} * 76;
    canvas.Polygon(corners, side == 1 ? blue : medium, {5});
  }
  canvas.Line({0, -90}, {0, 90}, {5, red, true});
}

// Marks equal angles where a line crosses another one, or two parallel ones. If the parts give the degrees, labels the
// first angle with them, and the second with a question mark.
void EqualAngles(Canvas& canvas, const Parts& parts) {
  struct Position {
    double y;     // of the line that is crossed
    double from;  // where the angle begins, in degrees
  };
  struct Pair {
    Position first, second;
  };
  static const std::map<std::string, Pair> pairs = {{"opposite", {{200, 0}, {200, 180}}},
                                                    {"alternate", {{290, 0}, {110, 180}}},
                                                    {"corresponding", {{290, 0}, {110, 0}}}};
  const bool hasDegrees = parts.Count() > 1;
  const int degrees = hasDegrees ? parts.Number(1, 45, 135) : 55;
  const auto [first, second] = parts.Choose(0, pairs);

  const auto crossingAt = [&](double y) {
    return Dot{200 + (200 - y) / std::tan(degrees * std::numbers::pi / 180), y};
  };
  const auto mark = [&](Position angle, bool isAsked) {
    const Dot corner = crossingAt(angle.y);
    if (hasDegrees) LabelAngle(canvas, corner, angle.from, degrees, isAsked);
    else canvas.Slice(corner, 72, TurnOf(angle.from + degrees), TurnOf(angle.from), gold, {4});
  };
  canvas.Square();
  mark(first, /*isAsked=*/false);
  mark(second, /*isAsked=*/true);
  for (double y : {first.y, second.y}) canvas.Line({15, y}, {385, y}, {9});
  canvas.Line(crossingAt(20), crossingAt(380), {9});
}

constexpr double squareSize = 64;

// Draws columns of squares. The parts are the columns' heights.
void Squares(Canvas& canvas, const Parts& parts) {
  for (size_t column = 0; column < parts.Count(); ++column) {
    const int height = parts.Number(column, 0, 10);
    for (int row = 0; row < height; ++row)
      canvas.Box({column * squareSize, row * -squareSize}, {squareSize, squareSize}, medium, {4});
  }
}

// Adds a point for each step of one square from `from` to `to`, but not `to` itself.
void AddSteps(std::vector<Dot>& outline, Dot from, Dot to) {
  const double steps = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
  for (int i = 0; i < steps; ++i) outline.push_back(from + (to - from) * (i / steps));
}

// Returns a smooth, closed curve through all the dots: a cubic Hermite spline.
std::vector<Dot> Rounded(const std::vector<Dot>& dots) {
  constexpr double tension = 0.35;
  const size_t count = dots.size();
  std::vector<Dot> smooth;
  for (size_t i = 0; i < count; ++i) {
    const Dot before = dots[(i + count - 1) % count];
    const Dot from = dots[i];
    const Dot to = dots[(i + 1) % count];
    const Dot after = dots[(i + 2) % count];
    const Dot leaving = (to - before) * tension;
    const Dot arriving = (after - from) * tension;
    for (double t = 0; t < 1; t += 0.125)
      smooth.push_back(from * (1 + t * t * (2 * t - 3)) + to * (t * t * (3 - 2 * t)) +
                       leaving * (t * (t - 1) * (t - 1)) + arriving * (t * t * (t - 1)));
  }
  return smooth;
}

// The points where an irregular area begins and ends on each horizontal line of a grid, from the top. Their unit is one
// square.
struct PatchEnds {
  std::vector<Dot> lefts, rights;

  explicit PatchEnds(const Parts& parts) {
    const size_t lines = parts.Count() / 2;
    if (lines < 2 || parts.Count() % 2) Parts::Refuse("expected the start and end of the area on each line");
    for (size_t i = 0; i < lines; ++i) {
      const int left = parts.Number(2 * i, 0, 9);
      const int right = parts.Number(2 * i + 1, left, 9);
      lefts.push_back({double(left), double(i)});
      rights.push_back({double(right), double(i)});
      if (i > 0 && (MovesTooFar(lefts) || MovesTooFar(rights)))
        Parts::Refuse("from one line to the next, each end can only move by one square");
    }
  }

  // Goes along the top, down the right, along the bottom and up the left.
  std::vector<Dot> Outline() const {
    const size_t lines = lefts.size();
    std::vector<Dot> outline;
    AddSteps(outline, lefts.front(), rights.front());
    for (size_t i = 1; i < lines; ++i) AddSteps(outline, rights[i - 1], rights[i]);
    AddSteps(outline, rights.back(), lefts.back());
    for (size_t i = lines - 1; i > 0; --i) AddSteps(outline, lefts[i], lefts[i - 1]);
    return outline;
  }

 private:
  static bool MovesTooFar(const std::vector<Dot>& ends) {
    const Dot last = ends.back();
    const Dot before = ends[ends.size() - 2];
    return std::abs(last.x - before.x) > 1;
  }
};

// Draws an irregular area on a grid. For "lake_1_3_0_4_1_4", it goes from 1 to 3 on the grid's first line, from 0 to 4
// on the second, and from 1 to 4 on the third. Its ends can only move by one square per line, so that every square is
// either full, about half full, or nearly empty.
void Patch(Canvas& canvas, const Parts& parts, const char* fill) {
  const PatchEnds ends(parts);
  std::vector<Dot> outline = Rounded(ends.Outline());
  for (Dot& dot : outline) dot = dot * squareSize;
  canvas.Polygon(outline, fill, {7});

  // The lines of the grid stick out by half a square at both ends.
  constexpr double overhang = squareSize / 2;
  constexpr Pen thin{2.5};
  const double gridRight = std::ranges::max(ends.rights, {}, &Dot::x).x * squareSize;
  const double gridBottom = ends.rights.back().y * squareSize;
  for (double x = 0; x <= gridRight; x += squareSize) canvas.Line({x, -overhang}, {x, gridBottom + overhang}, thin);
  for (double y = 0; y <= gridBottom; y += squareSize) canvas.Line({-overhang, y}, {gridRight + overhang, y}, thin);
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
          {"angle_60", Angle},
          {"anglesonline_50_90", [](Canvas& canvas, const Parts& parts) { AnglesUpTo(180, canvas, parts); }},
          {"anglesatpoint_120_100", [](Canvas& canvas, const Parts& parts) { AnglesUpTo(360, canvas, parts); }},
          {"crossing_50_a_b_c", CrossedLines},
          {"anglesintriangle_70_45", TriangleAngles},
          {"anglesinquadrilateral_70_95_85", QuadrilateralAngles},
          {"lines_parallel", TwoLines},
          {"circlepart_radius_5cm", CirclePart},
          {"oblong_6cm_4cm", Rectangle},
          {"similar_3cm_2cm_9cm_q", Similar},
          {"righttriangle_4cm_3cm_q", RightTriangle},
          {"parallelogram_6cm_4cm", Parallelogram},
          {"trapezium_4cm_8cm_3cm", Trapezium},
          {"split_hexagon", Split},
          {"reflected_scalene", Reflected},
          {"equalangles_alternate", EqualAngles},
          {"squares_3_3_1_1", Squares},
          {"lake_1_3_0_4_1_4", [](Canvas& canvas, const Parts& parts) { Patch(canvas, parts, medium); }},
          {"island_1_3_0_4_1_4", [](Canvas& canvas, const Parts& parts) { Patch(canvas, parts, gold); }}};
}

}  // namespace drawings
