#include "questionstyles/tracing/ExtractStrokePath.h"

#include <limits>
#include <optional>
#include <queue>

#include "engine/drawing/pictures/Pixels.h"

namespace strokepath {

constexpr float unreached = std::numeric_limits<float>::max();

struct Mean {
  Vec2 sum;
  int count = 0;

  void Add(Vec2 point) {
    sum += point;
    ++count;
  }
  Vec2 Value() const { return sum / float(count); }
};

// The pixels, top row first.
struct Sheet {
  const std::vector<Color32>& pixels;
  int width, height;

  Vec2 PixelCentre(int index) const { return {float(index % width) + 0.5f, float(height - index / width) - 0.5f}; }
  int PixelIndex(Vec2 point) const { return (height - 1 - int(point.y)) * width + int(point.x); }
};

struct Markers {
  std::optional<Vec2> start, end;
};

// Returns the middle of each marker.
static Markers FindMarkers(const Sheet& sheet) {
  Mean start, end;
  for (int index = 0; index < std::ssize(sheet.pixels); ++index) {
    const Color32 pixel = sheet.pixels[index];
    const bool isOpaque = pixel.a > 200;
    const bool isDark = pixel.r < 100;
    const bool isWhite = pixel.r > 200 && pixel.g > 200 && pixel.b > 200;
    if (isOpaque && isDark) start.Add(sheet.PixelCentre(index));
    if (isOpaque && isWhite) end.Add(sheet.PixelCentre(index));
  }

  Markers markers;
  if (start.count > 0) markers.start = start.Value();
  if (end.count > 0) markers.end = end.Value();
  return markers;
}

// Returns each pixel's distance from the start, measured along paths inside the stroke. This keeps the pixels in order
// in every bend, however thick the stroke is. Uses Dijkstra's algorithm.
static std::vector<float> DistancesAlongStroke(const Sheet& sheet, int startIndex) {
  using ReachedPixel = std::pair<float, int>;  // its distance and index
  std::vector<float> distances(sheet.pixels.size(), unreached);
  std::priority_queue<ReachedPixel, std::vector<ReachedPixel>, std::greater<>> nearestFirst;
  distances[startIndex] = 0;
  nearestFirst.push({0.f, startIndex});
  while (!nearestFirst.empty()) {
    const auto [distance, index] = nearestFirst.top();
    nearestFirst.pop();
    const bool wasReachedFaster = distance > distances[index];
    if (wasReachedFaster) continue;

    const int column = index % sheet.width, row = index / sheet.width;
    for (int y = std::max(row - 1, 0); y <= std::min(row + 1, sheet.height - 1); ++y) {
      for (int x = std::max(column - 1, 0); x <= std::min(column + 1, sheet.width - 1); ++x) {
        const int neighbour = y * sheet.width + x;
        const bool isDiagonal = x != column && y != row;
        const float neighbourDistance = distance + (isDiagonal ? std::numbers::sqrt2_v<float> : 1);
        const bool isInStroke = sheet.pixels[neighbour].a > 0;
        if (!isInStroke || neighbourDistance >= distances[neighbour]) continue;
        distances[neighbour] = neighbourDistance;
        nearestFirst.push({neighbourDistance, neighbour});
      }
    }
  }
  return distances;
}

}  // namespace strokepath

std::vector<Vec2> ExtractStrokePath(const Picture& stroke, float step) {
  using namespace strokepath;
  if (!stroke) return {};
  const Sheet sheet = {stroke.Shared()->Rows(), stroke.Width(), stroke.Height()};

  const Markers markers = FindMarkers(sheet);
  if (!markers.start) return {};

  const std::vector<float> distances = DistancesAlongStroke(sheet, sheet.PixelIndex(*markers.start));
  const float endDistance = markers.end ? distances[sheet.PixelIndex(*markers.end)] : unreached;

  // The middle of all pixels at about the same distance from the start is one point of the path.
  std::vector<Mean> steps;
  for (int index = 0; index < std::ssize(distances); ++index) {
    const bool isBeforeEnd = distances[index] < endDistance;
    if (!isBeforeEnd) continue;
    const size_t stepIndex = size_t(distances[index] / step);
    if (stepIndex >= steps.size()) steps.resize(stepIndex + 1);
    steps[stepIndex].Add(sheet.PixelCentre(index));
  }

  std::vector<Vec2> path = {*markers.start};
  for (size_t i = 1; i < steps.size(); ++i) {
    if (steps[i].count > 0) path.push_back(steps[i].Value());
  }
  const bool isEndReached = endDistance != unreached;
  if (isEndReached) path.push_back(*markers.end);
  return path;
}
