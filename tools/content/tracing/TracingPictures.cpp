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

constexpr int height = 200;
constexpr int maxWidth = 130;
constexpr int pixelsPerUnit = 2;
constexpr double thickness = 14;
constexpr double margin = 10;
constexpr double markerRadius = 3;

static double Distance(Dot from, Dot to) { return std::hypot(to.x - from.x, to.y - from.y); }

// Adds a cubic Bézier curve from the stroke's last point to `end`.
static void AddCurve(Stroke& stroke, Dot second, Dot third, Dot end) {
  constexpr int steps = 1000;
  const Dot start = stroke.back();
  for (int step = 1; step <= steps; ++step) {
    const double t = double(step) / steps;
    const double u = 1 - t;
    const Dot dot = start * (u * u * u) + second * (3 * u * u * t) + third * (3 * u * t * t) + end * (t * t * t);
    // Points are one unit apart, so that the index of a point is also its distance along the stroke.
    const bool isNext = Distance(stroke.back(), dot) >= 1;
    if (isNext || step == steps) stroke.push_back(dot);
  }
}

static Stroke ReadStroke(const std::string& path) {
  std::istringstream words(path);
  const auto readNumber = [&] {
    double value = 0;
    if (!(words >> value)) throw std::runtime_error("a number is missing in " + path);
    return value;
  };
  const auto readDot = [&] { return Dot{readNumber(), readNumber()}; };
  Stroke stroke;
  const auto addLine = [&](Dot end) { AddCurve(stroke, stroke.back(), end, end); };
  for (char command; words >> command;) {
    const bool isStart = command == 'M';
    if (isStart != stroke.empty()) throw std::runtime_error("a stroke must have exactly one M, at its start");
    if (isStart) stroke.push_back(readDot());
    else if (command == 'L') addLine(readDot());
    else if (command == 'H') addLine({readNumber(), stroke.back().y});
    else if (command == 'V') addLine({stroke.back().x, readNumber()});
    else if (command == 'C') {
      const Dot second = readDot();
      const Dot third = readDot();
      const Dot end = readDot();
      AddCurve(stroke, second, third, end);
    } else throw std::runtime_error("only M, L, H, V and C can be drawn");
  }

  const bool doMarkersTouch = stroke.empty() || Distance(stroke.front(), stroke.back()) <= 2 * markerRadius;
  if (doMarkersTouch) throw std::runtime_error("a stroke cannot end where it begins");
  return stroke;
}

struct Extent {
  double left = 1e9, right = -1e9;
};

static Extent ExtentOf(const std::vector<Stroke>& strokes) {
  Extent extent;
  for (const Stroke& stroke : strokes) {
    for (Dot dot : stroke) {
      extent.left = std::min(extent.left, dot.x);
      extent.right = std::max(extent.right, dot.x);
    }
  }
  return extent;
}

static void RequireThatHeightFits(const std::vector<Stroke>& strokes) {
  for (const Stroke& stroke : strokes)
    for (Dot dot : stroke)
      if (dot.y < margin || dot.y > height - margin) throw std::runtime_error("a stroke goes outside the picture");
}

// Moves the strokes to the left margin, and returns the width of the character's pictures.
static int AlignLeft(std::vector<Stroke>& strokes) {
  constexpr double firstX = margin + thickness / 2;
  const auto [left, right] = ExtentOf(strokes);
  const int width = int(std::round(right - left + 2 * firstX));
  if (width > maxWidth) throw std::runtime_error("the character is too wide");

  const double distance = firstX - left;
  for (Stroke& stroke : strokes)
    for (Dot& dot : stroke) dot.x += distance;
  return width;
}

// The outline and the guide must be exactly as large as the finished strokes, because the app puts them on top of each
// other.
static drawings::Canvas Sheet(int width) {
  drawings::Canvas canvas;
  canvas.ReachWithMargin({0, 0}, {double(width), height});
  return canvas;
}

static std::string Form(const std::vector<Stroke>& strokes, int width) {
  drawings::Canvas canvas = Sheet(width);
  for (const Stroke& stroke : strokes) canvas.Lines(stroke, {thickness + 2, "#555555"});
  for (const Stroke& stroke : strokes) canvas.Lines(stroke, {thickness - 1, drawings::white});
  return canvas.Svg();
}

constexpr size_t gapBetweenMarks = 14;

