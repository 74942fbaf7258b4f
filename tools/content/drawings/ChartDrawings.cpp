// Draws charts and tables. Every bar, row and slice has a label, so that children needn't tell colours apart.
#include <fmt/format.h>

#include <algorithm>

#include "Drawings.h"

namespace drawings {
namespace {

using Values = std::vector<Parts::Named>;
constexpr double nameSize = 36;

double WidestName(const Values& values) {
  double widest = 0;
  for (auto& entry : values) widest = std::max(widest, TextWidth(entry.name, nameSize));
  return widest;
}

int HighestOf(const Values& values) { return std::ranges::max(values, {}, &Parts::Named::value).value; }

// Returns the smallest round step with which a scale of ten steps reaches the value.
int StepOfScale(int value) {
  int step = 1;
  for (int next : {2, 5, 10, 20, 50, 100})
    if (value > step * 10) step = next;
  return step;
}

// Draws ten steps up the side, and a column for each name.
class Axes {
 public:
  static constexpr int steps = 10;

  Axes(Canvas& canvas, const Values& values, int least = 0, double narrowest = 76)
      : least(least), column(std::max(narrowest, WidestName(values) + 16)) {
    if (std::ranges::min(values, {}, &Parts::Named::value).value < least) Parts::Refuse("a bar ends below the scale");
    step = StepOfScale(HighestOf(values) - least);
    const double width = column * double(values.size());
    DrawScale(canvas, width);
    for (size_t i = 0; i < values.size(); ++i) canvas.Text(At(i, least) + Dot{0, 32}, values[i].name, nameSize);
  }

  Dot At(size_t columnIndex, int value) const {
    return {(double(columnIndex) + 0.5) * column, (value - least) * -stepHeight / step};
  }
  int End() const { return step * steps; }

 private:
  static constexpr double stepHeight = 32;

  void DrawScale(Canvas& canvas, double width) const {
    constexpr double height = steps * stepHeight;
    canvas.Box({0, -height}, {width, height}, white, {0});
    for (int i = 0; i <= steps; ++i) {
      const double y = i * -stepHeight;
      const bool isNumbered = i % 2 == 0;
      canvas.Line({0, y}, {width, y}, {isNumbered ? 3 : 1.5, faint});
      if (isNumbered) canvas.Number({-12, y}, least + i * step, 34, Align::Right);
    }
    canvas.Lines({{0, -height}, {0, 0}, {width, 0}}, {5});
  }

