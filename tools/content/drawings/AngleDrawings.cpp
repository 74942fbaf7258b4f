// Draws lines, and the angles between them.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Drawings.h"

namespace drawings {
namespace {

// Converts degrees to turns. They go anticlockwise from the right, as on a protractor.
double TurnOf(double degrees) { return 0.25 - degrees / 360; }

void Angle(Canvas& canvas, const Parts& parts) {
  const int degrees = parts.Number(0, 5, 355);
  const bool needsRoomOnLeft = degrees > 90;
  const Dot corner{needsRoomOnLeft ? 0.0 : -60, 0};
  for (Dot end : {Dot{-124, -124}, {124, 10}}) canvas.Reach(end);  // the same scale for all angles up to 180°
  MarkAngle(canvas, corner, /*from=*/0, degrees, 40);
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

// Returns the sizes of the angles on one side of the first line. The parts give all of them but the last.
std::vector<int> AnglesOnOneSide(const Parts& parts, size_t lines) {
  constexpr int minAngle = 25;
  std::vector<int> angles;
  int rest = 180;
  for (size_t i = 0; i + 1 < lines; ++i) {
    angles.push_back(parts.Number(i, minAngle, rest - minAngle));
    rest -= angles.back();
  }
  angles.push_back(rest);
  return angles;
}

// Returns the label at this place, with a degree sign if it's a number. Throws if the angle has another size.
std::string LabelOfAngle(const Parts& parts, size_t place, int degrees) {
  const std::string label = parts.Label(place);
  if (!parts.IsNumber(place)) return label;
  if (parts.Number(place, 0, 180) != degrees)
    Parts::Refuse(fmt::format("an angle of {}° cannot be labelled {}°", degrees, label));
  return label + "°";
}

// Draws two or three lines through one point. The parts are the labels of all angles in turn, or "x" for no label. The
// first ones must be numbers, because the other angles depend on them.
void CrossedLines(Canvas& canvas, const Parts& parts) {
  if (parts.Count() != 4 && parts.Count() != 6) Parts::Refuse("expected four or six angles");
  const size_t lines = parts.Count() / 2;
  const std::vector<int> angles = AnglesOnOneSide(parts, lines);

  int from = 0;
  for (size_t i = 0; i < parts.Count(); ++i) {
    const int degrees = angles[i % lines];  // the angles on the other side have the same sizes
    const std::string label = LabelOfAngle(parts, i, degrees);
    const bool hasLabel = label != "x";
    LineFromMiddle(canvas, from);
    if (hasLabel) LabelAngle(canvas, middle, from, degrees, label);
    from += degrees;
  }
}

// The parts are the angles at the bottom left and right. The third one shows "?".
void TriangleAngles(Canvas& canvas, const Parts& parts) {
  constexpr int minAngle = 25;
  const int left = parts.Number(0, minAngle, 125);
  const int right = parts.Number(1, minAngle, 180 - left - minAngle);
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
  constexpr int minAngle = 55;
  constexpr int maxAngle = 125;
  const int bottomLeft = parts.Number(0, minAngle, maxAngle);
  const int bottomRight = parts.Number(1, minAngle, maxAngle);
  const int topRight = parts.Number(2, minAngle, maxAngle);
  const int topLeft = 360 - bottomLeft - bottomRight - topRight;
  if (topLeft < minAngle || topLeft > maxAngle)
    Parts::Refuse(fmt::format("the fourth angle must be from {} to {}", minAngle, maxAngle));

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
  constexpr double upperLine = 110;
  constexpr double lowerLine = 290;
  static const std::map<std::string, Pair> pairs = {{"opposite", {{middle.y, 0}, {middle.y, 180}}},
                                                    {"alternate", {{lowerLine, 0}, {upperLine, 180}}},
                                                    {"corresponding", {{lowerLine, 0}, {upperLine, 0}}}};
  const bool hasDegrees = parts.Count() > 1;
  const int degrees = hasDegrees ? parts.Number(1, 45, 135) : 55;
  const auto [first, second] = parts.Choose(0, pairs);

  const auto crossingAt = [&](double y) {
    return Dot{middle.x + (middle.y - y) / std::tan(degrees * std::numbers::pi / 180), y};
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

}  // namespace

void MarkAngle(Canvas& canvas, Dot corner, double from, double degrees, double radius) {
  if (degrees != 90) return canvas.Arc(corner, radius, TurnOf(from), TurnOf(from + degrees), {5});
  const double side = radius * 0.8;
  const Dot alongFirst = Around({0, 0}, side, TurnOf(from));
  const Dot alongSecond = Around({0, 0}, side, TurnOf(from + 90));
  canvas.Lines({corner + alongFirst, corner + alongFirst + alongSecond, corner + alongSecond}, {5});
}

// Lists the kinds of picture, each with an example of a name: "angle_60" is an angle of 60°.
Kinds AngleKinds() {
  return {{"angle_60", Angle},
          {"anglesonline_50_90", [](Canvas& canvas, const Parts& parts) { AnglesUpTo(180, canvas, parts); }},
          {"anglesatpoint_120_100", [](Canvas& canvas, const Parts& parts) { AnglesUpTo(360, canvas, parts); }},
          {"crossing_50_a_b_c", CrossedLines},
          {"anglesintriangle_70_45", TriangleAngles},
          {"anglesinquadrilateral_70_95_85", QuadrilateralAngles},
          {"lines_parallel", TwoLines},
          {"equalangles_alternate", EqualAngles}};
}

}  // namespace drawings
