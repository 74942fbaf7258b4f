// Draws areas to measure by counting squares.
#include <algorithm>
#include <cmath>

#include "Drawings.h"

namespace drawings {
namespace {

constexpr double squareSize = 64;

// Draws columns of squares. The parts are the columns' heights.
void Squares(Canvas& canvas, const Parts& parts) {
  for (size_t column = 0; column < parts.Count(); ++column) {
    const int height = parts.Number(column, 0, 10);
    for (int row = 0; row < height; ++row)
      canvas.Box({column * squareSize, row * -squareSize}, {squareSize, squareSize}, medium, {4});
  }
}

// Adds a point for each step of one square from `from` to `to`, but not `to` itself.
void AddSteps(std::vector<Dot>& outline, Dot from, Dot to) {
  const double steps = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
  for (int i = 0; i < steps; ++i) outline.push_back(from + (to - from) * (i / steps));
}

// Returns a smooth, closed curve through all the dots: a cubic Hermite spline.
std::vector<Dot> Rounded(const std::vector<Dot>& dots) {
  constexpr double tension = 0.35;
  const size_t count = dots.size();
  std::vector<Dot> smooth;
  for (size_t i = 0; i < count; ++i) {
    const Dot before = dots[(i + count - 1) % count];
    const Dot from = dots[i];
    const Dot to = dots[(i + 1) % count];
    const Dot after = dots[(i + 2) % count];
    const Dot leaving = (to - before) * tension;
    const Dot arriving = (after - from) * tension;
    for (double t = 0; t < 1; t += 0.125)
      smooth.push_back(from * (1 + t * t * (2 * t - 3)) + to * (t * t * (3 - 2 * t)) +
                       leaving * (t * (t - 1) * (t - 1)) + arriving * (t * t * (t - 1)));
  }
  return smooth;
}

// The points where an irregular area begins and ends on each horizontal line of a grid, from the top. Their unit is one
// square.
struct PatchEnds {
  std::vector<Dot> lefts, rights;

  explicit PatchEnds(const Parts& parts) {
    const size_t lines = parts.Count() / 2;
    if (lines < 2 || parts.Count() % 2) Parts::Refuse("expected the start and end of the area on each line");
    for (size_t i = 0; i < lines; ++i) {
      const int left = parts.Number(2 * i, 0, 9);
      const int right = parts.Number(2 * i + 1, left, 9);
      lefts.push_back({double(left), double(i)});
      rights.push_back({double(right), double(i)});
      if (i > 0 && (MovesTooFar(lefts) || MovesTooFar(rights)))
        Parts::Refuse("from one line to the next, each end can only move by one square");
    }
  }

  // Goes along the top, down the right, along the bottom and up the left.
  std::vector<Dot> Outline() const {
    const size_t lines = lefts.size();
    std::vector<Dot> outline;
    AddSteps(outline, lefts.front(), rights.front());
    for (size_t i = 1; i < lines; ++i) AddSteps(outline, rights[i - 1], rights[i]);
    AddSteps(outline, rights.back(), lefts.back());
    for (size_t i = lines - 1; i > 0; --i) AddSteps(outline, lefts[i], lefts[i - 1]);
    return outline;
  }

 private:
  static bool MovesTooFar(const std::vector<Dot>& ends) {
    const Dot last = ends.back();
    const Dot before = ends[ends.size() - 2];
    return std::abs(last.x - before.x) > 1;
  }
};

// Draws an irregular area on a grid. For "lake_1_3_0_4_1_4", it goes from 1 to 3 on the grid's first line, from 0 to 4
// on the second, and from 1 to 4 on the third. Its ends can only move by one square per line, so that every square is
// either full, about half full, or nearly empty.
void Patch(Canvas& canvas, const Parts& parts, const char* fill) {
  const PatchEnds ends(parts);
  std::vector<Dot> outline = Rounded(ends.Outline());
  for (Dot& dot : outline) dot = dot * squareSize;
  canvas.Polygon(outline, fill, {7});

  // The lines of the grid stick out by half a square at both ends.
  constexpr double overhang = squareSize / 2;
  constexpr Pen thin{2.5};
  const double gridRight = std::ranges::max(ends.rights, {}, &Dot::x).x * squareSize;
  const double gridBottom = ends.rights.back().y * squareSize;
  for (double x = 0; x <= gridRight; x += squareSize) canvas.Line({x, -overhang}, {x, gridBottom + overhang}, thin);
  for (double y = 0; y <= gridBottom; y += squareSize) canvas.Line({-overhang, y}, {gridRight + overhang, y}, thin);
}

}  // namespace

// Lists the kinds of picture, each with an example of a name: "squares_3_3_1_1" has columns of 3, 3, 1 and 1 squares.
Kinds AreaKinds() {
  return {{"squares_3_3_1_1", Squares},
          {"lake_1_3_0_4_1_4", [](Canvas& canvas, const Parts& parts) { Patch(canvas, parts, medium); }},
          {"island_1_3_0_4_1_4", [](Canvas& canvas, const Parts& parts) { Patch(canvas, parts, gold); }}};
}

}  // namespace drawings
