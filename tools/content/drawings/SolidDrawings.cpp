// Draws 3-D shapes and their nets.
#include "Drawings.h"

namespace drawings {
namespace {

constexpr const char* shade = "#0086B0";
constexpr Pen hidden{4, ink, true};

void Cuboid(Canvas& canvas, Dot corner, Dot size, Dot depth, Pen pen = {}) {
  const Dot right = corner + Dot{size.x, 0};
  const Dot below = corner + size;
  canvas.Box(corner, size, blue, pen);
  canvas.Polygon({corner, corner + depth, right + depth, right}, medium, pen);
  canvas.Polygon({right, right + depth, below + depth, below}, shade, pen);
}

void WholeCuboid(Canvas& canvas, Dot corner, Dot size, Dot depth) {
  Cuboid(canvas, corner, size, depth);
  const Dot foot = corner + Dot{0, size.y};
  const Dot hiddenCorner = foot + depth;
  for (Dot end : {foot, corner + depth, corner + size + depth}) canvas.Line(hiddenCorner, end, hidden);
}

void Sphere(Canvas& canvas) {
  canvas.Circle(middle, 160, shade, {0});
  canvas.Circle({186, 186}, 140, blue, {0});
  canvas.Oval({140, 120}, {36, 26}, medium, {0});
  canvas.Circle(middle, 160, none);
  canvas.Lines(Curve(middle, {160, 44}, 0.25, 0.75), {4});
  canvas.Lines(Curve(middle, {160, 44}, -0.25, 0.25), hidden);
}

// Draws a body that stands on a circle. `top` has the outline's other corners.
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

constexpr double cubeSize = 70;

// `z` counts from the front.
void DrawCube(Canvas& canvas, int x, int y, int z) {
  constexpr Dot depth{30, -26};
  Cuboid(canvas, Dot{x * cubeSize, y * -cubeSize} + depth * z, {cubeSize, cubeSize}, depth, {4});
}

// Draws from the back to the front, so that each cube covers those behind it.
void Cubes(Canvas& canvas, const Parts& parts) {
  const int width = parts.Number(0, 1, 8);
  const int height = parts.Number(1, 1, 8);
  const int depth = parts.Number(2, 1, 8);
  for (int z = depth - 1; z >= 0; --z)
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) DrawCube(canvas, x, y, z);
}

void DrawFace(Canvas& canvas, int column, int height) {
  canvas.Box({column * cubeSize, height * -cubeSize}, {cubeSize, cubeSize}, medium, {4});
}

// The parts are the number of columns, then how many cubes are on each square, row by row from the back. With "plan",
// "front" or "side" at the end, draws only the view from above, from the front or from the right.
void Pile(Canvas& canvas, const Parts& parts) {
  using DrawOne = void (*)(Canvas&, int x, int y, int z);
  static const std::map<std::string, DrawOne> views = {
      {"plan", [](Canvas& on, int x, int y, int z) { DrawFace(on, x, z); }},
      {"front", [](Canvas& on, int x, int y, int z) { DrawFace(on, x, y); }},
      {"side", [](Canvas& on, int x, int y, int z) { DrawFace(on, z, y); }}};
  constexpr int firstSquare = 1;
  const int lastPart = int(parts.Count()) - 1;
  const bool isView = lastPart > 0 && !parts.IsNumber(lastPart);
  const int lastSquare = isView ? lastPart - 1 : lastPart;
  const int squares = lastSquare - firstSquare + 1;
  const int columns = parts.Number(0, 1, 5);
  const int rows = squares / columns;
  if (rows == 0 || squares % columns) Parts::Refuse("the last row is not full");

  const DrawOne draw = isView ? parts.Choose(lastPart, views) : DrawCube;
  for (int z = rows - 1; z >= 0; --z) {
    for (int x = 0; x < columns; ++x) {
      const int rowFromBack = rows - 1 - z;
      const int cubes = parts.Number(firstSquare + rowFromBack * columns + x, 0, 5);
      for (int y = 0; y < cubes; ++y) draw(canvas, x, y, z);
    }
  }
  if (!isView) canvas.Text({columns * cubeSize / 2, 106}, "front", 40);
}

void LabelledBox(Canvas& canvas, const Parts& parts) {
  const double height = 240 * Proportion(parts.Length(1), parts.Length(0), 0.6);
  const Dot depth = Dot{110, -95} * Proportion(parts.Length(2), parts.Length(0), 0.7);
  Cuboid(canvas, {0, 0}, {240, height}, depth);
  canvas.Text({120, height + 38}, parts.Label(0), 46);
  canvas.Text({-16, height / 2}, parts.Label(1), 46, Align::Right);
  canvas.Text(Dot{256, height + 22} + depth * 0.5, parts.Label(2), 46, Align::Left);
}

// Draws four faces in a row, with a lid above and below the second.
void BoxNet(Canvas& canvas, double width, double depth, double height) {
  double x = 0;
  for (double faceWidth : {depth, width, depth, width}) {
    canvas.Box({x, 0}, {faceWidth, height}, medium);
    x += faceWidth;
  }
  for (double y : {-depth, height}) canvas.Box({depth, y}, {width, depth}, medium);
}

void PyramidNet(Canvas& canvas) {
  const std::vector<Dot> base = RegularCorners({0, 0}, 92, 4, 0.125);
  for (int i = 0; i < 4; ++i) {
    const Dot tip = Around({0, 0}, 190, (i + 1) / 4.0);
    canvas.Polygon({base[i], base[(i + 1) % 4], tip}, medium);
  }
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

// Lists the kinds of picture, each with an example of a name: "solid_cylinder" is a cylinder.
Kinds SolidKinds() {
  return {{"solid_cylinder", Solid},
          {"cubes_3_2_2", Cubes},
          {"pile_2_3_1_1_0", Pile},
          {"cuboid_5cm_3cm_2cm", LabelledBox},
          {"net_cube", Net}};
}

}  // namespace drawings
