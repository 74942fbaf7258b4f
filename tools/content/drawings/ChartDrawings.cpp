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

// Draws ten steps up the side, and a column for each name.
struct Axes {
  int step = 1, least;
  double column;

  Axes(Canvas& canvas, const Values& values, int least = 0, double narrowest = 76)
      : least(least), column(std::max(narrowest, WidestName(values) + 16)) {
    if (std::ranges::min(values, {}, &Parts::Named::value).value < least) Parts::Refuse("a bar ends below the scale");
    int highest = std::ranges::max(values, {}, &Parts::Named::value).value - least;
    for (int next : {2, 5, 10, 20, 50, 100})
      if (highest > step * 10) step = next;
    double width = column * double(values.size());
    canvas.Box({0, -320}, {width, 320}, white, {0});
    for (int i = 0; i <= 10; ++i) {
      canvas.Line({0, i * -32.0}, {width, i * -32.0}, {i % 2 ? 1.5 : 3, faint});
      if (i % 2 == 0) canvas.Number({-12, i * -32.0}, least + i * step, 34, Align::Right);
    }
    canvas.Lines({{0, -320}, {0, 0}, {width, 0}}, {5});
    for (size_t i = 0; i < values.size(); ++i) canvas.Text(At(i, least) + Dot{0, 32}, values[i].name, nameSize);
  }
  Dot At(size_t place, int value) const { return {(double(place) + 0.5) * column, (value - least) * -32.0 / step}; }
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
  Values higher, groups[2];
  for (size_t at = 2; at < parts.Count() || higher.empty(); at += 3) {
    for (int group : {0, 1}) groups[group].push_back({parts.Label(at), parts.Number(at + 1 + group, 0, 1000)});
    higher.push_back(std::max(groups[0].back(), groups[1].back(), [](auto& a, auto& b) { return a.value < b.value; }));
  }
  Axes axes(canvas, higher, 0, 116);
  double x = 0;
  for (int group : {0, 1}) {
    for (size_t i = 0; i < higher.size(); ++i) {
      Dot top = axes.At(i, groups[group][i].value);
      canvas.Box(top - Dot{group ? 0.0 : 44, 0}, {44, -top.y}, fills[group], {3});
    }
    canvas.Box({x, -390}, {34, 34}, fills[group], {3});
    canvas.Text({x + 46, -373}, parts.Label(group), nameSize, Align::Left);
    x += TextWidth(parts.Label(group), nameSize) + 84;
  }
}

void BarChart(Canvas& canvas, const Parts& parts) { Bars(canvas, parts.NamedValues(0, 1000), 0); }

// Draws a scale that doesn't begin at zero, so that small differences look big.
void CutChart(Canvas& canvas, const Parts& parts) { Bars(canvas, parts.NamedValues(1, 1000), parts.Number(0, 1, 999)); }

void LineGraph(Canvas& canvas, const Parts& parts) {
  Values values = parts.NamedValues(0, 1000);
  Axes axes(canvas, values);
  std::vector<Dot> dots;
  for (size_t i = 0; i < values.size(); ++i) {
    canvas.Line(axes.At(i, 0), axes.At(i, axes.step * 10), {1.5, faint});
    dots.push_back(axes.At(i, values[i].value));
  }
  canvas.Lines(dots, {6, blue});
  for (Dot dot : dots) canvas.Circle(dot, 8, ink, {0});
}

// Draws a straight line for converting units. The parts are the end of each axis, followed by its unit. The fifth part
// is optional: an amount, from which dashed lines lead up to the graph and across.
void Conversion(Canvas& canvas, const Parts& parts) {
  const int ends[] = {parts.Number(0, 1, 1000), parts.Number(2, 1, 1000)};
  const Dot size{360, 300};
  canvas.Box({0, -size.y}, size, white, {0});
  for (int axis : {0, 1}) {
    int step = 1;
    for (int next : {2, 5, 10, 20, 50, 100})
      if (ends[axis] > step * 10) step = next;
    for (int value = 0; value <= ends[axis]; value += step) {
      const double share = double(value) / ends[axis];
      const bool isNamed = value / step % 2 == 0;
      const Pen pen{isNamed ? 3.0 : 1.5, faint};
      if (axis == 0) canvas.Line({share * size.x, 0}, {share * size.x, -size.y}, pen);
      else canvas.Line({0, -share * size.y}, {size.x, -share * size.y}, pen);
      if (isNamed && axis == 0) canvas.Number({share * size.x, 32}, value, 38);
      if (isNamed && axis == 1) canvas.Number({-12, -share * size.y}, value, 38, Align::Right);
    }
  }
  canvas.Lines({{0, -size.y}, {0, 0}, {size.x, 0}}, {5});
  canvas.Line({0, 0}, {size.x, -size.y}, {7, blue});
  canvas.Text({0, -size.y - 44}, parts.Label(3), 42, Align::Left);
  canvas.Text({size.x / 2, 80}, parts.Label(1), 42);
  if (parts.Count() < 5) return;
  const Dot met = Dot{size.x, -size.y} * (double(parts.Number(4, 0, ends[0])) / ends[0]);
  canvas.Line({met.x, 0}, met, {6, red, true});
  canvas.Arrow(met, {6, met.y}, {6, red, true});
}