// Returns the point for a stroke's number, away from its start and from the other numbers.
static size_t IndexOfNumber(const Stroke& stroke, const std::vector<Dot>& otherNumbers) {
  size_t index = std::min(gapBetweenMarks, stroke.size() / 2);
  const auto isInTheWay = [&](Dot other) { return Distance(stroke[index], other) < gapBetweenMarks; };
  while (index + 1 < stroke.size() && std::ranges::any_of(otherNumbers, isInTheWay)) ++index;
  return index;
}

static void DrawArrowHead(drawings::Canvas& canvas, const Stroke& stroke, size_t index) {
  const Dot tip = stroke[index];
  const Dot back = stroke[index - 4] - tip;
  const Dot aside = Dot{back.y, -back.x} * 0.8;
  canvas.Lines({tip + back + aside, tip, tip + back - aside}, {1.6});
}

// Draws dashed strokes, each with its number, and an arrow head after that if there's room.
static std::string Guide(const std::vector<Stroke>& strokes, int width) {
  drawings::Canvas canvas = Sheet(width);
  for (const Stroke& stroke : strokes)
    for (size_t i = 0; i + 3 < stroke.size(); i += 7) canvas.Line(stroke[i], stroke[i + 3], {1.2, "#8A8A8A"});

  std::vector<Dot> numbers;
  for (const Stroke& stroke : strokes) {
    const size_t numberIndex = IndexOfNumber(stroke, numbers);
    const size_t arrowIndex = numberIndex + gapBetweenMarks;
    if (arrowIndex < stroke.size()) DrawArrowHead(canvas, stroke, arrowIndex);
    numbers.push_back(stroke[numberIndex]);
    canvas.Circle(numbers.back(), 5.5, drawings::white, {0});
    canvas.Number(numbers.back(), int(numbers.size()), 12);
  }
  return canvas.Svg();
}

// Draws the stroke in full, with a black marker at its start and a white one at its end.
static std::vector<Color32> Complete(const Stroke& stroke, int width) {
  const int columns = width * pixelsPerUnit;
  std::vector<Color32> pixels(size_t(columns) * height * pixelsPerUnit, Color32(220, 6, 116, 0));
  const auto stamp = [&](Dot dot, double radius, auto paint) {  // tells `paint` how much of each pixel is covered
    const Dot middle = dot * pixelsPerUnit;
    const double reach = radius * pixelsPerUnit;
    for (int y = int(middle.y - reach - 1); y <= middle.y + reach + 1; ++y) {
      for (int x = int(middle.x - reach - 1); x <= middle.x + reach + 1; ++x) {
        const double distance = Distance(middle, Dot{x + 0.5, y + 0.5});
        const double coverage = std::clamp(reach + 0.5 - distance, 0.0, 1.0);
        paint(pixels.at(y * columns + x), coverage);
      }
    }
  };

  for (Dot dot : stroke) {
    stamp(dot, thickness / 2,
          [](Color32& pixel, double coverage) { pixel.a = std::max(pixel.a, uint8_t(coverage * 255)); });
  }
  for (auto [dot, shade] : {std::pair{stroke.front(), 0}, std::pair{stroke.back(), 255}}) {
    stamp(dot, markerRadius, [&](Color32& pixel, double coverage) {
      if (coverage >= 0.5) pixel = Color32(shade, shade, shade);
    });
  }
  return pixels;
}

static void AddCharacter(PackagePart& part, const NamedLine& line) {
  std::vector<Stroke> strokes;
  for (const std::string& path : SplitFields(line.text)) strokes.push_back(ReadStroke(path));
  if (strokes.size() > 4) throw std::runtime_error("a character can have at most four strokes");
  RequireThatHeightFits(strokes);
  const int width = AlignLeft(strokes);
  part.Add("picture", line.name + "Form", ".svg", Form(strokes, width));
  part.Add("picture", line.name + "Guide", ".svg", Guide(strokes, width));
  for (size_t i = 0; i < strokes.size(); ++i) {
    const std::string key = line.name + "Complete" + std::to_string(i + 1);
    const std::string file = key + ".png";
    const bool isSaved =
        SavePng(part.folder / file, width * pixelsPerUnit, height * pixelsPerUnit, Complete(strokes[i], width));
    if (!isSaved) throw CannotWrite(file);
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
