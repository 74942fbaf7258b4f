// Draws positions, directions and turns.
#include <algorithm>
#include <tuple>

#include "Drawings.h"

namespace drawings {
namespace {

const std::map<std::string, double> directions = {{"up", 0}, {"right", 0.25}, {"down", 0.5}, {"left", 0.75}};

void Arrow(Canvas& canvas, const Parts& parts) {
  double turn = parts.Choose(0, directions);
  canvas.Square();
  canvas.Arrow(Around({200, 200}, -150, turn), Around({200, 200}, 150, turn), {44, blue});
}

// Draws a turn from the dashed line to the thick one.
void Turn(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, double> ways = {{"clockwise", 1}, {"anticlockwise", -1}};
  constexpr Dot middle{200, 200};
  double way = parts.Choose(1, ways), turn = way * parts.Number(0, 1, 4) / 4;
  canvas.Circle(middle, 185, pale, {3, faint});
  canvas.Line(middle, Around(middle, 170, 0), {8, ink, true});
  canvas.Line(middle, Around(middle, 170, turn), {14});
  canvas.Arc(middle, 110, way * 0.02, turn - way * 0.04, {12, red});
  canvas.ArrowHead(Around(middle, 110, turn - way * 0.07), Around(middle, 110, turn - way * 0.025), {12, red});
  canvas.Circle(middle, 14, ink, {0});
}

// Draws a ball and a box. For "under", it draws a table instead of the box, and for "between", two boxes.
void Ball(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, Dot> places = {
      {"in", {200, 235}},     {"on", {200, 172}},      {"under", {200, 312}},
      {"above", {200, 70}},   {"left", {60, 312}},     {"right", {340, 312}},
      {"behind", {280, 290}}, {"infront", {262, 344}}, {"between", {200, 312}}};
  const std::string& place = parts.Word(0);
  Dot ball = parts.Choose(0, places);
  constexpr const char* wood = "#D9A066";
  canvas.Square();
  canvas.Line({10, 360}, {390, 360}, {4, faint});
  if (place == "in") canvas.Polygon({{120, 235}, {150, 185}, {310, 185}, {280, 235}}, "#8A5A2B");
  if (place == "in") canvas.Polygon({{280, 235}, {310, 185}, {310, 315}, {280, 360}}, wood);
  if (place != "infront") canvas.Circle(place == "in" ? ball + Dot{12, -22} : ball, 45, red);
  if (place == "under") {
    for (double x : {90, 286}) canvas.Box({x, 220}, {24, 140}, wood);
    canvas.Box({70, 196}, {260, 28}, wood);
  } else if (place == "between") {
    for (double x : {14, 276}) canvas.Box({x, 250}, {110, 110}, wood);
  } else {
    double top = place == "in" ? 235 : 220;
    canvas.Box({120, top}, {160, 360 - top}, wood);
  }
  if (place == "infront") canvas.Circle(ball, 50, red);
}

// Draws things row by row. "x" leaves a place empty, and "up" is an arrow that points up.
void Shelves(Canvas& canvas, const Parts& parts) {
  int columns = parts.Number(0, 1, 5);
  for (size_t i = 1; i < std::max<size_t>(2, parts.Count()); ++i) {
    Dot corner{double((i - 1) % columns) * 120, double((i - 1) / columns) * 120};
    canvas.Box(corner, {120, 120}, white, {4});
    const Dot middle = corner + Dot{60, 60};
    if (auto way = directions.find(parts.Word(i)); way != directions.end())
      canvas.Arrow(Around(middle, -44, way->second), Around(middle, 44, way->second), {15, red});
    else if (parts.Word(i) != "x") DrawThing(canvas, parts.Word(i), middle, 44);
  }
}

// Draws a grid from 0 to 6 or more. If any number is negative, the grid has all four quadrants.
class Grid {
 public:
  Grid(Canvas& canvas, const Parts& parts) {
    for (size_t i = 0; i < parts.Count(); ++i) {
      if (!parts.IsNumber(i)) continue;
      least = std::min(least, parts.Number(i, -6, 10));
      most = std::max(most, std::abs(parts.Number(i, -6, 10)) + 1);
    }
    most = std::clamp(most, least < 0 ? 4 : 6, 10);
    least = least < 0 ? -most : 0;
    step = 380.0 / (most - least);
    Draw(canvas);
  }
  Grid(Canvas& canvas, int most) : most(most), step(380.0 / most) { Draw(canvas); }
  Dot At(double x, double y) const { return {x * step, -y * step}; }

