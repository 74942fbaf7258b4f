// Draws things to count, place value and fractions.
#include <algorithm>
#include <optional>

#include "Drawings.h"

namespace drawings {
namespace {

// Draws rows of five, as on a ten frame.
void Count(Canvas& canvas, const Parts& parts) {
  const int number = parts.Number(1, 0, 30);
  const int columns = std::min(5, number);
  const double middleColumn = (columns - 1) / 2.0;
  for (int i = 0; i < number; ++i) {
    const int column = i % 5;
    const int row = i / 5;
    DrawThing(canvas, parts.Word(0), {(column - middleColumn) * 76, row * 80.0}, 33);
  }
  for (double x : {-70, 70}) canvas.Reach({x, 0}, 36);  // or a single thing would be huge
}

constexpr int maxLargeThings = 6;  // in a group

// Draws the things in a ring. If there are many, they're smaller, and one of them is in the middle.
void DrawGroup(Canvas& canvas, const std::string& thing, int count, Dot centre) {
  const bool areMany = count > maxLargeThings;
  const int countInRing = areMany ? count - 1 : count;
  const double ringRadius = areMany ? 68 : 56;
  const double thingRadius = areMany ? 21 : 27;
  for (int i = 0; i < count; ++i) {
    const bool isInMiddle = count == 1 || i == countInRing;
    const Dot position = isInMiddle ? centre : Around(centre, ringRadius, double(i) / countInRing);
    DrawThing(canvas, thing, position, thingRadius);
  }
}

void Groups(Canvas& canvas, const Parts& parts) {
  parts.RequireCount(2);
  constexpr double spacing = 220;
  const int groups = int(parts.Count()) - 1;
  int mostThings = 0;
  for (int group = 0; group < groups; ++group) mostThings = std::max(mostThings, parts.Number(group + 1, 0, 10));

  // A long row is shown smaller than two short ones, so small things need two rows sooner.
  const int maxGroupsInRow = mostThings > maxLargeThings ? 2 : 4;
  const bool hasTwoRows = groups > maxGroupsInRow;
  const int columns = hasTwoRows ? (groups + 1) / 2 : groups;
  for (int group = 0; group < groups; ++group) {
    const int things = parts.Number(group + 1, 0, 10);
    const Dot centre{group % columns * spacing, group / columns * spacing};
    canvas.Circle(centre, 100, pale, {4});
    DrawGroup(canvas, parts.Word(0), things, centre);
  }
}

void TenFrame(Canvas& canvas, const Parts& parts) {
  constexpr double side = 76;
  constexpr int gapBetweenFrames = 24;
  const int number = parts.Number(0, 0, 20);
  const int cells = number > 10 ? 20 : 10;
  for (int i = 0; i < cells; ++i) {
    const int frame = i / 10;
    const Dot corner{i % 5 * side, i / 5 * side + frame * gapBetweenFrames};
    canvas.Box(corner, {side, side}, white, {4});
    if (i < number) canvas.Circle(corner + Dot{38, 38}, 26, orange, {4});
  }
}

void Dice(Canvas& canvas, const Parts& parts) {
  static const char* const faces[] = {"4", "08", "048", "0268", "02468", "023568"};  // positions in a 3 × 3 grid
  for (size_t die = 0; die < parts.Count(); ++die) {
    const Dot corner{die * 230.0, 0};
    canvas.RoundedBox(corner, {200, 200}, 32, white, {8});
    const std::string face = faces[parts.Number(die, 1, 6) - 1];
    for (char digit : face) {
      const int position = digit - '0';
      const Dot spot{48.0 + position % 3 * 52, 48.0 + position / 3 * 52};
      canvas.Circle(corner + spot, 19, ink, {0});
    }
  }
}

void SquaredBox(Canvas& canvas, Dot corner, int columns, int rows, double side, const char* fill) {
  const Dot size{columns * side, rows * side};
  canvas.Box(corner, size, fill, {3});
  for (int i = 1; i < columns; ++i) canvas.Line(corner + Dot{i * side, 0}, corner + Dot{i * side, size.y}, {1.5});
  for (int i = 1; i < rows; ++i) canvas.Line(corner + Dot{0, i * side}, corner + Dot{size.x, i * side}, {1.5});
}

// Draws squares of a hundred, then columns of ten, then single cubes in columns of five.
void Blocks(Canvas& canvas, const Parts& parts) {
  constexpr double cube = 24;
  constexpr double hundredSpacing = 256;
  constexpr int spacing = 42;  // from one ten to the next, and between the single cubes in both directions
  const int number = parts.Number(0, 1, 599);
  const int hundreds = number / 100;
  const int tens = number / 10 % 10;
  const int ones = number % 10;

  const int hundredsInRow = hundreds > 2 ? (hundreds + 1) / 2 : hundreds;
  for (int i = 0; i < hundreds; ++i) {
    const Dot corner{i % hundredsInRow * hundredSpacing, i / hundredsInRow * hundredSpacing};
    SquaredBox(canvas, corner, 10, 10, cube, medium);
  }
  double x = hundredsInRow * hundredSpacing;
  for (int i = 0; i < tens; ++i) {
    SquaredBox(canvas, {x, 0}, 1, 10, cube, blue);
    x += spacing;
  }

  constexpr int gapBeforeOnes = 16;
  constexpr double bottomCube = 9 * cube;  // level with the lowest cube of a ten
  x += gapBeforeOnes;
  for (int i = 0; i < ones; ++i) {
    const int column = i / 5;
    const int cubesBelow = i % 5;
    const Dot corner{x + column * spacing, bottomCube - cubesBelow * spacing};
    canvas.Box(corner, {cube, cube}, gold, {3});
  }
}

void Array(Canvas& canvas, const Parts& parts) {
  constexpr double side = 64;
  const int rows = parts.Number(0, 1, 12);
  const int columns = parts.Number(1, 1, 12);
  for (int i = 0; i < rows * columns; ++i) {
    const Dot corner{i % columns * side, i / columns * side};
    canvas.Box(corner, {side, side}, pale, {3});
    canvas.Circle(corner + Dot{32, 32}, 18, blue, {0});
  }
}

// Draws as many circles as the coloured slices need, but at least one.
void PartOfCircle(Canvas& canvas, const Parts& parts) {
  const int slicesOfCircle = parts.Number(1, 1, 24);
  const int coloured = parts.Number(0, 0, slicesOfCircle * 3);
  const int circles = std::max(1, (coloured + slicesOfCircle - 1) / slicesOfCircle);
  for (int i = 0; i < circles * slicesOfCircle; ++i) {
    const Dot centre{i / slicesOfCircle * 370.0, 0};
    const double turn = double(i % slicesOfCircle) / slicesOfCircle;
    canvas.Slice(centre, 170, turn, turn + 1.0 / slicesOfCircle, i < coloured ? blue : white);
  }
}

constexpr double stripLength = 420;
constexpr double stripHeight = 96;
constexpr Pen stripOutline{5};

// The parts are two numbers for each strip: how many pieces are coloured, and how many there are.
void Strips(Canvas& canvas, const Parts& parts) {
  constexpr double gap = 24;
  double top = 0;
  for (size_t part = 0; part < parts.Count(); part += 2) {
    const int pieces = parts.Number(part + 1, 1, 20);
    const int coloured = parts.Number(part, 0, pieces);
    const Dot piece{stripLength / pieces, stripHeight};
    for (int i = 0; i < pieces; ++i)
      canvas.Box({i * stripLength / pieces, top}, piece, i < coloured ? blue : white, stripOutline);
    top += stripHeight + gap;
  }
}

// Divides a shape into parts with the given sizes, which needn't be equal.
void Cut(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, bool> shapes = {{"circle", true}, {"strip", false}};
  const bool isRound = parts.Choose(0, shapes);
  parts.RequireCount(2);
  double total = 0;
  for (size_t i = 1; i < parts.Count(); ++i) total += parts.Number(i, 1, 20);

  double start = 0;  // as a fraction of the shape
  for (size_t i = 1; i < parts.Count(); ++i) {
    const double size = parts.Number(i, 1, 20) / total;
    if (isRound) canvas.Slice({0, 0}, 170, start, start + size, pale);
    else canvas.Box({start * stripLength, 0}, {size * stripLength, stripHeight}, pale, stripOutline);
    start += size;
  }
}

void HundredSquare(Canvas& canvas, const Parts& parts) {
  constexpr double side = 36;
  const int coloured = parts.Number(0, 0, 100);
  for (int i = 0; i < 100; ++i) {
    const Dot corner{i / 10 * side, i % 10 * side};
    canvas.Box(corner, {side, side}, i < coloured ? blue : white, {3});
  }
}

constexpr double lineLength = 520;

void DrawPointer(Canvas& canvas, double x) { canvas.Arrow({x, -100}, {x, -34}, {9, red}); }

struct NumberRange {
  int from, to;
};

NumberRange ReadRange(const Parts& parts) {
  const int from = parts.Number(0, -1000, 100000);
  const int to = parts.Number(1, from + 1, 1000000);
  return {from, to};
}

// Only numbers the ends and the middle, so that the child has to work out where the arrow is.
void NumberLine(Canvas& canvas, const Parts& parts) {
  const auto [from, to] = ReadRange(parts);
  const int steps = parts.Number(2, 1, 20);
  std::optional<int> pointedStep;
  if (parts.Count() > 3) pointedStep = parts.Number(3, 0, steps);

  canvas.Line({0, 0}, {lineLength, 0});
  for (int i = 0; i <= steps; ++i) {
    const double x = lineLength * i / steps;
    const bool isEnd = i == 0 || i == steps;
    const bool isWholeMiddle = i * 2 == steps && (to - from) % 2 == 0;
    const bool isNumbered = isEnd || isWholeMiddle;
    const double halfMark = isNumbered ? 22 : 14;
    canvas.Line({x, -halfMark}, {x, halfMark}, {4});
    if (i == pointedStep) DrawPointer(canvas, x);
    else if (isNumbered) canvas.Number({x, 56}, from + (to - from) * i / steps, 44);
  }
}

// Draws a number line whose arrow can also point between two marks.
void Estimate(Canvas& canvas, const Parts& parts) {
  NumberLine(canvas, Parts({parts.Word(0), parts.Word(1), parts.Word(2)}));
  const auto [from, to] = ReadRange(parts);
  const int pointed = parts.Number(3, from, to);
  DrawPointer(canvas, lineLength * (pointed - from) / (to - from));
}

void PartWhole(Canvas& canvas, const Parts& parts) {
  const Dot centres[] = {{0, 0}, {-110, 200}, {110, 200}};  // the whole, then its parts
  canvas.Lines({centres[1], centres[0], centres[2]});
  for (int i = 0; i < 3; ++i) {
    const std::string label = parts.Label(i);
    const bool isWhole = i == 0;
    canvas.Circle(centres[i], 76, isWhole ? medium : white);
    canvas.Text(centres[i], label, label.size() > 2 ? 52 : 76);
  }
}

void Pattern(Canvas& canvas, const Parts& parts) {
  for (size_t i = 0; i < parts.Count(); ++i) {
    const Dot centre{i * 84.0, 0};
    if (parts.Word(i) == "q") canvas.Text(centre, "?", 76);
    else DrawThing(canvas, parts.Word(i), centre, 36);
  }
}

// Draws two numbers and their sum or difference in columns. Each "q" is a missing digit.
void Written(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, std::string> signs = {{"plus", "+"}, {"minus", "−"}};
  constexpr double columnWidth = 60;
  constexpr double rowHeight = 78;
  const std::string numbers[] = {parts.Word(0), parts.Word(2), parts.Word(3)};  // part 1 is the sign
  size_t columns = 0;
  for (const std::string& number : numbers) columns = std::max(columns, number.size());

  for (int row = 0; row < 3; ++row) {
    const std::string& number = numbers[row];
    const size_t firstColumn = columns - number.size();
    for (size_t i = 0; i < number.size(); ++i) {
      const Dot centre{double(firstColumn + i) * columnWidth, row * rowHeight};
      const bool isMissing = number[i] == 'q';
      const bool isDigit = number[i] >= '0' && number[i] <= '9';
      if (!isMissing && !isDigit) Parts::Refuse("\"" + number + "\" is not a number");
      if (isMissing) canvas.RoundedBox(centre - Dot{26, 34}, {52, 68}, 10, gold, {4});
      canvas.Text(centre, isMissing ? "?" : number.substr(i, 1), 60);
    }
  }
  canvas.Text({-columnWidth, rowHeight}, parts.Choose(1, signs), 60);
  const double lineY = rowHeight * 1.5;
  canvas.Line({-columnWidth * 1.4, lineY}, {(double(columns) - 0.5) * columnWidth, lineY}, {6});
}

// Returns "× 3" for "x3".
std::string StepOfMachine(const std::string& word) {
  static const std::map<std::string, std::string> signs = {{"a", "+ "}, {"s", "− "}, {"x", "× "}, {"d", "÷ "}};
  return FindIn(signs, word.substr(0, 1)) + word.substr(1);
}

// Draws the input at the top, then a box for each step, then the output. "x3" multiplies by 3, "a3" adds, "s3"
// subtracts and "d3" divides.
void NumberMachine(Canvas& canvas, const Parts& parts) {
  constexpr double rowHeight = 116;
  constexpr double halfTextHeight = 34;
  constexpr double halfBoxHeight = 40;
  constexpr double arrowHeadRoom = 6;  // so that the arrow's head and the box's outline only touch
  if (parts.Count() < 3) Parts::Refuse("expected an input, a step and an output");
  double arrowStart = 0;  // below the previous row
  for (size_t i = 0; i < parts.Count(); ++i) {
    const Dot centre{0, double(i) * rowHeight};
    const bool isInput = i == 0;
    const bool isStep = !isInput && i + 1 < parts.Count();
    const double top = centre.y - (isStep ? halfBoxHeight + arrowHeadRoom : halfTextHeight);
    if (!isInput) canvas.Arrow({0, arrowStart}, {0, top}, {7});
    arrowStart = centre.y + (isStep ? halfBoxHeight : halfTextHeight);
    if (isStep) canvas.RoundedBox(centre - Dot{80, halfBoxHeight}, {160, 2 * halfBoxHeight}, 18, medium, {6});

    const std::string& word = parts.Word(i);
    const bool isAsked = word == "q";
    canvas.Text(centre, isStep && !isAsked ? StepOfMachine(word) : parts.Label(i), 56);
  }
}

// Draws a fraction of a fraction. For "1_2_1_3", half of a third, one of three columns is coloured, and half of it
// dark.
void PartOfPart(Canvas& canvas, const Parts& parts) {
  const int rows = parts.Number(1, 2, 6);
  const int darkRows = parts.Number(0, 1, rows);
  const int columns = parts.Number(3, 2, 8);
  const int colouredColumns = parts.Number(2, 1, columns);
  const Dot cell{360.0 / columns, 240.0 / rows};
  for (int row = 0; row < rows; ++row) {
    const char* const colour = row < darkRows ? blue : medium;
    for (int column = 0; column < columns; ++column) {
      const char* const fill = column < colouredColumns ? colour : white;
      canvas.Box({column * cell.x, row * cell.y}, cell, fill, {4});
    }
  }
}

}  // namespace

// Lists the kinds of picture, each with an example of a name: "count_star_7" shows seven stars.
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
