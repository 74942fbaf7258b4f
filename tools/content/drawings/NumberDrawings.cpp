// Draws things to count, place value and fractions.
#include <algorithm>

#include "Drawings.h"

namespace drawings {
namespace {

// Draws rows of five, as on a ten frame.
void Count(Canvas& canvas, const Parts& parts) {
  const int number = parts.Number(1, 0, 30), across = std::min(5, number);
  for (int i = 0; i < number; ++i)
    DrawThing(canvas, parts.Word(0), {(i % 5 - (across - 1) / 2.0) * 76, i / 5 * 80.0}, 33);
  for (double x : {-70, 70}) canvas.Reach({x, 0}, 36);  // or a single thing would be huge
}

void Groups(Canvas& canvas, const Parts& parts) {
  int groups = int(parts.Count()) - 1, columns = groups;
  if (groups > 4 || (groups > 2 && parts.Number(1, 0, 10) > 6)) columns = (groups + 1) / 2;
  for (int group = 0; group < std::max(1, groups); ++group) {
    int things = parts.Number(group + 1, 0, 10), ring = things > 6 ? things - 1 : things;
    Dot centre{group % columns * 220.0, group / columns * 220.0};
    canvas.Circle(centre, 100, pale, {4});
    for (int i = 0; i < things; ++i) {
      Dot at = things == 1 || i == ring ? centre : Around(centre, things > 6 ? 68 : 56, double(i) / ring);
      DrawThing(canvas, parts.Word(0), at, things > 6 ? 21 : 27);
    }
  }
}

void TenFrame(Canvas& canvas, const Parts& parts) {
  int number = parts.Number(0, 0, 20);
  for (int i = 0; i < (number > 10 ? 20 : 10); ++i) {
    Dot corner{i % 5 * 76.0, i / 5 * 76.0 + i / 10 * 24};
    canvas.Box(corner, {76, 76}, white, {4});
    if (i < number) canvas.Circle(corner + Dot{38, 38}, 26, orange, {4});
  }
}

void Dice(Canvas& canvas, const Parts& parts) {
  static const char* const faces[] = {"4", "08", "048", "0268", "02468", "023568"};  // positions in a 3 × 3 grid
  for (size_t die = 0; die < std::max<size_t>(1, parts.Count()); ++die) {
    Dot corner{die * 230.0, 0};
    canvas.RoundedBox(corner, {200, 200}, 32, white, {8});
    for (char spot : std::string(faces[parts.Number(die, 1, 6) - 1]))
      canvas.Circle(corner + Dot{48.0 + (spot - '0') % 3 * 52, 48.0 + (spot - '0') / 3 * 52}, 19, ink, {0});
  }
}

void SquaredBox(Canvas& canvas, Dot corner, int columns, int rows, double side, const char* fill) {
  Dot size{columns * side, rows * side};
  canvas.Box(corner, size, fill, {3});
  for (int i = 1; i < columns; ++i) canvas.Line(corner + Dot{i * side, 0}, corner + Dot{i * side, size.y}, {1.5});
  for (int i = 1; i < rows; ++i) canvas.Line(corner + Dot{0, i * side}, corner + Dot{size.x, i * side}, {1.5});
}

void Blocks(Canvas& canvas, const Parts& parts) {
  int number = parts.Number(0, 1, 599), hundreds = number / 100, across = hundreds > 2 ? (hundreds + 1) / 2 : hundreds;
  for (int i = 0; i < hundreds; ++i) SquaredBox(canvas, {i % across * 256.0, i / across * 256.0}, 10, 10, 24, medium);
  double x = across * 256;
  for (int i = 0; i < number / 10 % 10; ++i, x += 42) SquaredBox(canvas, {x, 0}, 1, 10, 24, blue);
  for (int i = 0; i < number % 10; ++i) canvas.Box({x + 16 + i / 5 * 42, 216.0 - i % 5 * 42}, {24, 24}, gold, {3});
}

void Array(Canvas& canvas, const Parts& parts) {
  int rows = parts.Number(0, 1, 12), columns = parts.Number(1, 1, 12);
  for (int i = 0; i < rows * columns; ++i) {
    Dot corner{i % columns * 64.0, i / columns * 64.0};
    canvas.Box(corner, {64, 64}, pale, {3});
    canvas.Circle(corner + Dot{32, 32}, 18, blue, {0});
  }
}

void PartOfCircle(Canvas& canvas, const Parts& parts) {
  int all = parts.Number(1, 1, 24), coloured = parts.Number(0, 0, all * 3);
  for (int i = 0; i < std::max(1, (coloured + all - 1) / all) * all; ++i) {
    double turn = double(i % all) / all;
    canvas.Slice({i / all * 370.0, 0}, 170, turn, turn + 1.0 / all, i < coloured ? blue : white);
  }
}

void Strips(Canvas& canvas, const Parts& parts) {
  for (size_t at = 0; at < std::max<size_t>(1, parts.Count()); at += 2) {
    int all = parts.Number(at + 1, 1, 20), coloured = parts.Number(at, 0, all);
    for (int i = 0; i < all; ++i)
      canvas.Box({i * 420.0 / all, at * 60.0}, {420.0 / all, 96}, i < coloured ? blue : white, {5});
  }
}

// Divides a shape into parts with the given sizes, which needn't be equal.
void Cut(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, bool> shapes = {{"circle", true}, {"strip", false}};
  bool isRound = parts.Choose(0, shapes);
  double whole = 0, done = 0;
  for (size_t i = 1; i < std::max<size_t>(2, parts.Count()); ++i) whole += parts.Number(i, 1, 20);
  for (size_t i = 1; i < parts.Count(); ++i) {
    double part = parts.Number(i, 1, 20) / whole;
    if (isRound) canvas.Slice({0, 0}, 170, done, done + part, pale);
    else canvas.Box({done * 420, 0}, {part * 420, 96}, pale, {5});
    done += part;
  }
}

void HundredSquare(Canvas& canvas, const Parts& parts) {
  int coloured = parts.Number(0, 0, 100);
  for (int i = 0; i < 100; ++i) canvas.Box({i / 10 * 36.0, i % 10 * 36.0}, {36, 36}, i < coloured ? blue : white, {3});
}

// Only numbers the ends and the middle, so that the child has to work out where the arrow is.
void NumberLine(Canvas& canvas, const Parts& parts) {
  int from = parts.Number(0, -1000, 100000), to = parts.Number(1, from + 1, 1000000), steps = parts.Number(2, 1, 20);
  canvas.Line({0, 0}, {520, 0});
  int pointed = parts.Count() > 3 ? parts.Number(3, 0, steps) : -1;
  for (int i = 0; i <= steps; ++i) {
    double x = 520.0 * i / steps;
    bool isNumbered = i == 0 || i == steps || (i * 2 == steps && (to - from) % 2 == 0);
    canvas.Line({x, isNumbered ? -22.0 : -14}, {x, isNumbered ? 22.0 : 14}, {4});
    if (i == pointed) canvas.Arrow({x, -100}, {x, -34}, {9, red});
    else if (isNumbered) canvas.Number({x, 56}, from + (to - from) * i / steps, 44);
  }
}

// Draws a number line whose arrow can also point between two marks.
void Estimate(Canvas& canvas, const Parts& parts) {
  NumberLine(canvas, Parts({parts.Word(0), parts.Word(1), parts.Word(2)}));
  const int from = parts.Number(0, -1000, 100000), to = parts.Number(1, from + 1, 1000000);
  const double x = 520.0 * (parts.Number(3, from, to) - from) / (to - from);
  canvas.Arrow({x, -100}, {x, -34}, {9, red});
}

void PartWhole(Canvas& canvas, const Parts& parts) {
  const Dot places[] = {{0, 0}, {-110, 200}, {110, 200}};
  canvas.Lines({places[1], places[0], places[2]});
  for (int i = 0; i < 3; ++i) {
    canvas.Circle(places[i], 76, i ? white : medium);
    canvas.Text(places[i], parts.Label(i), parts.Label(i).size() > 2 ? 52 : 76);
  }
}

void Pattern(Canvas& canvas, const Parts& parts) {
  for (size_t i = 0; i < std::max<size_t>(1, parts.Count()); ++i) {
    Dot centre{i * 84.0, 0};
    if (parts.Word(i) == "q") canvas.Text(centre, "?", 76);
    else DrawThing(canvas, parts.Word(i), centre, 36);
  }
}

// Draws two numbers and their sum or difference in columns. Each "q" is a missing digit.
void Written(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, std::string> signs = {{"plus", "+"}, {"minus", "−"}};
  constexpr double column = 60, row = 78;
  size_t digits = 0;
  for (size_t part : {0, 2, 3}) digits = std::max(digits, parts.Word(part).size());
  for (int line = 0; line < 3; ++line) {
    const std::string& number = parts.Word(line ? line + 1 : 0);
    for (size_t i = 0; i < number.size(); ++i) {
      const Dot at{double(digits - number.size() + i) * column, line * row};
      const bool missing = number[i] == 'q';
      if (!missing && (number[i] < '0' || number[i] > '9')) Parts::Refuse("\"" + number + "\" is not a number");
      if (missing) canvas.RoundedBox(at - Dot{26, 34}, {52, 68}, 10, gold, {4});
      canvas.Text(at, missing ? "?" : number.substr(i, 1), 60);
    }
  }
  canvas.Text({-column, row}, parts.Choose(1, signs), 60);
  canvas.Line({-column * 1.4, row * 1.5}, {(double(digits) - 0.5) * column, row * 1.5}, {6});
}

// Draws the input at the top, then a box for each step, then the output. "x3" multiplies by 3, "a3" adds, "s3"
// subtracts and "d3" divides.
void NumberMachine(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, std::string> signs = {{"a", "+ "}, {"s", "− "}, {"x", "× "}, {"d", "÷ "}};
  if (parts.Count() < 3) Parts::Refuse("expected an input, a step and an output");
  for (size_t i = 0; i < parts.Count(); ++i) {
    const Dot centre{0, double(i) * 116};
    const bool isStep = i > 0 && i + 1 < parts.Count(), isAsked = parts.Word(i) == "q";
    if (i > 0) canvas.Arrow(centre - Dot{0, i > 1 ? 76.0 : 82}, centre - Dot{0, isStep ? 46.0 : 34}, {7});
    if (isStep) canvas.RoundedBox(centre - Dot{80, 40}, {160, 80}, 18, medium, {6});
    const std::string& word = parts.Word(i);
    const std::string step =
        isStep && !isAsked ? Parts({word.substr(0, 1)}).Choose(0, signs) + word.substr(1) : parts.Label(i);
    canvas.Text(centre, step, 56);
  }
}

// Draws a fraction of a fraction. For "1_2_1_3", half of a third, one of three columns is coloured, and half of it
// dark.
void PartOfPart(Canvas& canvas, const Parts& parts) {
  const int rows = parts.Number(1, 2, 6), dark = parts.Number(0, 1, rows);
  const int columns = parts.Number(3, 2, 8), coloured = parts.Number(2, 1, columns);
  const Dot cell{360.0 / columns, 240.0 / rows};
  for (int i = 0; i < rows * columns; ++i) {
    const int row = i / columns, column = i % columns;
    canvas.Box({column * cell.x, row * cell.y}, cell, column >= coloured ? white : row < dark ? blue : medium, {4});
  }
}

}  // namespace

Kinds NumberKinds() {
  return {{"count_star_7", Count},
          {"groups_heart_4_4_4", Groups},
          {"tenframe_13", TenFrame},
          {"dice_5_2", Dice},
          {"blocks_147", Blocks},
          {"array_2_5", Array},
          {"part_3_4", PartOfCircle},
          {"strip_1_2_3_6", Strips},
          {"cut_circle_1_1_2", Cut},
          {"hundredsquare_37", HundredSquare},
          {"numberline_0_100_10_7", NumberLine},
          {"estimate_0_100_10_47", Estimate},
          {"partwhole_10_6_q", PartWhole},
          {"written_4q35_plus_1224_5659", Written},
          {"pattern_star_ball_star_ball_q", Pattern},
          {"machine_5_x3_a4_q", NumberMachine},
          {"partofpart_1_2_1_3", PartOfPart}};
}

}  // namespace drawings
