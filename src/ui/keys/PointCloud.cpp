#include "ui/keys/PointCloud.h"

#include <limits>

#include "core/helpers/StringExtensions.h"

static constexpr int cloudSize = 32;

// --- A drawing as a cloud

static float LengthOfStrokes(const std::vector<GesturePoint>& points) {
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i)
    if (points[i].strokeId == points[i - 1].strokeId) length += Distance(points[i].place, points[i - 1].place);
  return length;
}

// Points at equal distances along the strokes.
static std::vector<Vec2> Resample(const std::vector<GesturePoint>& points) {
  float step = LengthOfStrokes(points) / (cloudSize - 1), walked = 0;
  if (!(step > 0)) return {};
  std::vector<Vec2> cloud = {points[0].place};
  for (size_t i = 1; i < points.size(); ++i) {
    Vec2 from = points[i - 1].place, to = points[i].place;
    if (points[i].strokeId != points[i - 1].strokeId) continue;
    float length = Distance(from, to), done = 0;
    while (walked + length - done >= step && cloud.size() < cloudSize) {
      done += step - walked;
      walked = 0;
      cloud.push_back(Lerp(from, to, done / length));
    }
    walked += length - done;
  }
  while (cloud.size() < cloudSize) cloud.push_back(points.back().place);  // rounding took the last one
  return cloud;
}

static void ScaleAndCentre(std::vector<Vec2>& cloud) {
  if (cloud.empty()) return;
  Vec2 low = cloud[0], high = cloud[0], sum;
  for (Vec2 point : cloud) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    sum += point;
  }
  float size = std::max(high.x - low.x, high.y - low.y);
  for (Vec2& point : cloud) point = (point - sum / cloudSize) / size;
}

Gesture::Gesture(const std::vector<GesturePoint>& points, std::string name)
    : name(std::move(name)), cloud(Resample(points)) {
  ScaleAndCentre(cloud);
}

// --- Samples

// With the blank before its name: " X".
static std::string_view AttributeOf(std::string_view element, std::string_view name) {
  const size_t quote = element.find('"', element.find(name));
  return quote == element.npos ? "" : element.substr(quote + 1, element.find('"', quote + 1) - quote - 1);
}

std::optional<Gesture> Gesture::Read(const std::string& xml) {
  std::string name;
  std::vector<GesturePoint> points;
  int stroke = -1;
  for (size_t start = xml.find('<'); start != xml.npos; start = xml.find('<', start + 1)) {
    const std::string_view element = std::string_view(xml).substr(start, xml.find('>', start) - start);
    if (element.starts_with("<Gesture")) name = AttributeOf(element, " Name");
    if (element.starts_with("<Stroke")) ++stroke;
    if (element.starts_with("<Point"))
      points.push_back({{ParseFloat(AttributeOf(element, " X")), ParseFloat(AttributeOf(element, " Y"))}, stroke});
  }
  Gesture gesture(points, name);
  if (name.empty() || gesture.cloud.empty()) return {};
  return gesture;
}

// --- Comparing

// Gives each point of one cloud its nearest partner in the other. The first ones choose freely, so they count most.
// It gives up as soon as the sum is larger than `limit`.
static float CloudDistance(const std::vector<Vec2>& from, const std::vector<Vec2>& to, int start, float limit) {
  bool taken[cloudSize] = {};
  float sum = 0;
  for (int i = 0; i < cloudSize && sum < limit; ++i) {
    Vec2 point = from[(start + i) % cloudSize];
    int nearest = -1;
    float smallest = std::numeric_limits<float>::max();
    for (int j = 0; j < cloudSize; ++j) {
      if (taken[j]) continue;
      Vec2 way = point - to[j];
      if (float distance = Dot(way, way); distance < smallest) {
        smallest = distance;
        nearest = j;
      }
    }
    if (nearest < 0) break;
    taken[nearest] = true;
    sum += (1 - float(i) / cloudSize) * std::sqrt(smallest);
  }
  return sum;
}

// Or `limit`, when they are farther apart.
static float DistanceOf(const Gesture& a, const Gesture& b, float limit) {
  constexpr int step = 5;  // every fifth start, as published
  for (int start = 0; start < cloudSize; start += step) {
    limit = std::min(limit, CloudDistance(a.cloud, b.cloud, start, limit));
    limit = std::min(limit, CloudDistance(b.cloud, a.cloud, start, limit));
  }
  return limit;
}

GestureMatch FindNearest(const Gesture& drawing, const std::vector<Gesture>& samples) {
  if (drawing.cloud.empty()) return {};
  const Gesture* nearest = nullptr;
  float smallest = std::numeric_limits<float>::max();
  for (const Gesture& sample : samples) {
    float distance = DistanceOf(drawing, sample, smallest);
    if (distance < smallest) {
      smallest = distance;
      nearest = &sample;
    }
  }
  return nearest ? GestureMatch{nearest->name, 1 / std::max(smallest, 1.f)} : GestureMatch{};
}