 private:
  void Draw(Canvas& canvas) const {
    canvas.Box(At(least, most), {380, 380}, white, {0});
    for (int i = least; i <= most; ++i) {
      canvas.Line(At(i, least), At(i, most), {2, faint});
      canvas.Line(At(least, i), At(most, i), {2, faint});
    }
    canvas.Line(At(least, 0), At(most, 0), {4});
    canvas.Line(At(0, least), At(0, most), {4});
    double size = least < 0 ? 24 : 30;
    for (int i = least; i <= most; ++i) {
      if (i == 0 || (most - least > 10 && i % 2)) continue;
      canvas.Number(At(i, 0) + Dot{0, size * 0.75}, i, size);
      canvas.Number(At(0, i) - Dot{8, 0}, i, size, Align::Right);
    }
    if (least == 0) canvas.Number({-8, size * 0.75}, 0, size, Align::Right);  // next to −1, it would read −10
    canvas.Text(At(most, 0) + Dot{22, -6}, "x", 32);
    canvas.Text(At(0, most) - Dot{0, 32}, "y", 32);
  }

  int least = 0, most = 0;
  double step = 0;
};

// Draws points. They can have a name, as in "A_2_3".
void Points(Canvas& canvas, const Parts& parts, bool joined) {
  Grid grid(canvas, parts);
  std::vector<Dot> dots;
  std::vector<std::string> names;
  for (size_t at = 0; at < parts.Count(); at += 2) {
    names.push_back(parts.IsNumber(at) ? "" : parts.Label(at++));
    dots.push_back(grid.At(parts.Number(at, -6, 10), parts.Number(at + 1, -6, 10)));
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
  Grid grid(canvas, most);
  for (size_t at : {1, 4}) {
    const Dot place{double(parts.Number(at, 0, most)), double(parts.Number(at + 1, 0, most))};
    const int size = parts.Number(at + 2, 1, 4);
    std::vector<Dot> outline;
    for (Dot corner : corners) {
      const Dot dot = place + corner * size;
      if (dot.x > most || dot.y > most) Parts::Refuse("the shape goes off the grid");
      outline.push_back(grid.At(dot.x, dot.y));
    }
    canvas.Polygon(outline, at == 1 ? medium : gold, {5});
    canvas.Text(grid.At(place.x + 0.6 * size, place.y + 0.5 * size), at == 1 ? "A" : "B", 30);
  }
  if (parts.Count() <= 7) return;
  const Dot centre = grid.At(parts.Number(7, 0, most), parts.Number(8, 0, most));
  canvas.Circle(centre, 10, red, {2});
  canvas.Text(centre + Dot{20, -20}, "C", 32);
}

// Draws shape A on squared paper, and where it has moved to as B. Marks the same corner of both, to help with counting.
void Moved(Canvas& canvas, const Parts& parts) {
  constexpr int columns = 9, rows = 6, size = 50;
  const std::vector<Dot>& corners = parts.Choose(0, SquaredShapes());
  const int across = parts.Number(1, 0, columns), up = parts.Number(2, 0, rows);
  const Dot start{double(across), double(up)};
  const Dot end = start + Dot{double(parts.Number(3, -columns, columns)), double(parts.Number(4, -rows, rows))};
  auto at = [](Dot square) { return Dot{square.x * size, (rows - square.y) * size}; };
  canvas.Box({0, 0}, {columns * size, rows * size}, white, {3});
  for (int i = 1; i < columns; ++i) canvas.Line(at({double(i), 0}), at({double(i), rows}), {2, faint});
  for (int i = 1; i < rows; ++i) canvas.Line(at({0, double(i)}), at({columns, double(i)}), {2, faint});
  for (auto [place, name, fill] : {std::tuple{start, "A", medium}, {end, "B", gold}}) {
    std::vector<Dot> outline;
    for (Dot corner : corners) {
      const Dot dot = place + corner;
      if (dot.x < 0 || dot.y < 0 || dot.x > columns || dot.y > rows) Parts::Refuse("the shape goes off the paper");
      outline.push_back(at(dot));
    }
    canvas.Polygon(outline, fill, {5});
    canvas.Text(at(place + Dot{0.55, 0.5}), name, 34);
    canvas.Circle(outline.front(), 8, red, {2});
  }
}

}  // namespace

Kinds PositionKinds() {
  return {{"arrow_left", Arrow},
          {"turn_3_clockwise", Turn},
          {"where_in", Ball},
          {"shelves_3_star_x_heart_ball_flower_x", Shelves},
          {"moved_ell_1_3_5_m2", Moved},
          {"enlarged_triangle_1_2_1_2_4_2", Enlarged},
          {"coordinates_A_2_3_B_5_1", [](Canvas& canvas, const Parts& parts) { Points(canvas, parts, false); }},
          {"joined_A_m3_2_B_2_3_C_1_m2", [](Canvas& canvas, const Parts& parts) { Points(canvas, parts, true); }}};
}

}  // namespace drawings
