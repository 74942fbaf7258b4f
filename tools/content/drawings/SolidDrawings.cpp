// Draws 3-D shapes and their nets.
#include "Drawings.h"

namespace drawings {
namespace {

constexpr const char* shade = "#0086B0";
constexpr Pen hidden{4, ink, true};

void Cuboid(Canvas& canvas, Dot corner, Dot size, Dot depth, Pen pen = {}) {
  Dot right = corner + Dot{size.x, 0}, below = corner + size;
  canvas.Box(corner, size, blue, pen);
  canvas.Polygon({corner, corner + depth, right + depth, right}, medium, pen);
  canvas.Polygon({right, right + depth, below + depth, below}, shade, pen);
}

void WholeCuboid(Canvas& canvas, Dot corner, Dot size, Dot depth) {
  Cuboid(canvas, corner, size, depth);
  Dot foot = corner + Dot{0, size.y};
  for (Dot end : {foot, corner + depth, corner + size + depth}) canvas.Line(foot + depth, end, hidden);
}

void Sphere(Canvas& canvas) {
  canvas.Circle({200, 200}, 160, shade, {0});
  canvas.Circle({186, 186}, 140, blue, {0});
  canvas.Oval({140, 120}, {36, 26}, medium, {0});
  canvas.Circle({200, 200}, 160, none);
  canvas.Lines(Curve({200, 200}, {160, 44}, 0.25, 0.75), {4});
  canvas.Lines(Curve({200, 200}, {160, 44}, -0.25, 0.25), hidden);
}

void RoundBody(Canvas& canvas, double radius, const std::vector<Dot>& top) {
  std::vector<Dot> outline = Curve({200, 320}, {radius, 42}, 0.25, 0.75);
  outline.insert(outline.end(), top.begin(), top.end());
  canvas.Polygon(outline, blue);
  canvas.Lines(Curve({200, 320}, {radius, 42}, -0.25, 0.25), hidden);
}

void Cylinder(Canvas& canvas) {
  RoundBody(canvas, 115, {{85, 80}, {315, 80}});
  canvas.Oval({200, 80}, {115, 42}, medium);
}

void Pyramid(Canvas& canvas) {
  Dot top{200, 40}, left{35, 350}, front{275, 350}, right{365, 270}, back{125, 270};
  canvas.Polygon({top, left, front}, blue);
  canvas.Polygon({top, front, right}, shade);
  for (Dot end : {top, left, right}) canvas.Line(back, end, hidden);
}

void Tetrahedron(Canvas& canvas) {
  Dot top{200, 40}, left{40, 290}, front{240, 365}, right{360, 260};
  canvas.Polygon({top, left, front}, blue);
  canvas.Polygon({top, front, right}, shade);
  canvas.Line(left, right, hidden);
}

void Prism(Canvas& canvas) {
  Dot top{120, 160}, left{25, 330}, right{215, 330}, depth{160, -80};
  canvas.Polygon({top, left, right}, blue);
  canvas.Polygon({top, top + depth, right + depth, right}, medium);
  for (Dot end : {left, top + depth, right + depth}) canvas.Line(left + depth, end, hidden);
}

using Draw = void (*)(Canvas&);

void Solid(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, Draw> solids = {
      {"cube", [](Canvas& on) { WholeCuboid(on, {45, 130}, {220, 220}, {90, -80}); }},
      {"cuboid", [](Canvas& on) { WholeCuboid(on, {20, 165}, {290, 130}, {70, -60}); }},
      {"cone", [](Canvas& on) { RoundBody(on, 130, {{200, 35}}); }},
      {"sphere", Sphere},
      {"cylinder", Cylinder},
      {"pyramid", Pyramid},
      {"tetrahedron", Tetrahedron},
      {"prism", Prism}};
  canvas.Square();
  parts.Choose(0, solids)(canvas);
}

// Draws from the back to the front, so that each cube covers those behind it.
void Cubes(Canvas& canvas, const Parts& parts) {
  int wide = parts.Number(0, 1, 8), high = parts.Number(1, 1, 8), deep = parts.Number(2, 1, 8);
  constexpr Dot depth{30, -26};
  for (int z = deep - 1; z >= 0; --z)
    for (int y = 0; y < high; ++y)
      for (int x = 0; x < wide; ++x) Cuboid(canvas, Dot{x * 70.0, y * -70.0} + depth * z, {70, 70}, depth, {4});
}

// The parts are the number of columns, then how many cubes are on each square, row by row from the back. With "plan",
// "front" or "side" at the end, draws only that view.
void Pile(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, int> views = {{"plan", 0}, {"front", 1}, {"side", 2}};
  const bool isView = parts.Count() > 1 && !parts.IsNumber(parts.Count() - 1);
  const int wide = parts.Number(0, 1, 5), cells = int(parts.Count()) - 1 - isView, deep = cells / wide;
  if (deep == 0 || cells % wide) Parts::Refuse("the last row is not full");
  constexpr Dot depth{30, -26}, face{70, 70};
  for (int z = deep - 1; z >= 0; --z) {
    for (int x = 0; x < wide; ++x) {
      const int cubes = parts.Number(1 + (deep - 1 - z) * wide + x, 0, 5);
      for (int y = 0; y < cubes; ++y) {
        if (!isView) Cuboid(canvas, Dot{x * 70.0, y * -70.0} + depth * z, face, depth, {4});
        else if (int view = parts.Choose(parts.Count() - 1, views); view == 0)
          canvas.Box({x * 70.0, z * -70.0}, face, medium, {4});
        else canvas.Box({(view == 1 ? x : z) * 70.0, y * -70.0}, face, medium, {4});
      }
    }
  }
  if (!isView) canvas.Text({wide * 35.0, 106}, "front", 40);
}

void LabelledBox(Canvas& canvas, const Parts& parts) {
  const double high = 240 * Proportion(parts.Length(1), parts.Length(0), 0.6);
  const Dot depth = Dot{110, -95} * Proportion(parts.Length(2), parts.Length(0), 0.7);
  Cuboid(canvas, {0, 0}, {240, high}, depth);
  canvas.Text({120, high + 38}, parts.Label(0), 46);
  canvas.Text({-16, high / 2}, parts.Label(1), 46, Align::Right);
  canvas.Text(Dot{256, high + 22} + depth * 0.5, parts.Label(2), 46, Align::Left);
}

// Draws four faces in a row, with a lid above and below the second.
void BoxNet(Canvas& canvas, double wide, double deep, double high) {
  double x = 0;
  for (double width : {deep, wide, deep, wide}) {
    canvas.Box({x, 0}, {width, high}, medium);
    x += width;
  }
  for (double y : {-deep, high}) canvas.Box({deep, y}, {wide, deep}, medium);
}

void PyramidNet(Canvas& canvas) {
  std::vector<Dot> base = RegularCorners({0, 0}, 92, 4, 0.125);
  for (int i = 0; i < 4; ++i) canvas.Polygon({base[i], base[(i + 1) % 4], Around({0, 0}, 190, (i + 1) / 4.0)}, medium);
  canvas.Polygon(base, medium);
}

void PrismNet(Canvas& canvas) {
  for (double x : {0, 120, 240}) canvas.Box({x, 0}, {120, 170}, medium);
  canvas.Polygon({{120, 0}, {240, 0}, {180, -104}}, medium);
  canvas.Polygon({{120, 170}, {240, 170}, {180, 274}}, medium);
}

void CylinderNet(Canvas& canvas) {
  canvas.Box({0, 0}, {364, 140}, medium);
  for (double y : {-58, 198}) canvas.Circle({120, y}, 58, medium);
}

void Net(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, Draw> nets = {{"cube", [](Canvas& on) { BoxNet(on, 95, 95, 95); }},
                                                   {"cuboid", [](Canvas& on) { BoxNet(on, 130, 60, 190); }},
                                                   {"pyramid", PyramidNet},
                                                   {"prism", PrismNet},
                                                   {"cylinder", CylinderNet}};
  parts.Choose(0, nets)(canvas);
}

}  // namespace

Kinds SolidKinds() {
  return {{"solid_cylinder", Solid},
          {"cubes_3_2_2", Cubes},
          {"pile_2_3_1_1_0", Pile},
          {"cuboid_5cm_3cm_2cm", LabelledBox},
          {"net_cube", Net}};
}

}  // namespace drawings
