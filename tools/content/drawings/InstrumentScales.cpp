// Draws the scales of the protractor and the ruler. Layouts rely on the sizes of these pictures.
#include "Canvas.h"
#include "tools/content/ContentKind.h"

// The picture is 700 × 390, with the centre of the circle 40 above the bottom.
static std::string ProtractorScale() {
  using namespace drawings;
  Canvas canvas;
  canvas.ReachWithMargin({-350, -350}, {350, 40});
  for (int degrees = 0; degrees <= 180; ++degrees) {
    const auto pointAt = [&](double radius) { return Around({0, 0}, radius, (degrees - 90) / 360.0); };
    const bool isTen = degrees % 10 == 0;
    const bool isFive = degrees % 5 == 0;
    const bool isRightAngle = degrees % 90 == 0;
    double markEnd = 328;
    if (isFive) markEnd = 318;
    if (isTen) markEnd = 312;
    canvas.Line(pointAt(340), pointAt(markEnd), {isTen ? 2.5 : 1.4});
    if (!isTen) continue;
    canvas.Line(pointAt(isRightAngle ? 0 : 90), pointAt(216), {isRightAngle ? 2.5 : 1.2});
    canvas.Number(pointAt(291), degrees, 25);
    canvas.Number(pointAt(243), 180 - degrees, 21);
  }
  canvas.Arc({0, 0}, 267, -0.25, 0.25, {1.2});
  canvas.Arc({0, 0}, 90, -0.25, 0.25, {1.2});
  canvas.Circle({0, 0}, 14, none, {2.5});
  return canvas.Svg();
}

// The picture is 660 × 176, with the zero 30 from the left and 60 for each centimetre. The marks start 6 below the top.
static std::string RulerScale() {
  using namespace drawings;
  Canvas canvas;
  canvas.ReachWithMargin({-30, -6}, {630, 170});
  for (int millimetres = 0; millimetres <= 100; ++millimetres) {
    const bool isCentimetre = millimetres % 10 == 0;
    const bool isHalf = millimetres % 5 == 0;
    const double x = millimetres * 6;
    const double width = isCentimetre ? 3 : 1.5;
    double length = 8;
    if (isHalf) length = 17;
    if (isCentimetre) length = 26;
    canvas.Line({x, width / 2}, {x, length}, {width});
    if (isCentimetre) canvas.Number({x, 48}, millimetres / 10, 38);
  }
  canvas.Text({300, 116}, "cm", 44);
  return canvas.Svg();
}

static void PackInstrumentScales(PackagePart& part) {
  part.Add("picture", "measuring/protractorScale", ".svg", ProtractorScale());
  part.Add("picture", "measuring/rulerScale", ".svg", RulerScale());
}
CONTENT_KIND(PackInstrumentScales, "instruments")
