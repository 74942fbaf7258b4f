// Draws flat shapes, lines and angles.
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
    double t = i * std::numbers::pi / 36;
    double y = 13 * std::cos(t) - 5 * std::cos(2 * t) - 2 * std::cos(3 * t) - std::cos(4 * t);
    dots.push_back({std::pow(std::sin(t), 3) * 0.95, -y / 17 - 0.12});
  }
  return dots;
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
      {"star", RegularCorners({0, 0.05}, 1.05, 5, 0, 0.5)},
      {"heart", HeartOutline()}};
  return outlines;
}

Dot Turned(Dot dot, double turn) {
  Dot up = Around({0, 0}, 1, turn);
  return {-dot.x * up.y - dot.y * up.x, dot.x * up.x - dot.y * up.y};
}

void DrawOutline(Canvas& canvas, const std::string& name, Dot centre, double radius, double turn, const char* fill) {
  std::vector<Dot> corners = Parts({name}).Choose(0, Outlines());
  for (Dot& corner : corners) corner = centre + Turned(corner, turn) * radius;
  canvas.Polygon(corners, fill, {radius > 100 ? 8.0 : 4});
}

// Adds seams, or the ball would look like a circle.
void DrawBall(Canvas& canvas, Dot centre, double radius) {
  canvas.Circle(centre, radius, orange, {4});
  const Pen seam{std::max(2.5, radius / 16), "#8A3C00"};
  for (double side : {-1, 1}) {
    const Dot focus = centre + Turned({side * 1.3, 0}, 0.08) * radius;
    canvas.Arc(focus, radius * 0.95, 0.08 - side * 0.25 - 0.128, 0.08 - side * 0.25 + 0.128, seam);
  }
}

void Shape(Canvas& canvas, const Parts& parts) {
  canvas.Square();
  DrawOutline(canvas, parts.Word(0), middle, 168, parts.Count() > 1 ? parts.Number(1, 0, 360) / 360.0 : 0, blue);
}

void Sized(Canvas& canvas, const Parts& parts) {
  canvas.Square();
  DrawThing(canvas, parts.Word(0), middle, 20 + 30.0 * parts.Number(1, 1, 5));
}

// Draws things in a row. Each has a number, such as its size. "q" is a question mark.
void Row(Canvas& canvas, const Parts& parts, void (*draw)(Canvas&, const Parts&, size_t, Dot)) {
  Dot centre{0, 0};
  for (size_t at = 0; at < std::max<size_t>(1, parts.Count()); centre.x += 100) {
    const bool isAsked = parts.Word(at) == "q";
    if (isAsked) canvas.Text(centre, "?", 76);
    else draw(canvas, parts, at, centre);
    at += isAsked ? 1 : 2;
  }
}

void TurnedRow(Canvas& canvas, const Parts& parts) {
  Row(canvas, parts, [](Canvas& canvas, const Parts& parts, size_t at, Dot centre) {
    DrawOutline(canvas, parts.Word(at), centre, 42, parts.Number(at + 1, 0, 360) / 360.0, blue);
  });
}

void SizedRow(Canvas& canvas, const Parts& parts) {
  Row(canvas, parts, [](Canvas& canvas, const Parts& parts, size_t at, Dot centre) {
    DrawThing(canvas, parts.Word(at), centre, 5 + 8.0 * parts.Number(at + 1, 1, 5));
  });
}

void Mirror(Canvas& canvas, const Parts& parts) {
  canvas.Square();
  DrawOutline(canvas, parts.Word(0), middle, 150, 0, medium);
  double turn = parts.Number(1, 0, 180) / 360.0;
  canvas.Line(Around(middle, 190, turn), Around(middle, -190, turn), {7, red, true});
}

// Converts degrees to turns. They go anticlockwise from the right, as on a protractor.
double TurnOf(double degrees) { return 0.25 - degrees / 360; }

void MarkAngle(Canvas& canvas, Dot corner, double from, double degrees, double radius) {
  if (degrees != 90) return canvas.Arc(corner, radius, TurnOf(from), TurnOf(from + degrees), {5});
  canvas.Lines({Around(corner, radius * 0.8, TurnOf(from)), Around(corner, radius * 1.13, TurnOf(from + 45)),
                Around(corner, radius * 0.8, TurnOf(from + 90))},
               {5});
}

