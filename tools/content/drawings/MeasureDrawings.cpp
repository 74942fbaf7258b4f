// Draws clocks, money and measuring instruments.
#include <algorithm>

#include "Drawings.h"

namespace drawings {
namespace {

void Clock(Canvas& canvas, const Parts& parts, bool roman) {
  static const char* const numerals[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"};
  constexpr Dot middle{200, 200};
  int hour = parts.Number(0, 0, 24), minute = parts.Number(1, 0, 59);
  canvas.Circle(middle, 185, white, {12});
  for (int i = 0; i < 60; ++i)
    canvas.Line(Around(middle, i % 5 ? 172 : 164, i / 60.0), Around(middle, 178, i / 60.0), {i % 5 ? 2.0 : 5});
  for (int i = 1; i <= 12; ++i)
    canvas.Text(Around(middle, 134, i / 12.0), roman ? numerals[i - 1] : std::to_string(i), roman ? 32 : 44);
  canvas.Line(middle, Around(middle, 70, (hour + minute / 60.0) / 12), {16});
  canvas.Line(middle, Around(middle, 108, minute / 60.0), {9});
  canvas.Circle(middle, 10, ink, {0});
}

void Note(Canvas& canvas, Dot centre, int pence) {
  static const std::map<int, const char*> papers = {
      {500, "#7FDCD2"}, {1000, "#F7B27A"}, {2000, "#C9A8EC"}, {5000, "#F59C9C"}};
  canvas.RoundedBox(centre - Dot{70, 42}, {140, 84}, 6, papers.at(pence), {4});
  canvas.Box(centre - Dot{61, 33}, {122, 66}, none, {1.5});
  canvas.Oval(centre, {52, 28}, white, {0});
}

void Coin(Canvas& canvas, Dot centre, int pence) {
  constexpr const char *copper = "#E0A070", *silver = "#DDE3E6";
  static const std::map<std::string, double> radii = {{"1", 50},  {"2", 62},   {"5", 46},   {"10", 60},
                                                      {"20", 55}, {"50", 68},  {"100", 58}, {"200", 68},
                                                      {"500", 0}, {"1000", 0}, {"2000", 0}, {"5000", 0}};
  double radius = Parts({std::to_string(pence)}).Choose(0, radii);
  const char* metal = pence < 5 ? copper : pence < 100 ? silver : gold;
  int corners = pence == 20 || pence == 50 ? 7 : pence == 100 ? 12 : 0;
  if (radius == 0) Note(canvas, centre, pence);
  else if (corners) canvas.Polygon(RegularCorners(centre, radius, corners), metal, {4});
  else canvas.Circle(centre, radius, metal, {4});
  if (pence == 100 || pence == 200) canvas.Circle(centre, radius * 0.72, silver, {2});
  canvas.Text(centre, pence < 100 ? std::to_string(pence) + "p" : "£" + std::to_string(pence / 100), 46);
  canvas.Reach(centre, 70);
}

void Coins(Canvas& canvas, const Parts& parts) {
  size_t count = std::max<size_t>(1, parts.Count()), columns = count > 3 ? (count + 1) / 2 : count;
  for (size_t i = 0; i < count; ++i)
    Coin(canvas, {double(i % columns) * 148, double(i / columns) * 148}, parts.Number(i, 1, 5000));
}

void Ruler(Canvas& canvas, const Parts& parts) {
  int millimetres = parts.Number(0, 5, 120), length = std::max(6, millimetres / 10 + 1);
  canvas.Box({0, -62}, {millimetres * 6.0, 50}, orange, {3});
  canvas.Box({-24, 0}, {length * 60.0 + 48, 124}, "#FFF3C4", {4});
  for (int i = 0; i <= length * 10; ++i) {
    canvas.Line({i * 6.0, 0}, {i * 6.0, i % 10 == 0 ? 36.0 : i % 5 == 0 ? 26 : 16}, {i % 10 ? 1.5 : 3});
    if (i % 10 == 0) canvas.Number({i * 6.0, 62}, i / 10, 38);
  }
  canvas.Text({-10, 100}, "cm", 30, Align::Left);
}

// Draws sticks of cubes, called A, B, C …
void Sticks(Canvas& canvas, const Parts& parts) {
  double y = 0;
  for (auto& [name, length] : parts.NamedValues(0, 12)) {
    if (parts.Count() > 1) canvas.Text({-16, y + 24}, name, 48, Align::Right);
    for (int i = 0; i < length; ++i) canvas.Box({i * 48.0, y}, {48, 48}, blue, {3});
    y += 80;
  }
}

void Thermometer(Canvas& canvas, const Parts& parts) {
  int degrees = parts.Number(0, -10, 40), least = degrees <= 10 ? -10 : degrees <= 20 ? 0 : 20;
  auto height = [&](int value) { return (least - value) * 16.0; };
  canvas.Box({-18, -340}, {36, 380}, white, {4});
  canvas.Circle({0, 50}, 32, red, {4});
  canvas.Box({-11, height(degrees)}, {22, 40 - height(degrees)}, red, {0});
  for (int value = least; value <= least + 20; ++value) {
    canvas.Line({18, height(value)}, {value % 5 ? 34.0 : 48, height(value)}, {value % 5 ? 2.5 : 4});
    if (value % 5 == 0) canvas.Number({58, height(value)}, value, 40, Align::Left);
  }
  canvas.Text({-32, -320}, "°C", 40, Align::Right);
}

// The parts are the amount, the jug's capacity and the unit. Without a unit, the jug has no scale.
void Jug(Canvas& canvas, const Parts& parts) {
  int most = parts.Number(1, 1, 5000), amount = parts.Number(0, 0, most);
  bool hasScale = parts.Count() > 2;
  double full = hasScale ? 320 : 350, level = full * amount / most;
  canvas.Lines(Curve({220, -200}, {70, 90}, 0, 0.5), {12});
  canvas.Box({0, -360}, {220, 360}, white, {0});
  canvas.Box({0, -level}, {220, level}, "#66E0FF", {0});
  canvas.Lines({{-24, -376}, {0, -350}, {0, 0}, {220, 0}, {220, -370}}, {8});
  if (!hasScale) return;
  for (int i = 1; i <= 10; ++i) {
    bool isNumbered = most % 5 == 0 ? i % 2 == 0 : i % 5 == 0 && most * i % 10 == 0;
    canvas.Line({0, i * -32.0}, {isNumbered ? 52.0 : 32, i * -32.0}, {4});
    if (isNumbered) canvas.Number({62, i * -32.0}, most * i / 10, 36, Align::Left);
  }
  canvas.Text({208, -30}, parts.Word(2) == "l" ? "litres" : parts.Label(2), 36, Align::Right);  // "l" looks like 1
}

void Dial(Canvas& canvas, const Parts& parts) {
  int most = parts.Number(1, 5, 5000), amount = parts.Number(0, 0, most);
  if (most % 5) Parts::Refuse("the end of the scale must be a multiple of 5");
  auto turn = [](double share) { return -0.375 + share * 0.75; };
  canvas.Circle({0, 0}, 206, white, {10});
  // The numbers are outside the marks, so that the pointer can't cover them.
  canvas.Arc({0, 0}, 118, turn(0), turn(1), {3});
  for (int i = 0; i <= 10; ++i) {
    canvas.Line(Around({0, 0}, i % 2 ? 104 : 94, turn(i / 10.0)), Around({0, 0}, 120, turn(i / 10.0)), {5});
    if (i % 2 == 0) canvas.Number(Around({0, 0}, 160, turn(i / 10.0)), most * i / 10, 34);
  }
  canvas.Line({0, 0}, Around({0, 0}, 112, turn(double(amount) / most)), {8, red});
  canvas.Circle({0, 0}, 12, ink, {0});
  canvas.Text({0, 150}, parts.Label(2), 44);
}

// The parts are the things on the left and on the right, and the side that goes down.
void Balance(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, double> drops = {{"left", -40}, {"level", 0}, {"right", 40}};
  Dot arm{150, parts.Choose(2, drops)};
  canvas.Polygon({{0, 0}, {50, 110}, {-50, 110}}, medium);
  canvas.Line(arm * -1, arm, {10});
  for (int side : {0, 1}) {
    Dot end = arm * (side ? 1 : -1), pan = end - Dot{0, 36};
    canvas.Line(end, pan, {8});
    canvas.Line(pan - Dot{60, 0}, pan + Dot{60, 0}, {10});
    DrawThing(canvas, parts.Word(side), pan - Dot{0, 48}, 48);
  }
}

}  // namespace

Kinds MeasureKinds() {
  return {{"clock_7_20", [](Canvas& canvas, const Parts& parts) { Clock(canvas, parts, false); }},
          {"romanclock_4_45", [](Canvas& canvas, const Parts& parts) { Clock(canvas, parts, true); }},
          {"coins_500_100_50_10_2", Coins},
          {"ruler_45", Ruler},
          {"sticks_5_3_7", Sticks},
          {"thermometer_m3", Thermometer},
          {"jug_300_500_ml", Jug},
          {"dial_700_1000_g", Dial},
          {"balance_ball_star_left", Balance}};
}

}  // namespace drawings
