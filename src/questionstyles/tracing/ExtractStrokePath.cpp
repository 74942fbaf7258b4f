#include "questionstyles/tracing/ExtractStrokePath.h"

#include <limits>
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

  Vec2 PixelCentre(int place) const { return {float(place % width) + 0.5f, float(height - place / width) - 0.5f}; }
  int PixelIndex(Vec2 point) const { return (height - 1 - int(point.y)) * width + int(point.x); }
};

// Returns each pixel's distance from the first one, measured along paths inside the stroke. This keeps the pixels in
// order in every bend, however thick the stroke is.
static std::vector<float> DistancesAlongStroke(const Sheet& sheet, int startIndex) {
  using Reached = std::pair<float, int>;
  std::vector<float> distances(sheet.pixels.size(), unreached);
  std::priority_queue<Reached, std::vector<Reached>, std::greater<>> front;
  front.push({distances[startIndex] = 0, startIndex});
  while (!front.empty()) {
    const auto [distance, place] = front.top();
    front.pop();
    if (distance > distances[place]) continue;
    const int column = place % sheet.width, row = place / sheet.width;
    for (int y = std::max(row - 1, 0); y <= std::min(row + 1, sheet.height - 1); ++y) {
      for (int x = std::max(column - 1, 0); x <= std::min(column + 1, sheet.width - 1); ++x) {
        const int next = y * sheet.width + x;
        const float further = distance + (x != column && y != row ? std::numbers::sqrt2_v<float> : 1);
        if (sheet.pixels[next].a > 0 && further < distances[next]) front.push({distances[next] = further, next});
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
  std::vector<int> inked;
  Mean start, end;
  for (int place = 0; place < std::ssize(sheet.pixels); ++place) {
    const Color32 pixel = sheet.pixels[place];
    if (pixel.a > 0) inked.push_back(place);
    if (pixel.a <= 200) continue;
    if (pixel.r < 100) start.Add(sheet.PixelCentre(place));
    if (pixel.r > 200 && pixel.g > 200 && pixel.b > 200) end.Add(sheet.PixelCentre(place));
  }
  if (start.count == 0) return {};

  const std::vector<float> distances = DistancesAlongStroke(sheet, sheet.PixelIndex(start.Value()));
  const float length = end.count > 0 ? distances[sheet.PixelIndex(end.Value())] : unreached;
  std::vector<Mean> steps;
  for (int place : inked) {
    if (distances[place] >= length) continue;
    const size_t index = size_t(distances[place] / step);
    if (index >= steps.size()) steps.resize(index + 1);
    steps[index].Add(sheet.PixelCentre(place));
  }

  std::vector<Vec2> path = {start.Value()};
  for (size_t i = 1; i < steps.size(); ++i)
    if (steps[i].count > 0) path.push_back(steps[i].Value());
  if (length != unreached) path.push_back(end.Value());
  return path;
}
