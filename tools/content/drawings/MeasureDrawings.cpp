// Draws clocks, money and measuring instruments.
#include <algorithm>

#include "Drawings.h"

namespace drawings {
namespace {

void Clock(Canvas& canvas, const Parts& parts, bool roman) {
  static const char* const numerals[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"};
  const int hour = parts.Number(0, 0, 24);
  const int minute = parts.Number(1, 0, 59);
  canvas.Circle(middle, 185, white, {12});
  for (int i = 0; i < 60; ++i) {
    const bool isHour = i % 5 == 0;
    canvas.Line(Around(middle, isHour ? 164 : 172, i / 60.0), Around(middle, 178, i / 60.0), {isHour ? 5.0 : 2});
  }
  for (int i = 1; i <= 12; ++i) {
    const std::string number = roman ? numerals[i - 1] : std::to_string(i);
    canvas.Text(Around(middle, 134, i / 12.0), number, roman ? 32 : 44);
  }
  canvas.Line(middle, Around(middle, 70, (hour + minute / 60.0) / 12), {16});
  canvas.Line(middle, Around(middle, 108, minute / 60.0), {9});
  canvas.Circle(middle, 10, ink, {0});
}

constexpr const char* copper = "#E0A070";
constexpr const char* silver = "#DDE3E6";

struct Money {
  const char* fill;
  double radius = 0;  // 0 for a note
  int corners = 0;    // 0 for a round coin
};

const Money& MoneyWorth(int pence) {
  static const std::map<int, Money> money = {{1, {copper, 50}},     {2, {copper, 62}},     {5, {silver, 46}},
                                             {10, {silver, 60}},    {20, {silver, 55, 7}}, {50, {silver, 68, 7}},
                                             {100, {gold, 58, 12}}, {200, {gold, 68}},     {500, {"#7FDCD2"}},
                                             {1000, {"#F7B27A"}},   {2000, {"#C9A8EC"}},   {5000, {"#F59C9C"}}};
  return FindIn(money, pence);
}

void Note(Canvas& canvas, Dot centre, const char* fill) {
  canvas.RoundedBox(centre - Dot{70, 42}, {140, 84}, 6, fill, {4});
  canvas.Box(centre - Dot{61, 33}, {122, 66}, none, {1.5});
  canvas.Oval(centre, {52, 28}, white, {0});
}

void CoinOrNote(Canvas& canvas, Dot centre, int pence) {
  const auto& [fill, radius, corners] = MoneyWorth(pence);
  const bool isNote = radius == 0;
  if (isNote) Note(canvas, centre, fill);
  else if (corners > 0) canvas.Polygon(RegularCorners(centre, radius, corners), fill, {4});
  else canvas.Circle(centre, radius, fill, {4});

  const bool hasSilverCentre = pence == 100 || pence == 200;
  if (hasSilverCentre) canvas.Circle(centre, radius * 0.72, silver, {2});
  const std::string value = pence < 100 ? std::to_string(pence) + "p" : "£" + std::to_string(pence / 100);
  canvas.Text(centre, value, 46);
  canvas.Reach(centre, 70);
}

void Coins(Canvas& canvas, const Parts& parts) {
  constexpr double spacing = 148;
  const size_t count = parts.Count();
  const size_t columns = count > 3 ? (count + 1) / 2 : count;
  for (size_t i = 0; i < count; ++i) {
    const Dot centre{double(i % columns) * spacing, double(i / columns) * spacing};
    CoinOrNote(canvas, centre, parts.Number(i, 1, 5000));
  }
}

// Draws a bar of the given length above the ruler.
void Ruler(Canvas& canvas, const Parts& parts) {
  constexpr double millimetre = 6;
  const int barLength = parts.Number(0, 5, 120);
  const int centimetres = std::max(6, barLength / 10 + 1);
  canvas.Box({0, -62}, {barLength * millimetre, 50}, orange, {3});
  canvas.Box({-24, 0}, {centimetres * 10 * millimetre + 48, 124}, "#FFF3C4", {4});
  for (int i = 0; i <= centimetres * 10; ++i) {
    const bool isCentimetre = i % 10 == 0;
    const bool isHalf = i % 5 == 0;
    const double x = i * millimetre;
    double markLength = 16;
    if (isHalf) markLength = 26;
    if (isCentimetre) markLength = 36;
    canvas.Line({x, 0}, {x, markLength}, {isCentimetre ? 3 : 1.5});
    if (isCentimetre) canvas.Number({x, 62}, i / 10, 38);
  }
  canvas.Text({-10, 100}, "cm", 30, Align::Left);
}

// Draws sticks of cubes, called A, B, C …
void Sticks(Canvas& canvas, const Parts& parts) {
  constexpr double cube = 48;
  double y = 0;
  for (auto& [name, length] : parts.NamedValues(0, 12)) {
    if (parts.Count() > 1) canvas.Text({-16, y + cube / 2}, name, 48, Align::Right);
    for (int i = 0; i < length; ++i) canvas.Box({i * cube, y}, {cube, cube}, blue, {3});
    y += 80;
  }
}

void Thermometer(Canvas& canvas, const Parts& parts) {
  const int degrees = parts.Number(0, -10, 40);
  int least = 20;  // the scale has 20 degrees
  if (degrees <= 20) least = 0;
  if (degrees <= 10) least = -10;
  const auto yOf = [&](int value) { return (least - value) * 16.0; };

  canvas.Box({-18, -340}, {36, 380}, white, {4});
  canvas.Circle({0, 50}, 32, red, {4});
  canvas.Box({-11, yOf(degrees)}, {22, 40 - yOf(degrees)}, red, {0});
  for (int value = least; value <= least + 20; ++value) {
    const double y = yOf(value);
    const bool isNumbered = value % 5 == 0;
    canvas.Line({18, y}, {isNumbered ? 48.0 : 34, y}, {isNumbered ? 4 : 2.5});
    if (isNumbered) canvas.Number({58, y}, value, 40, Align::Left);
  }
  canvas.Text({-32, -320}, "°C", 40, Align::Right);
}

// The parts are the amount, the jug's capacity and the unit. Without a unit, the jug has no scale.
void Jug(Canvas& canvas, const Parts& parts) {
  const int most = parts.Number(1, 1, 5000);
  const int amount = parts.Number(0, 0, most);
  const bool hasScale = parts.Count() > 2;
  const double fullHeight = hasScale ? 320 : 350;
  const double level = fullHeight * amount / most;
  canvas.Lines(Curve({220, -200}, {70, 90}, 0, 0.5), {12});
  canvas.Box({0, -360}, {220, 360}, white, {0});
  canvas.Box({0, -level}, {220, level}, "#66E0FF", {0});
  canvas.Lines({{-24, -376}, {0, -350}, {0, 0}, {220, 0}, {220, -370}}, {8});
  if (!hasScale) return;

  // Only number marks that stand for a whole amount.
  const int marksPerNumber = most % 5 == 0 ? 2 : 5;
  for (int i = 1; i <= 10; ++i) {
    const double y = i * -32.0;
    const bool isNumbered = i % marksPerNumber == 0 && most * i % 10 == 0;
    canvas.Line({0, y}, {isNumbered ? 52.0 : 32, y}, {4});
    if (isNumbered) canvas.Number({62, y}, most * i / 10, 36, Align::Left);
  }
  canvas.Text({208, -30}, parts.Word(2) == "l" ? "litres" : parts.Label(2), 36, Align::Right);  // "l" looks like 1
}

void Dial(Canvas& canvas, const Parts& parts) {
  const int most = parts.Number(1, 5, 5000);
  const int amount = parts.Number(0, 0, most);
  if (most % 5) Parts::Refuse("the end of the scale must be a multiple of 5");

  // The scale goes three quarters of the way round.
  const auto turnAt = [](double fraction) { return -0.375 + fraction * 0.75; };
  const auto pointAt = [&](double radius, double fraction) { return Around({0, 0}, radius, turnAt(fraction)); };
  canvas.Circle({0, 0}, 206, white, {10});
  canvas.Arc({0, 0}, 118, turnAt(0), turnAt(1), {3});
  // The numbers are outside the marks, so that the pointer can't cover them.
  for (int i = 0; i <= 10; ++i) {
    const double fraction = i / 10.0;
    const bool isNumbered = i % 2 == 0;
    canvas.Line(pointAt(isNumbered ? 94 : 104, fraction), pointAt(120, fraction), {5});
    if (isNumbered) canvas.Number(pointAt(160, fraction), most * i / 10, 34);
  }
  canvas.Line({0, 0}, pointAt(112, double(amount) / most), {8, red});
  canvas.Circle({0, 0}, 12, ink, {0});
  canvas.Text({0, 150}, parts.Label(2), 44);
}

// The parts are the things on the left and on the right, and the side that goes down.
void Balance(Canvas& canvas, const Parts& parts) {
  static const std::map<std::string, double> drops = {{"left", -40}, {"level", 0}, {"right", 40}};
  const Dot arm{150, parts.Choose(2, drops)};
  canvas.Polygon({{0, 0}, {50, 110}, {-50, 110}}, medium);
  canvas.Line(arm * -1, arm, {10});
  for (int side : {0, 1}) {
    const Dot end = arm * (side == 0 ? -1 : 1);
    const Dot pan = end - Dot{0, 36};
    canvas.Line(end, pan, {8});
    canvas.Line(pan - Dot{60, 0}, pan + Dot{60, 0}, {10});
    DrawThing(canvas, parts.Word(side), pan - Dot{0, 48}, 48);
  }
}

}  // namespace

// Lists the kinds of picture, each with an example of a name: "clock_7_20" is a clock that shows 7:20.
Kinds MeasureKinds() {
  return {{"clock_7_20", [](Canvas& canvas, const Parts& parts) { Clock(canvas, parts, /*roman=*/false); }},
          {"romanclock_4_45", [](Canvas& canvas, const Parts& parts) { Clock(canvas, parts, /*roman=*/true); }},
          {"coins_500_100_50_10_2", Coins},
          {"ruler_45", Ruler},
          {"sticks_5_3_7", Sticks},
          {"thermometer_m3", Thermometer},
          {"jug_300_500_ml", Jug},
          {"dial_700_1000_g", Dial},
          {"balance_ball_star_left", Balance}};
}

}  // namespace drawings
