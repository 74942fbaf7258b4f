// Draws positions, directions and turns.
#include <algorithm>
#include <tuple>

#include "Drawings.h"

namespace drawings {
namespace {

const std::map<std::string, double> directions = {{"up", 0}, {"right", 0.25}, {"down", 0.5}, {"left", 0.75}};

void Arrow(Canvas& canvas, const Parts& parts) {
  const double turn = parts.Choose(0, directions);
  canvas.Square();
  canvas.Arrow(Around(middle, -150, turn), Around(middle, 150, turn), {44, blue});
}

// Draws a turn from the dashed line to the thick one.
void Turn(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, double> signs = {{"clockwise", 1}, {"anticlockwise", -1}};
  const double sign = parts.Choose(1, signs);
  const double turn = sign * parts.Number(0, 1, 4) / 4;
  canvas.Circle(middle, 185, pale, {3, faint});
  canvas.Line(middle, Around(middle, 170, 0), {8, ink, true});
  canvas.Line(middle, Around(middle, 170, turn), {14});
  canvas.Arc(middle, 110, sign * 0.02, turn - sign * 0.04, {12, red});
  canvas.ArrowHead(Around(middle, 110, turn - sign * 0.07), Around(middle, 110, turn - sign * 0.025), {12, red});
  canvas.Circle(middle, 14, ink, {0});
}

// Draws a ball and a box. For "under", it draws a table instead of the box, and for "between", two boxes.
void Ball(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, Dot> positions = {
      {"in", {212, 213}},     {"on", {200, 172}},      {"under", {200, 312}},
      {"above", {200, 70}},   {"left", {60, 312}},     {"right", {340, 312}},
      {"behind", {280, 290}}, {"infront", {262, 344}}, {"between", {200, 312}}};
  constexpr const char* wood = "#D9A066";
  constexpr const char* shadedWood = "#8A5A2B";
  const std::string& place = parts.Word(0);
  const Dot ball = parts.Choose(0, positions);
  canvas.Square();
  canvas.Line({10, 360}, {390, 360}, {4, faint});

  if (place == "in") {
    // The box is open. Its back and its right side are behind the ball.
    canvas.Polygon({{120, 235}, {150, 185}, {310, 185}, {280, 235}}, shadedWood);
    canvas.Polygon({{280, 235}, {310, 185}, {310, 315}, {280, 360}}, wood);
    canvas.Circle(ball, 45, red);
    canvas.Box({120, 235}, {160, 125}, wood);
    return;
  }
  if (place == "infront") {
    canvas.Box({120, 220}, {160, 140}, wood);
    canvas.Circle(ball, 50, red);
    return;
  }

  canvas.Circle(ball, 45, red);
  if (place == "under") {
    for (double x : {90, 286}) canvas.Box({x, 220}, {24, 140}, wood);
    canvas.Box({70, 196}, {260, 28}, wood);
  } else if (place == "between") {
    for (double x : {14, 276}) canvas.Box({x, 250}, {110, 110}, wood);
  } else {
    canvas.Box({120, 220}, {160, 140}, wood);
  }
}

// Draws things row by row. "x" leaves a place empty, and "up" is an arrow that points up.
void Shelves(Canvas& canvas, const Parts& parts) {
  constexpr double side = 120;
  const int columns = parts.Number(0, 1, 5);
  parts.RequireCount(2);
  for (size_t i = 0; i + 1 < parts.Count(); ++i) {
    const std::string& thing = parts.Word(i + 1);
    const Dot corner{double(i % columns) * side, double(i / columns) * side};
    const Dot centre = corner + Dot{side / 2, side / 2};
    canvas.Box(corner, {side, side}, white, {4});
    if (directions.contains(thing)) {
      const double turn = directions.at(thing);
      canvas.Arrow(Around(centre, -44, turn), Around(centre, 44, turn), {15, red});
    } else if (thing != "x") {
      DrawThing(canvas, thing, centre, 44);
    }
  }
}

// Draws a grid from 0 to 6 or more. If any number is negative, the grid has all four quadrants.
class Grid {
 public:
  Grid(Canvas& canvas, const Parts& parts) {
    bool hasNegative = false;
    for (size_t i = 0; i < parts.Count(); ++i) {
      if (!parts.IsNumber(i)) continue;
      const int number = parts.Number(i, -6, 10);
      if (number < 0) hasNegative = true;
      most = std::max(most, std::abs(number) + 1);
    }
    most = std::clamp(most, hasNegative ? 4 : 6, 10);
    least = hasNegative ? -most : 0;
    step = size / (most - least);
    Draw(canvas);
  }
  Grid(Canvas& canvas, int most) : most(most), step(size / most) { Draw(canvas); }
  Dot At(double x, double y) const { return {x * step, -y * step}; }