  int least;
  int step = 1;
  double column;
};

void Bars(Canvas& canvas, const Values& values, int least) {
  Axes axes(canvas, values, least);
  for (size_t i = 0; i < values.size(); ++i) {
    Dot top = axes.At(i, values[i].value);
    canvas.Box(top - Dot{26, 0}, {52, -top.y}, blue, {3});
  }
}

// The parts are the names of two groups, then a name for each column and its two values. The key has the bars' order.
void DualBarChart(Canvas& canvas, const Parts& parts) {
  static const char* const fills[] = {"#0086B0", gold};
  parts.RequireCount(3);
  std::vector<int> groups[2];
  Values higherOnes;
  for (size_t part = 2; part < parts.Count(); part += 3) {
    const std::string name = parts.Label(part);
    const int first = parts.Number(part + 1, 0, 1000);
    const int second = parts.Number(part + 2, 0, 1000);
    groups[0].push_back(first);
    groups[1].push_back(second);
    higherOnes.push_back({name, std::max(first, second)});
  }

  constexpr double barWidth = 44;
  const Axes axes(canvas, higherOnes, /*least=*/0, /*narrowest=*/116);
  double keyX = 0;
  for (int group : {0, 1}) {
    for (size_t i = 0; i < higherOnes.size(); ++i) {
      const Dot top = axes.At(i, groups[group][i]);
      const Dot corner = group == 0 ? top - Dot{barWidth, 0} : top;
      canvas.Box(corner, {barWidth, -top.y}, fills[group], {3});
    }
    canvas.Box({keyX, -390}, {34, 34}, fills[group], {3});
    canvas.Text({keyX + 46, -373}, parts.Label(group), nameSize, Align::Left);
    keyX += TextWidth(parts.Label(group), nameSize) + 84;
  }
}

void BarChart(Canvas& canvas, const Parts& parts) { Bars(canvas, parts.NamedValues(0, 1000), 0); }

// Draws a scale that doesn't begin at zero, so that small differences look big.
void CutChart(Canvas& canvas, const Parts& parts) { Bars(canvas, parts.NamedValues(1, 1000), parts.Number(0, 1, 999)); }

void LineGraph(Canvas& canvas, const Parts& parts) {
  const Values values = parts.NamedValues(0, 1000);
  const Axes axes(canvas, values);
  std::vector<Dot> dots;
  for (size_t i = 0; i < values.size(); ++i) {
    canvas.Line(axes.At(i, 0), axes.At(i, axes.End()), {1.5, faint});
    dots.push_back(axes.At(i, values[i].value));
  }
  canvas.Lines(dots, {6, blue});
  for (Dot dot : dots) canvas.Circle(dot, 8, ink, {0});
}

// Draws the lines of one of the two scales, and every other number.
void ConversionScale(Canvas& canvas, Dot size, int end, bool isUpright) {
  const int step = StepOfScale(end);
  for (int value = 0; value <= end; value += step) {
    const double fraction = double(value) / end;
    const bool isNumbered = value / step % 2 == 0;
    const Pen pen{isNumbered ? 3.0 : 1.5, faint};
    if (isUpright) {
      const double y = -fraction * size.y;
      canvas.Line({0, y}, {size.x, y}, pen);
      if (isNumbered) canvas.Number({-12, y}, value, 38, Align::Right);
    } else {
      const double x = fraction * size.x;
      canvas.Line({x, 0}, {x, -size.y}, pen);
      if (isNumbered) canvas.Number({x, 32}, value, 38);
    }
  }
}

// Draws a straight line for converting units. The parts are the end of each axis, followed by its unit. The fifth part
// is optional: an amount, from which dashed lines lead up to the graph and across.
void Conversion(Canvas& canvas, const Parts& parts) {
  const int end = parts.Number(0, 1, 1000);
  const int upperEnd = parts.Number(2, 1, 1000);
  const Dot size{360, 300};
  canvas.Box({0, -size.y}, size, white, {0});
  ConversionScale(canvas, size, end, /*isUpright=*/false);
  ConversionScale(canvas, size, upperEnd, /*isUpright=*/true);
  canvas.Lines({{0, -size.y}, {0, 0}, {size.x, 0}}, {5});
  canvas.Line({0, 0}, {size.x, -size.y}, {7, blue});
  canvas.Text({0, -size.y - 44}, parts.Label(3), 42, Align::Left);
  canvas.Text({size.x / 2, 80}, parts.Label(1), 42);

  const bool hasAmount = parts.Count() >= 5;
  if (!hasAmount) return;
  const double fraction = double(parts.Number(4, 0, end)) / end;
  const Dot onGraph = Dot{size.x, -size.y} * fraction;
  const Pen dashes{6, red, true};
  canvas.Line({onGraph.x, 0}, onGraph, dashes);
  canvas.Arrow(onGraph, {6, onGraph.y}, dashes);
}

constexpr double rowHeight = 72;

// Draws a row for each name. `draw` fills it from the left.
void NamedRows(Canvas& canvas, const Values& values, double width, auto draw) {
  const double nameWidth = WidestName(values) + 28;
  for (size_t i = 0; i < values.size(); ++i) {
    const double y = double(i) * rowHeight;
    canvas.Box({-nameWidth, y - rowHeight / 2}, {nameWidth, rowHeight}, pale, {3});
    canvas.Box({0, y - rowHeight / 2}, {width, rowHeight}, white, {3});
    canvas.Text({14 - nameWidth, y}, values[i].name, nameSize, Align::Left);
    draw(y, values[i].value);
  }
}

void Pictogram(Canvas& canvas, const Parts& parts) {
  constexpr double radius = 23;
  constexpr int spacing = 58;
  const int valueOfCircle = parts.Number(0, 1, 100);
  const Values values = parts.NamedValues(1, valueOfCircle * 8);
  const int mostCircles = (HighestOf(values) + valueOfCircle - 1) / valueOfCircle;
  NamedRows(canvas, values, std::max(3, mostCircles) * spacing + 16, [&](double y, int value) {
    const bool fits = value * 2 % valueOfCircle == 0;
    if (!fits) Parts::Refuse(fmt::format("{} cannot be shown in whole and half circles", value));
    const int wholeCircles = value / valueOfCircle;
    const bool hasHalf = value % valueOfCircle != 0;
    for (int i = 0; i < wholeCircles; ++i) canvas.Circle({37.0 + i * spacing, y}, radius, gold, {3});
    if (hasHalf) canvas.Slice({37.0 + wholeCircles * spacing, y}, radius, 0.5, 1, gold, {3});
  });

  const double keyY = double(values.size()) * rowHeight + 6;
  canvas.Circle({0, keyY}, radius, gold, {3});
  canvas.Text({36, keyY}, fmt::format("= {}", valueOfCircle), 40, Align::Left);
}

void Tally(Canvas& canvas, const Parts& parts) {
  constexpr int gateWidth = 92;  // the fifth mark goes across the other four
  const Values values = parts.NamedValues(0, 25);
  const int mostGates = (HighestOf(values) + 4) / 5;
  NamedRows(canvas, values, std::max(2, mostGates) * gateWidth + 16, [&](double y, int value) {
    for (int i = 0; i < value; ++i) {
      const double gateX = 26 + i / 5 * gateWidth;
      const double markX = gateX + i % 5 * 16;
      const bool isAcross = i % 5 == 4;
      if (isAcross) canvas.Line({gateX - 10, y + 16}, {gateX + 58, y - 16}, {5});
      else canvas.Line({markX, y - 22}, {markX, y + 22}, {5});
    }
  });
}

Align AlignmentAroundPie(double x) {
  if (std::abs(x) < 40) return Align::Centre;
  return x < 0 ? Align::Right : Align::Left;
}

void PieChart(Canvas& canvas, const Parts& parts) {
  static const char* const fills[] = {medium, gold, "#D6C5EB", "#9BEDBD", "#FFCA99", white, blue};
  const Values values = parts.NamedValues(0, 1000);
  double total = 0;
  for (auto& entry : values) total += entry.value;

  double fromTurn = 0;
  for (size_t i = 0; i < values.size(); ++i) {
    if (values[i].value == 0) Parts::Refuse("a slice is empty");
    const double toTurn = fromTurn + values[i].value / total;
    const double middleTurn = (fromTurn + toTurn) / 2;
    const Dot label = Around({0, 0}, 176, middleTurn);
    canvas.Slice({0, 0}, 150, fromTurn, toTurn, fills[i], {4});
    canvas.Line(Around({0, 0}, 125, middleTurn), label * 0.91, {3});
    canvas.Text(label, values[i].name, 40, AlignmentAroundPie(label.x));
    fromTurn = toTurn;
  }
}

using CellRow = std::vector<std::string>;

// Draws rows of the same length. Shades the first column, and also the first row if it has headings.
void Cells(Canvas& canvas, const std::vector<CellRow>& rows, bool hasHead) {
  constexpr double cellHeight = 64;
  double x = 0;
  for (size_t column = 0; column < rows[0].size(); ++column) {
    double width = 64;
    for (const CellRow& row : rows) width = std::max(width, TextWidth(row[column], nameSize) + 24);
    for (size_t row = 0; row < rows.size(); ++row) {
      const double y = double(row) * cellHeight;
      const bool isShaded = column == 0 || (hasHead && row == 0);
      canvas.Box({x, y}, {width, cellHeight}, isShaded ? medium : white, {3});
      canvas.Text({x + width / 2, y + cellHeight / 2}, rows[row][column], nameSize);
    }
    x += width;
  }
}

void Table(Canvas& canvas, const Parts& parts) {
  const size_t columns = parts.Number(0, 1, 7);
  parts.RequireCount(2);
  std::vector<CellRow> rows;
  for (size_t i = 1; i < parts.Count(); ++i) {
    if (rows.empty() || rows.back().size() == columns) rows.emplace_back();
    rows.back().push_back(parts.Word(i) == "x" ? "" : parts.Label(i));
  }
  if (rows.back().size() < columns) Parts::Refuse("the last row is not full");
  Cells(canvas, rows, /*hasHead=*/true);
}

std::string TimeText(int time) {
  const int hours = time / 100;
  const int minutes = time % 100;
  if (minutes > 59) Parts::Refuse(fmt::format("{} is not a time", time));
  return fmt::format("{:02}:{:02}", hours, minutes);
}

// The parts are each stop with its times: 905 is 09:05, "x" means that the bus doesn't stop there, and "q" is a time to
// find.
void Timetable(Canvas& canvas, const Parts& parts) {
  std::vector<CellRow> rows;
  for (size_t i = 0; i < parts.Count(); ++i) {
    const std::string& word = parts.Word(i);
    const bool isStop = !parts.IsNumber(i) && word != "x" && word != "q";
    if (isStop) rows.emplace_back();
    if (rows.empty()) Parts::Refuse("a stop must come first");

    if (parts.IsNumber(i)) rows.back().push_back(TimeText(parts.Number(i, 0, 2359)));
    else if (word == "x") rows.back().push_back("–");
    else rows.back().push_back(parts.Label(i));
  }
  for (const CellRow& row : rows)
    if (row.size() != rows[0].size()) Parts::Refuse("all stops must have the same number of times");
  Cells(canvas, rows, /*hasHead=*/false);
}

// The parts are two names, then what's only in the first ring, in both rings, only in the second, and outside.
void Venn(Canvas& canvas, const Parts& parts) {
  canvas.Box({-230, -180}, {460, 330}, white, {4});
  for (int side : {0, 1}) {
    canvas.Circle({side ? 70.0 : -70, 10}, 122, none, {5});
    canvas.Text({side ? 110.0 : -110, -144}, parts.Label(side), nameSize);
  }
  const Dot positions[] = {{-120, 10}, {0, 10}, {120, 10}, {196, 118}};
  for (int i = 0; i < 4; ++i) canvas.Text(positions[i], parts.Label(i + 2), 44);
}

}  // namespace

// Lists the kinds of picture, each with an example of a name: "chart_cat_3_dog_8_fish_5" has bars for 3 cats, 8 dogs
// and 5 fish.
Kinds ChartKinds() {
  return {{"chart_cat_3_dog_8_fish_5", BarChart},
          {"dualchart_Girls_Boys_Tea_4_7_Milk_6_5", DualBarChart},

          {"cutchart_90_Ann_92_Ben_98", CutChart},
          {"linegraph_Mon_10_Tue_25_Wed_20_Thu_40", LineGraph},
          {"conversion_10_miles_16_km", Conversion},
          {"pictogram_2_Ava_6_Ben_3_Mia_8", Pictogram},
          {"tally_bus_7_car_12_bike_4", Tally},
          {"pie_walk_4_bus_2_car_1_bike_1", PieChart},
          {"table_3_x_Boys_Girls_Tea_4_7_Milk_6_q", Table},
          {"timetable_HighStreet_905_1035_Park_920_x_Zoo_948_1110", Timetable},
          {"venn_Cats_Dogs_7_3_9_2", Venn}};
}

}  // namespace drawings