void Angle(Canvas& canvas, const Parts& parts) {
  int degrees = parts.Number(0, 5, 355);
  Dot corner{degrees > 90 ? 0.0 : -60, 0};
  for (Dot end : {Dot{-124, -124}, {124, 10}}) canvas.Reach(end);  // the same scale for all angles
  MarkAngle(canvas, corner, 0, degrees, 40);
  canvas.Lines({Around(corner, 120, TurnOf(0)), corner, Around(corner, 120, TurnOf(degrees))}, {8});
}

void LabelAngle(Canvas& canvas, Dot corner, double from, double degrees, const std::string& label) {
  MarkAngle(canvas, corner, from, degrees, 36);
  canvas.Text(Around(corner, degrees < 50 ? 135 : 92, TurnOf(from + degrees / 2)), label, 40);
}

void LabelAngle(Canvas& canvas, Dot corner, double from, double degrees, bool isAsked) {
  LabelAngle(canvas, corner, from, degrees, isAsked ? "?" : std::to_string(int(degrees)) + "°");
}

// Draws the given angles, and a last one with a question mark that makes up the total.
void AnglesUpTo(int total, Canvas& canvas, const Parts& parts) {
  int from = 0;
  for (size_t i = 0; i <= std::max<size_t>(1, parts.Count()); ++i) {
    bool isAsked = i > 0 && i == parts.Count();
    int degrees = isAsked ? total - from : parts.Number(i, 20, total - from - 20);
    canvas.Line(middle, Around(middle, 200, TurnOf(from)), {7});
    LabelAngle(canvas, middle, from, degrees, isAsked);
    from += degrees;
  }
  canvas.Line(middle, Around(middle, 200, TurnOf(total)), {7});
}

// Draws two or three lines through one point. The parts are the labels of all angles in turn. The first ones must be
// numbers, because the other angles depend on them.
void CrossedLines(Canvas& canvas, const Parts& parts) {
  const size_t lines = parts.Count() / 2;
  if (parts.Count() != 4 && parts.Count() != 6) Parts::Refuse("expected four or six angles");
  std::vector<int> sizes;
  int left = 180;
  for (size_t i = 0; i + 1 < lines; ++i) left -= sizes.emplace_back(parts.Number(i, 25, left - 25));
  sizes.push_back(left);
  int from = 0;
  for (size_t i = 0; i < parts.Count(); ++i) {
    const int degrees = sizes[i % lines];
    canvas.Line(middle, Around(middle, 200, TurnOf(from)), {7});
    if (parts.Word(i) != "x")
      LabelAngle(canvas, middle, from, degrees, parts.Label(i) + (parts.IsNumber(i) ? "°" : ""));
    from += degrees;
  }
}

void TriangleAngles(Canvas& canvas, const Parts& parts) {
  int left = parts.Number(0, 25, 125), right = parts.Number(1, 25, 155 - left), top = 180 - left - right;
  auto sine = [](int degrees) { return std::sin(degrees * std::numbers::pi / 180); };
  double scale = 480 / std::max({sine(left), sine(right), sine(top)});
  Dot a{0, 0}, b{scale * sine(top), 0}, c = Around(a, scale * sine(right), TurnOf(left));
  canvas.Polygon({a, b, c}, pale, {7});
  LabelAngle(canvas, a, 0, left, false);
  LabelAngle(canvas, b, 180 - right, right, false);
  LabelAngle(canvas, c, 180 + left, top, true);
}