 private:
  static constexpr double size = 380;

  void Draw(Canvas& canvas) const {
    canvas.Box(At(least, most), {size, size}, white, {0});
    for (int i = least; i <= most; ++i) {
      canvas.Line(At(i, least), At(i, most), {2, faint});
      canvas.Line(At(least, i), At(most, i), {2, faint});
    }
    canvas.Line(At(least, 0), At(most, 0), {4});
    canvas.Line(At(0, least), At(0, most), {4});
    DrawNumbers(canvas);
    canvas.Text(At(most, 0) + Dot{22, -6}, "x", 32);
    canvas.Text(At(0, most) - Dot{0, 32}, "y", 32);
  }

  void DrawNumbers(Canvas& canvas) const {
    const double fontSize = least < 0 ? 24 : 30;
    const bool isEverySecond = most - least > 10;
    for (int i = least; i <= most; ++i) {
      if (i == 0 || (isEverySecond && i % 2)) continue;
      canvas.Number(At(i, 0) + Dot{0, fontSize * 0.75}, i, fontSize);
      canvas.Number(At(0, i) - Dot{8, 0}, i, fontSize, Align::Right);
    }
    if (least == 0) canvas.Number({-8, fontSize * 0.75}, 0, fontSize, Align::Right);  // next to −1, it would read −10
  }

