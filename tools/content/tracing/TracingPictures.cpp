// Draws the characters that children trace, from the strokes in content/tracing: the outline "aForm", the guide
// "aGuide", and the finished strokes "aComplete1" to "aComplete4", with markers at their start and end.
#include <algorithm>
#include <sstream>

#include "engine/drawing/pictures/Pixels.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"
#include "tools/content/drawings/Canvas.h"

namespace tracing {

using drawings::Dot;
using Stroke = std::vector<Dot>;  // points are about one unit apart

constexpr int height = 200, widest = 130, pixelsPerUnit = 2;
constexpr double thickness = 14, margin = 10, markerRadius = 3;

static double Length(Dot way) { return std::hypot(way.x, way.y); }

static void AddCurve(Stroke& stroke, Dot second, Dot third, Dot end) {
  constexpr int steps = 1000;
  const Dot start = stroke.back();
  for (int step = 1; step <= steps; ++step) {
    const double t = double(step) / steps, u = 1 - t;
    const Dot dot = start * (u * u * u) + second * (3 * u * u * t) + third * (3 * u * t * t) + end * (t * t * t);
    if (step == steps || Length(dot - stroke.back()) >= 1) stroke.push_back(dot);
  }
}

static Stroke ReadStroke(const std::string& path) {
  std::istringstream words(path);
  auto number = [&] {
    double value = 0;
    if (!(words >> value)) throw std::runtime_error("a number is missing in " + path);
    return value;
  };
  auto dot = [&] { return Dot{number(), number()}; };
  Stroke stroke;
  auto lineTo = [&](Dot end) { AddCurve(stroke, stroke.back(), end, end); };
  for (char command; words >> command;) {
    if (stroke.empty() != (command == 'M')) throw std::runtime_error("a stroke must have exactly one M, at its start");
    if (command == 'M') stroke.push_back(dot());
    else if (command == 'L') lineTo(dot());
    else if (command == 'H') lineTo({number(), stroke.back().y});
    else if (command == 'V') lineTo({stroke.back().x, number()});
    else if (command == 'C') {
      const Dot second = dot(), third = dot();
      AddCurve(stroke, second, third, dot());
    } else throw std::runtime_error("only M, L, H, V and C can be drawn");
  }
  if (stroke.empty() || Length(stroke.back() - stroke.front()) <= 2 * markerRadius)
    throw std::runtime_error("a stroke cannot end where it begins");
  return stroke;
}

// Moves the strokes to the left margin, and returns the width of the character's pictures.
static int Align(std::vector<Stroke>& strokes) {
  constexpr double side = margin + thickness / 2;
  double left = 1e9, right = -1e9;
  for (const Stroke& stroke : strokes) {
    for (Dot dot : stroke) {
      if (dot.y < 10 || dot.y > height - 10) throw std::runtime_error("a stroke goes outside the picture");
      left = std::min(left, dot.x);
      right = std::max(right, dot.x);
    }
  }
  for (Stroke& stroke : strokes)
    for (Dot& dot : stroke) dot.x += side - left;
  const int width = int(std::round(right - left + 2 * side));
  if (width > widest) throw std::runtime_error("the character is too wide");
  return width;
}

static drawings::Canvas Sheet(int width) {
  constexpr double addedMargin = 6;
  drawings::Canvas canvas;
  canvas.Reach({addedMargin, addedMargin});
  canvas.Reach({width - addedMargin, height - addedMargin});
  return canvas;
}

static std::string Form(const std::vector<Stroke>& strokes, int width) {
  drawings::Canvas canvas = Sheet(width);
  for (const Stroke& stroke : strokes) canvas.Lines(stroke, {thickness + 2, "#555555"});
  for (const Stroke& stroke : strokes) canvas.Lines(stroke, {thickness - 1, drawings::white});
  return canvas.Svg();
}

static std::string Guide(const std::vector<Stroke>& strokes, int width) {
  constexpr size_t gap = 14;
  std::vector<Dot> numbers;
  drawings::Canvas canvas = Sheet(width);
  for (const Stroke& stroke : strokes)
    for (size_t i = 0; i + 3 < stroke.size(); i += 7) canvas.Line(stroke[i], stroke[i + 3], {1.2, "#8A8A8A"});
  for (size_t i = 0; i < strokes.size(); ++i) {
    const Stroke& stroke = strokes[i];
    size_t numberAt = std::min(gap, stroke.size() / 2);
    auto isInTheWay = [&](Dot other) { return Length(other - stroke[numberAt]) < gap; };
    while (numberAt + 1 < stroke.size() && std::ranges::any_of(numbers, isInTheWay)) ++numberAt;
    if (const size_t arrowAt = numberAt + gap; arrowAt < stroke.size()) {
      const Dot tip = stroke[arrowAt], back = stroke[arrowAt - 4] - tip, aside = Dot{back.y, -back.x} * 0.8;
      canvas.Lines({tip + back + aside, tip, tip + back - aside}, {1.6});
    }
    const Dot place = numbers.emplace_back(stroke[numberAt]);
    canvas.Circle(place, 5.5, drawings::white, {0});
    canvas.Number(place, int(i + 1), 12);
  }
  return canvas.Svg();
}

static std::vector<Color32> Complete(const Stroke& stroke, int width) {
  const int columns = width * pixelsPerUnit;
  std::vector<Color32> pixels(size_t(columns) * height * pixelsPerUnit, Color32(220, 6, 116, 0));
  auto stamp = [&](Dot dot, double radius, auto paint) {  // tells `paint` how much of each pixel is covered
    const Dot middle = dot * pixelsPerUnit;
    const double reach = radius * pixelsPerUnit;
    for (int y = int(middle.y - reach - 1); y <= middle.y + reach + 1; ++y)
      for (int x = int(middle.x - reach - 1); x <= middle.x + reach + 1; ++x)
        paint(pixels.at(y * columns + x), std::clamp(reach + 0.5 - Length(Dot{x + 0.5, y + 0.5} - middle), 0.0, 1.0));
  };
  for (Dot dot : stroke)
    stamp(dot, thickness / 2, [](Color32& pixel, double part) { pixel.a = std::max(pixel.a, uint8_t(part * 255)); });
  for (auto [dot, shade] : {std::pair{stroke.front(), 0}, std::pair{stroke.back(), 255}}) {
    stamp(dot, markerRadius, [&](Color32& pixel, double part) {
      if (part >= 0.5) pixel = Color32(shade, shade, shade);
    });
  }
  return pixels;
}

static void AddCharacter(PackagePart& part, const NamedLine& line) {
  std::vector<Stroke> strokes;
  for (const std::string& path : SplitFields(line.text)) strokes.push_back(ReadStroke(path));
  if (strokes.size() > 4) throw std::runtime_error("a character can have at most four strokes");
  const int width = Align(strokes);
  part.Add("picture", line.name + "Form", ".svg", Form(strokes, width));
  part.Add("picture", line.name + "Guide", ".svg", Guide(strokes, width));
  for (size_t i = 0; i < strokes.size(); ++i) {
    const std::string key = line.name + "Complete" + std::to_string(i + 1), file = key + ".png";
    if (!SavePng(part.folder / file, width * pixelsPerUnit, height * pixelsPerUnit, Complete(strokes[i], width)))
      throw CannotWrite(file);
    part.List("picture", key, file);
  }
}

}  // namespace tracing

static void PackTracing(PackagePart& part) {
  Problems problems;
  for (const NamedLine& line : ReadNamedLines(LinesOf(FilesBelow("content/tracing", ".txt"))))
    problems.Try(line.line.Place(), [&] { tracing::AddCharacter(part, line); });
  problems.ThrowIfAny();
}
CONTENT_KIND(PackTracing, "tracing", "content/tracing")
