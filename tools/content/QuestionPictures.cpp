#include "QuestionPictures.h"

#include <fmt/format.h>

#include <cmath>
#include <map>
#include <numbers>
#include <regex>
#include <sstream>

namespace {

constexpr const char* ink = "#003D4C";
constexpr const char* blue = "#00A8DB";
constexpr const char* pale = "#E5FAFF";
constexpr const char* gold = "#FDB912";

struct Dot {
  double x, y;
};

// Clockwise from the top, as on a clock.
Dot Around(Dot centre, double radius, double turn) {
  double angle = turn * 2 * std::numbers::pi;
  return {centre.x + radius * std::sin(angle), centre.y - radius * std::cos(angle)};
}

std::string Path(const std::string& commands, const std::string& fill, double line = 8) {
  return fmt::format(
      R"(<path d="{}" fill="{}" stroke="{}" stroke-width="{}" stroke-linejoin="round" stroke-linecap="round"/>)",
      commands, fill, ink, line);
}

std::string Circle(Dot centre, double radius, const std::string& fill, double line = 8) {
  return fmt::format(R"(<circle cx="{:.1f}" cy="{:.1f}" r="{:.1f}" fill="{}" stroke="{}" stroke-width="{}"/>)",
                     centre.x, centre.y, radius, fill, ink, line);
}

std::string Box(double x, double y, double width, double height, const std::string& fill, double line = 8) {
  return Path(fmt::format("M{:.1f} {:.1f}h{:.1f}v{:.1f}h{:.1f}z", x, y, width, height, -width), fill, line);
}

std::string Line(Dot from, Dot to, double line) {
  return Path(fmt::format("M{:.1f} {:.1f}L{:.1f} {:.1f}", from.x, from.y, to.x, to.y), "none", line);
}

// A polygon; "inner" below 1 pulls every second corner in and makes a star.
std::string Polygon(Dot centre, double radius, int corners, double inner, const std::string& fill, double line = 8,
                    double turn = 0) {
  std::string commands;
  int points = inner < 1 ? corners * 2 : corners;
  for (int i = 0; i < points; ++i) {
    Dot dot = Around(centre, inner < 1 && i % 2 ? radius * inner : radius, static_cast<double>(i) / points + turn);
    commands += fmt::format("{}{:.1f} {:.1f}", i ? "L" : "M", dot.x, dot.y);
  }
  return Path(commands + "z", fill, line);
}

std::string Heart(Dot c, double r, double line) {
  return Path(fmt::format("M{0:.1f} {1:.1f}C{2:.1f} {3:.1f} {4:.1f} {5:.1f} {0:.1f} {6:.1f}C{7:.1f} {5:.1f} {8:.1f} "
                          "{3:.1f} {0:.1f} {1:.1f}z",
                          c.x, c.y + r * 0.9, c.x - r * 1.9, c.y - r * 0.3, c.x - r * 0.7, c.y - r * 1.5,
                          c.y - r * 0.45, c.x + r * 0.7, c.x + r * 1.9),
              "#F2557A", line);
}

std::string Flower(Dot centre, double radius) {
  std::string flower;
  for (int i = 0; i < 5; ++i) flower += Circle(Around(centre, radius * 0.55, i / 5.0), radius * 0.42, "#B980FF", 4);
  return flower + Circle(centre, radius * 0.35, gold, 4);
}

std::string Thing(const std::string& kind, Dot centre, double radius) {
  if (kind == "star") return Polygon(centre, radius, 5, 0.5, gold, 5);
  if (kind == "heart") return Heart(centre, radius, 5);
  if (kind == "flower") return Flower(centre, radius);
  return Circle(centre, radius * 0.85, "#FF7A00", 5);
}

// Rows of five, as on two hands.
std::string CountPicture(const std::string& kind, int number) {
  std::string things;
  int rows = (number + 4) / 5;
  for (int i = 0; i < number; ++i) {
    int inRow = std::min(5, number - i / 5 * 5);
    things += Thing(kind, {200 + (i % 5 - (inRow - 1) / 2.0) * 76, 200 + (i / 5 - (rows - 1) / 2.0) * 84}, 32);
  }
  return things;
}

std::string ShapePicture(const std::string& shape) {
  const std::map<std::string, int> corners = {{"pentagon", 5}, {"hexagon", 6}, {"octagon", 8}};
  Dot middle{200, 200};
  if (shape == "circle") return Circle(middle, 150, blue);
  if (shape == "square") return Box(65, 65, 270, 270, blue);
  if (shape == "rectangle") return Box(30, 110, 340, 180, blue);
  if (shape == "triangle") return Polygon({200, 235}, 180, 3, 1, blue);
  if (shape == "star") return Polygon(middle, 170, 5, 0.5, blue);
  if (shape == "heart") return Heart(middle, 150, 8);
  if (shape == "oval") return Path("M30 200a170 105 0 1 0 340 0a170 105 0 1 0 -340 0z", blue);
  auto found = corners.find(shape);
  return found == corners.end()
             ? ""
             : Polygon(middle, 165, found->second, 1, blue, 8, found->second % 2 ? 0 : 0.5 / found->second);
}

// Digits are drawn as lines: the picture library knows no letters. Each stands in a box 10 wide and 18 high.
std::string Digits(Dot centre, int number, double scale) {
  static const char* const strokes[] = {"M5 0C-1 0 -1 18 5 18C11 18 11 0 5 0z",
                                        "M2 4L6 0V18",
                                        "M1 4C2 -2 10 -1 9 5C8 10 3 12 1 18H9",
                                        "M1 2C5 -2 10 1 8 6C7 8 5 8 4 8C11 8 11 18 4 18C2 18 1 17 0 15",
                                        "M7 18V0L0 12H10",
                                        "M9 0H2L1 8C5 5 10 8 9 13C8 18 2 19 0 15",
                                        "M8 0C3 3 0 8 1 13C2 19 9 19 9 13C9 7 3 7 1 12",
                                        "M0 0H9L3 18",
                                        "M5 8C0 7 1 0 5 0C9 0 10 7 5 8C-1 9 -1 18 5 18C11 18 11 9 5 8z",
                                        "M9 6C8 12 1 12 1 6C1 -1 8 -1 9 6C10 10 7 16 3 18"};
  std::string digits = std::to_string(number), drawn;
  double width = digits.size() * 14 - 4;
  for (size_t i = 0; i < digits.size(); ++i) {
    drawn += fmt::format(R"svg(<g transform="translate({:.1f} {:.1f}) scale({})">{}</g>)svg",
                         centre.x + (i * 14 - width / 2) * scale, centre.y - 9 * scale, scale,
                         Path(strokes[digits[i] - '0'], "none", 2.6));
  }
  return drawn;
}

std::string ClockPicture(int hour, int minute) {
  Dot middle{200, 200};
  std::string clock = Circle(middle, 185, "#FFFFFF", 12);
  for (int i = 0; i < 60; ++i) {
    clock += Line(Around(middle, i % 5 ? 172 : 164, i / 60.0), Around(middle, 178, i / 60.0), i % 5 ? 2 : 5);
  }
  for (int i = 1; i <= 12; ++i) clock += Digits(Around(middle, 138, i / 12.0), i, 1.7);
  clock += Line(middle, Around(middle, 72, (hour + minute / 60.0) / 12), 16);
  clock += Line(middle, Around(middle, 110, minute / 60.0), 9);
  return clock + Circle(middle, 10, ink, 0);
}

std::string PartPicture(int coloured, int parts) {
  std::string circle;
  Dot middle{200, 200};
  for (int i = 0; i < parts; ++i) {
    Dot from = Around(middle, 170, static_cast<double>(i) / parts), to = Around(middle, 170, (i + 1.0) / parts);
    circle += Path(fmt::format("M200 200L{:.1f} {:.1f}A170 170 0 0 1 {:.1f} {:.1f}z", from.x, from.y, to.x, to.y),
                   i < coloured ? blue : "#FFFFFF", 6);
  }
  return circle;
}

std::string ArrayPicture(int rows, int columns) {
  std::string array;
  double size = std::min(64.0, 360.0 / std::max(rows, columns));
  double left = 200 - columns * size / 2, top = 200 - rows * size / 2;
  for (int i = 0; i < rows * columns; ++i) {
    double x = left + i % columns * size, y = top + i / columns * size;
    array += Box(x, y, size, size, pale, 3) + Circle({x + size / 2, y + size / 2}, size * 0.28, blue, 0);
  }
  return array;
}

std::string ChartPicture(const std::vector<int>& heights) {
  const char* const colours[] = {"#DC3737", "#0072E4", "#05B347", "#FFD21F"};  // red, blue, green, yellow
  std::string chart;
  for (int i = 0; i <= 10; ++i) {
    double y = 370 - i * 34;
    chart += Line({54, y}, {390, y}, i ? 1.5 : 6);
    if (i % 2 == 0) chart += Digits({26, y}, i, 1.3);
  }
  for (size_t i = 0; i < heights.size(); ++i)
    chart += Box(74 + i * 80, 370 - heights[i] * 34, 56, heights[i] * 34, colours[i], 4);
  return chart;
}

std::string AnglePicture(int degrees) {
  Dot corner{degrees > 90 ? 190.0 : 70.0, 300};
  double turn = 0.25 - degrees / 360.0;
  Dot to = Around(corner, 60, turn);
  std::string mark = degrees == 90
                         ? Path(fmt::format("M{} 300V250H{}", corner.x + 50, corner.x), "none", 5)
                         : Path(fmt::format("M{} 300A60 60 0 0 0 {:.1f} {:.1f}", corner.x + 60, to.x, to.y), "none", 5);
  return mark + Line(corner, {corner.x + 200, 300}, 12) + Line(corner, Around(corner, 200, turn), 12);
}

std::vector<std::string> NameParts(const std::string& name) {
  std::vector<std::string> parts;
  std::istringstream stream(name);
  for (std::string part; std::getline(stream, part, '_');) parts.push_back(part);
  return parts;
}

std::string Drawing(const std::string& kind, const std::string& thing, const std::vector<int>& numbers) {
  if (kind == "count") return CountPicture(thing, numbers.at(0));
  if (kind == "shape") return ShapePicture(thing);
  if (kind == "clock") return ClockPicture(numbers.at(0), numbers.at(1));
  if (kind == "part") return PartPicture(numbers.at(0), numbers.at(1));
  if (kind == "array") return ArrayPicture(numbers.at(0), numbers.at(1));
  if (kind == "chart") return ChartPicture({numbers.at(0), numbers.at(1), numbers.at(2), numbers.at(3)});
  return kind == "angle" ? AnglePicture(numbers.at(0)) : "";
}

}  // namespace

std::optional<std::string> DrawQuestionPicture(const std::string& name) {
  auto parts = NameParts(name);
  std::string thing;
  std::vector<int> numbers;
  for (size_t i = 1; i < parts.size(); ++i) {
    if (std::isdigit(static_cast<unsigned char>(parts[i][0]))) numbers.push_back(std::stoi(parts[i]));
    else thing = parts[i];
  }
  std::string drawing = parts.size() > 1 ? Drawing(parts[0], thing, numbers) : "";
  if (drawing.empty()) return {};
  return R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 400" width="400" height="400">)" + drawing +
         "</svg>\n";
}