  int least = 0, most = 0;
  double step = 0;
};

// Draws points. They can have a name, as in "A_2_3".
void Points(Canvas& canvas, const Parts& parts, bool joined) {
  const Grid grid(canvas, parts);
  std::vector<Dot> dots;
  std::vector<std::string> names;
  size_t part = 0;
  while (part < parts.Count()) {
    const bool hasName = !parts.IsNumber(part);
    names.push_back(hasName ? parts.Label(part) : "");
    if (hasName) ++part;
    const int x = parts.Number(part, -6, 10);
    const int y = parts.Number(part + 1, -6, 10);
    dots.push_back(grid.At(x, y));
    part += 2;
  }

  if (joined) canvas.Polygon(dots, none, {6, blue});
  for (size_t i = 0; i < dots.size(); ++i) {
    canvas.Circle(dots[i], 9, red, {2});
    const Dot offAxes{dots[i].x < 0 ? -22.0 : 20, dots[i].y > 0 ? 24.0 : -22};
    if (!names[i].empty()) canvas.Text(dots[i] + offAxes, names[i], 36);
  }
}

const std::map<std::string, std::vector<Dot>>& SquaredShapes() {
  static const std::map<std::string, std::vector<Dot>> shapes = {
      {"triangle", {{0, 0}, {2, 0}, {0, 2}}},
      {"rectangle", {{0, 0}, {2, 0}, {2, 1}, {0, 1}}},
      {"ell", {{0, 0}, {2, 0}, {2, 1}, {1, 1}, {1, 2}, {0, 2}}}};
  return shapes;
}

// Draws shape A on a grid, and its enlargement B. The parts are the shape, the position and size of each, and
// optionally the centre C.
void Enlarged(Canvas& canvas, const Parts& parts) {
  constexpr int most = 10;
  const std::vector<Dot>& corners = parts.Choose(0, SquaredShapes());
  const Grid grid(canvas, most);
  for (auto [firstPart, name, fill] : {std::tuple{1, "A", medium}, {4, "B", gold}}) {
    const double x = parts.Number(firstPart, 0, most);
    const double y = parts.Number(firstPart + 1, 0, most);
    const int size = parts.Number(firstPart + 2, 1, 4);
    std::vector<Dot> outline;
    for (Dot corner : corners) {
      const Dot dot = Dot{x, y} + corner * size;
      if (dot.x > most || dot.y > most) Parts::Refuse("the shape goes off the grid");
      outline.push_back(grid.At(dot.x, dot.y));
    }
    canvas.Polygon(outline, fill, {5});
    canvas.Text(grid.At(x + 0.6 * size, y + 0.5 * size), name, 30);
  }

  const bool hasCentre = parts.Count() > 7;
  if (!hasCentre) return;
  const Dot centre = grid.At(parts.Number(7, 0, most), parts.Number(8, 0, most));
  canvas.Circle(centre, 10, red, {2});
  canvas.Text(centre + Dot{20, -20}, "C", 32);
}

// Draws shape A on squared paper, and where it has moved to as B. Marks the same corner of both, to help with counting.
void Moved(Canvas& canvas, const Parts& parts) {
  constexpr int columns = 9;
  constexpr int rows = 6;
  constexpr int squareSize = 50;
  const std::vector<Dot>& corners = parts.Choose(0, SquaredShapes());
  const double startX = parts.Number(1, 0, columns);
  const double startY = parts.Number(2, 0, rows);
  const double right = parts.Number(3, -columns, columns);
  const double up = parts.Number(4, -rows, rows);
  const Dot start{startX, startY};
  const Dot end = start + Dot{right, up};

  const auto onCanvas = [](Dot dot) { return Dot{dot.x * squareSize, (rows - dot.y) * squareSize}; };
  canvas.Box({0, 0}, {columns * squareSize, rows * squareSize}, white, {3});
  for (int x = 1; x < columns; ++x) canvas.Line(onCanvas({double(x), 0}), onCanvas({double(x), rows}), {2, faint});
  for (int y = 1; y < rows; ++y) canvas.Line(onCanvas({0, double(y)}), onCanvas({columns, double(y)}), {2, faint});

  for (auto [position, name, fill] : {std::tuple{start, "A", medium}, {end, "B", gold}}) {
    std::vector<Dot> outline;
    for (Dot corner : corners) {
      const Dot dot = position + corner;
      if (dot.x < 0 || dot.y < 0 || dot.x > columns || dot.y > rows) Parts::Refuse("the shape goes off the paper");
      outline.push_back(onCanvas(dot));
    }
    canvas.Polygon(outline, fill, {5});
    canvas.Text(onCanvas(position + Dot{0.55, 0.5}), name, 34);
    canvas.Circle(outline.front(), 8, red, {2});
  }
}

}  // namespace

// Lists the kinds of picture, each with an example of a name: "arrow_left" is an arrow to the left.
Kinds PositionKinds() {
  return {
      {"arrow_left", Arrow},
      {"turn_3_clockwise", Turn},
      {"where_in", Ball},
      {"shelves_3_star_x_heart_ball_flower_x", Shelves},
      {"moved_ell_1_3_5_m2", Moved},
      {"enlarged_triangle_1_2_1_2_4_2", Enlarged},
      {"coordinates_A_2_3_B_5_1", [](Canvas& canvas, const Parts& parts) { Points(canvas, parts, /*joined=*/false); }},
      {"joined_A_m3_2_B_2_3_C_1_m2",
       [](Canvas& canvas, const Parts& parts) { Points(canvas, parts, /*joined=*/true); }}};
}

}  // namespace drawings