// Draws a quadrilateral. The parts are its angles at the bottom left, bottom right and top right. The fourth shows "?".
void QuadrilateralAngles(Canvas& canvas, const Parts& parts) {
  const int a = parts.Number(0, 55, 125), b = parts.Number(1, 55, 125), c = parts.Number(2, 55, 125),
            d = 360 - a - b - c;
  if (d < 55 || d > 125) Parts::Refuse("the fourth angle must be from 55 to 125");
  auto ray = [](double degrees) { return Around({0, 0}, 1, TurnOf(degrees)); };
  const Dot left{0, 0}, right{400, 0}, top = ray(a) * 290, along = ray(a + 180 + d), up = ray(180 - b);
  const Dot across = right - top;
  const Dot last = top + along * ((across.x * up.y - across.y * up.x) / (along.x * up.y - along.y * up.x));
  canvas.Polygon({left, right, last, top}, pale, {7});
  LabelAngle(canvas, left, 0, a, false);
  LabelAngle(canvas, right, 180 - b, b, false);
  LabelAngle(canvas, last, 360 - b - c, c, false);
  LabelAngle(canvas, top, a + 180, d, true);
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

// The parts are the labels of the sides, such as "6cm" or "q".
void Rectangle(Canvas& canvas, const Parts& parts) {
  const double high = 300 * Proportion(parts.Length(1), parts.Length(0), 0.6);
  canvas.Box({0, 0}, {300, high}, medium);
  canvas.Text({150, -36}, parts.Label(0), 48);
  canvas.Text({316, high / 2}, parts.Label(1), 48, Align::Left);
}

// Draws a rectangle, and its enlargement below it.
void Similar(Canvas& canvas, const Parts& parts) {
  double factor = 0, shape = 0;
  for (int side : {0, 1})
    if (parts.Length(side) > 0 && parts.Length(side + 2) > 0) factor = parts.Length(side + 2) / parts.Length(side);
  for (int first : {0, 2})
    if (parts.Length(first) > 0 && parts.Length(first + 1) > 0) shape = parts.Length(first + 1) / parts.Length(first);
  if (factor <= 0 || shape <= 0) Parts::Refuse("at most one side can be unknown");
  double top = 0;
  for (int first : {0, 2}) {
    const double wide = first ? 260 : 260 / std::clamp(factor, 1.4, 3.0), high = wide * std::clamp(shape, 0.3, 1.0);
    canvas.Box({0, top}, {wide, high}, medium);
    canvas.Text({wide / 2, top - 32}, parts.Label(first), 44);
    canvas.Text({wide + 14, top + high / 2}, parts.Label(first + 1), 44, Align::Left);
    top += high + 84;
  }
}

void RightTriangle(Canvas& canvas, const Parts& parts) {
  const double high = 320 * Proportion(parts.Length(1), parts.Length(0), 0.7);
  canvas.Polygon({{0, 0}, {320, 0}, {0, -high}}, medium);
  MarkAngle(canvas, {0, 0}, 0, 90, 44);
  canvas.Text({160, 38}, parts.Label(0), 48);
  canvas.Text({-16, -high / 2}, parts.Label(1), 48, Align::Right);
  if (parts.Count() > 2) canvas.Text({176, -high / 2 - 32}, parts.Label(2), 48, Align::Left);
}

void Parallelogram(Canvas& canvas, const Parts& parts) {
  const double high = 280 * Proportion(parts.Length(1), parts.Length(0), 0.6);
  canvas.Polygon({{0, 0}, {280, 0}, {380, -high}, {100, -high}}, medium);
  canvas.Line({100, 0}, {100, -high}, {5, ink, true});
  MarkAngle(canvas, {100, 0}, 0, 90, 32);
  canvas.Text({140, 38}, parts.Label(0), 48);
  canvas.Text({116, -high / 2 - 8}, parts.Label(1), 48, Align::Left);
}

// The parts are the labels of the upper side, the lower side and the height.
void Trapezium(Canvas& canvas, const Parts& parts) {
  const double top = 320 * std::min(0.8, Proportion(parts.Length(0), parts.Length(1), 0.6));
  const double high = 320 * std::min(0.7, Proportion(parts.Length(2), parts.Length(1), 0.5)), left = (320 - top) * 0.4;
  canvas.Polygon({{0, 0}, {320, 0}, {left + top, -high}, {left, -high}}, medium);
  canvas.Line({left, 0}, {left, -high}, {5, ink, true});
  MarkAngle(canvas, {left, 0}, 0, 90, 32);
  canvas.Text({left + top / 2, -high - 36}, parts.Label(0), 48);
  canvas.Text({160, 38}, parts.Label(1), 48);
  canvas.Text({left + 16, -high / 2 - 8}, parts.Label(2), 48, Align::Left);
}

// Draws a shape that is divided into triangles from one corner.
void Split(Canvas& canvas, const Parts& parts) {
  const std::vector<Dot>& corners = parts.Choose(0, Outlines());
  canvas.Square();
  DrawOutline(canvas, parts.Word(0), middle, 185, 0, medium);
  for (size_t i = 2; i + 1 < corners.size(); ++i)
    canvas.Line(middle + corners[0] * 185, middle + corners[i] * 185, {6, red, true});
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
  struct Second {
    double y, from;
  };
  static const std::map<std::string, Second> seconds = {
      {"opposite", {200, 180}}, {"alternate", {110, 180}}, {"corresponding", {110, 0}}};
  const bool isAsked = parts.Count() > 1;
  const int degrees = isAsked ? parts.Number(1, 45, 135) : 55;
  const Second second = parts.Choose(0, seconds);
  auto crossingAt = [&](double y) { return Dot{200 + (200 - y) / std::tan(degrees * std::numbers::pi / 180), y}; };
  canvas.Square();
  auto mark = [&](Second at, bool isLast) {
    if (isAsked) LabelAngle(canvas, crossingAt(at.y), at.from, degrees, isLast);
    else canvas.Slice(crossingAt(at.y), 72, TurnOf(at.from + degrees), TurnOf(at.from), gold, {4});
  };
  mark({400 - second.y, 0}, false);
  mark(second, true);
  for (double y : {400 - second.y, second.y}) canvas.Line({15, y}, {385, y}, {9});
  canvas.Line(crossingAt(20), crossingAt(380), {9});
}

// Draws columns of squares. The parts are the columns' heights.
void Squares(Canvas& canvas, const Parts& parts) {
  for (size_t column = 0; column < std::max<size_t>(1, parts.Count()); ++column)
    for (int row = 0; row < parts.Number(column, 0, 10); ++row)
      canvas.Box({column * 64.0, row * -64.0}, {64, 64}, medium, {4});
}

// Adds a point for each step of one square from `from` to `to`, but not `to` itself.
void AddSteps(std::vector<Dot>& shore, Dot from, Dot to) {
  const double steps = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
  for (int i = 0; i < steps; ++i) shore.push_back(from + (to - from) * (i / steps));
}

// Returns a smooth, closed curve through all the dots.
std::vector<Dot> Rounded(const std::vector<Dot>& dots) {
  std::vector<Dot> smooth;
  for (size_t i = 0, count = dots.size(); i < count; ++i) {
    const Dot before = dots[(i + count - 1) % count], from = dots[i], to = dots[(i + 1) % count];
    const Dot leaving = (to - before) * 0.35, arriving = (dots[(i + 2) % count] - from) * 0.35;
    for (double t = 0; t < 1; t += 0.125)
      smooth.push_back(from * (1 + t * t * (2 * t - 3)) + to * (t * t * (3 - 2 * t)) +
                       leaving * (t * (t - 1) * (t - 1)) + arriving * (t * t * (t - 1)));
  }
  return smooth;
}

// Draws an irregular area. The parts say where it begins and ends on each line of the squares, from the top. Both ends
// can only move by one square per line, so that every square is either full, about half full, or nearly empty.
void Patch(Canvas& canvas, const Parts& parts, const char* fill) {
  const size_t lines = parts.Count() / 2;
  if (lines < 2 || parts.Count() % 2) Parts::Refuse("expected the start and end of the area on each line");
  std::vector<Dot> lefts, rights, shore;
  int widest = 0;
  for (size_t i = 0; i < lines; ++i) {
    const int from = parts.Number(2 * i, 0, 9), to = parts.Number(2 * i + 1, from, 9);
    lefts.push_back({double(from), double(i)});
    rights.push_back({double(to), double(i)});
    widest = std::max(widest, to);
    if (i > 0 && (std::abs(from - lefts[i - 1].x) > 1 || std::abs(to - rights[i - 1].x) > 1))
      Parts::Refuse("from one line to the next, each end can only move by one square");
  }
  AddSteps(shore, lefts.front(), rights.front());
  for (size_t i = 1; i < lines; ++i) AddSteps(shore, rights[i - 1], rights[i]);
  AddSteps(shore, rights.back(), lefts.back());
  for (size_t i = lines - 1; i > 0; --i) AddSteps(shore, lefts[i], lefts[i - 1]);
  shore = Rounded(shore);
  for (Dot& dot : shore) dot = dot * 64;
  const double wide = (widest + 0.5) * 64, high = (double(lines) - 0.5) * 64;
  canvas.Polygon(shore, fill, {7});
  for (int column = 0; column <= widest; ++column) canvas.Line({column * 64.0, -32}, {column * 64.0, high}, {2.5});
  for (size_t row = 0; row < lines; ++row) canvas.Line({-32, double(row) * 64}, {wide, double(row) * 64}, {2.5});
}

}  // namespace

void DrawThing(Canvas& canvas, const std::string& name, Dot centre, double radius) {
  static const std::map<std::string, const char*> colours = {
      {"star", gold}, {"heart", "#F2557A"}, {"triangle", "#05B347"}, {"square", "#B980FF"}};
  if (name == "ball") return DrawBall(canvas, centre, radius * 0.88);
  if (name != "flower")
    return DrawOutline(canvas, name, centre, radius, 0, colours.contains(name) ? colours.at(name) : blue);
  for (Dot petal : RegularCorners(centre, radius * 0.55, 5)) canvas.Circle(petal, radius * 0.42, "#B980FF", {4});
  canvas.Circle(centre, radius * 0.35, gold, {4});
}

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