// Draws a row for each name. `draw` fills it from the left.
void NamedRows(Canvas& canvas, const Values& values, double width, auto draw) {
  double names = WidestName(values) + 28;
  for (size_t i = 0; i < values.size(); ++i) {
    double y = double(i) * 72;
    canvas.Box({-names, y - 36}, {names, 72}, pale, {3});
    canvas.Box({0, y - 36}, {width, 72}, white, {3});
    canvas.Text({14 - names, y}, values[i].name, nameSize, Align::Left);
    draw(y, values[i].value);
  }
}

void Pictogram(Canvas& canvas, const Parts& parts) {
  int each = parts.Number(0, 1, 100);
  Values values = parts.NamedValues(1, each * 8);
  int highest = std::ranges::max(values, {}, &Parts::Named::value).value;
  NamedRows(canvas, values, std::max(3, (highest + each - 1) / each) * 58 + 16, [&](double y, int value) {
    if (value * 2 % each) Parts::Refuse(fmt::format("{} cannot be shown in whole and half circles", value));
    for (int i = 0; i < value / each; ++i) canvas.Circle({37.0 + i * 58, y}, 23, gold, {3});
    if (value % each) canvas.Slice({37.0 + value / each * 58, y}, 23, 0.5, 1, gold, {3});
  });
  double y = double(values.size()) * 72 + 6;
  canvas.Circle({0, y}, 23, gold, {3});
  canvas.Text({36, y}, fmt::format("= {}", each), 40, Align::Left);
}

void Tally(Canvas& canvas, const Parts& parts) {
  Values values = parts.NamedValues(0, 25);
  int highest = std::ranges::max(values, {}, &Parts::Named::value).value;
  NamedRows(canvas, values, std::max(2, (highest + 4) / 5) * 92 + 16, [&](double y, int value) {
    for (int i = 0; i < value; ++i) {
      double gate = 26 + i / 5 * 92, x = gate + i % 5 * 16;
      if (i % 5 == 4) canvas.Line({gate - 10, y + 16}, {gate + 58, y - 16}, {5});
      else canvas.Line({x, y - 22}, {x, y + 22}, {5});
    }
  });
}

void PieChart(Canvas& canvas, const Parts& parts) {
  static const char* const fills[] = {medium, gold, "#D6C5EB", "#9BEDBD", "#FFCA99", white, blue};
  Values values = parts.NamedValues(0, 1000);
  double total = 0, from = 0;
  for (auto& entry : values) total += entry.value;
  for (size_t i = 0; i < values.size(); ++i) {
    if (values[i].value == 0) Parts::Refuse("a slice is empty");
    double to = from + values[i].value / total;
    canvas.Slice({0, 0}, 150, from, to, fills[i], {4});
    Dot label = Around({0, 0}, 176, (from + to) / 2);
    canvas.Line(Around({0, 0}, 125, (from + to) / 2), label * 0.91, {3});
    canvas.Text(label, values[i].name, 40,
                std::abs(label.x) < 40 ? Align::Centre
                : label.x < 0          ? Align::Right
                                       : Align::Left);
    from = to;
  }
}

// Shades the first column, and also the first row if it has headings.
void Cells(Canvas& canvas, const std::vector<std::string>& cells, size_t columns, bool hasHead) {
  if (cells.empty() || cells.size() % columns) Parts::Refuse("the last row is not full");
  double x = 0;
  for (size_t column = 0; column < columns; ++column) {
    double width = 64;
    for (size_t i = column; i < cells.size(); i += columns) width = std::max(width, TextWidth(cells[i], nameSize) + 24);
    for (size_t i = column; i < cells.size(); i += columns) {
      double y = double(i / columns) * 64;
      canvas.Box({x, y}, {width, 64}, column == 0 || (hasHead && i < columns) ? medium : white, {3});
      canvas.Text({x + width / 2, y + 32}, cells[i], nameSize);
    }
    x += width;
  }
}

void Table(Canvas& canvas, const Parts& parts) {
  std::vector<std::string> cells;
  for (size_t i = 1; i < parts.Count(); ++i) cells.push_back(parts.Word(i) == "x" ? "" : parts.Label(i));
  Cells(canvas, cells, parts.Number(0, 1, 7), true);
}

// The parts are each stop with its times: 905 is 09:05, and "x" means that the bus doesn't stop there.
void Timetable(Canvas& canvas, const Parts& parts) {
  std::vector<std::string> cells;
  size_t stops = 0;
  for (size_t i = 0; i < parts.Count(); ++i) {
    if (parts.IsNumber(i)) {
      int time = parts.Number(i, 0, 2359);
      if (time % 100 > 59) Parts::Refuse(fmt::format("{} is not a time", time));
      cells.push_back(fmt::format("{:02}:{:02}", time / 100, time % 100));
    } else {
      cells.push_back(parts.Word(i) == "x" ? "–" : parts.Label(i));
      stops += parts.Word(i) != "x" && parts.Word(i) != "q";
    }
  }
  Cells(canvas, cells, stops ? cells.size() / stops : 1, false);
}

// The parts are two names, then what's only in the first ring, in both rings, only in the second, and outside.
void Venn(Canvas& canvas, const Parts& parts) {
  canvas.Box({-230, -180}, {460, 330}, white, {4});
  for (int side : {0, 1}) {
    canvas.Circle({side ? 70.0 : -70, 10}, 122, none, {5});
    canvas.Text({side ? 110.0 : -110, -144}, parts.Label(side), nameSize);
  }
  const Dot places[] = {{-120, 10}, {0, 10}, {120, 10}, {196, 118}};
  for (int i = 0; i < 4; ++i) canvas.Text(places[i], parts.Label(i + 2), 44);
}

}  // namespace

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
