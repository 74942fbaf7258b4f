#include "ui/keys/PointCloud.h"

#include <algorithm>
#include <limits>

#include "core/helpers/StringExtensions.h"

static constexpr int cloudSize = 32;

// --- A drawing as a cloud

float LengthOfStrokes(const std::vector<GesturePoint>& points) {
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i)
    if (points[i].strokeId == points[i - 1].strokeId) length += Distance(points[i].position, points[i - 1].position);
  return length;
}

// Returns points at equal distances along the strokes.
static std::vector<Vec2> Resample(const std::vector<GesturePoint>& points) {
  const float step = LengthOfStrokes(points) / (cloudSize - 1);
  const bool hasLength = step > 0;
  if (!hasLength) return {};

  std::vector<Vec2> cloud = {points[0].position};
  float sinceLastPoint = 0;  // distance along the strokes since the cloud's last point
  for (size_t i = 1; i < points.size(); ++i) {
    if (points[i].strokeId != points[i - 1].strokeId) continue;
    const Vec2 from = points[i - 1].position;
    const Vec2 to = points[i].position;
    const float length = Distance(from, to);
    float offset = 0;  // from the start of this piece of the line
    // Add points as long as the rest of this piece reaches the next one.
    while (sinceLastPoint + length - offset >= step && cloud.size() < cloudSize) {
      offset += step - sinceLastPoint;
      sinceLastPoint = 0;
      cloud.push_back(Lerp(from, to, offset / length));
    }
    sinceLastPoint += length - offset;
  }
  while (cloud.size() < cloudSize) cloud.push_back(points.back().position);  // rounding may have skipped the last one
  return cloud;
}

// Centres the cloud and removes its slant, because everyone's handwriting slants differently.
static void Deskew(std::vector<Vec2>& cloud) {
  constexpr float maxSlant = 0.8f;  // a horizontal line mustn't turn into a 1
  Vec2 sum;
  for (Vec2 point : cloud) sum += point;
  for (Vec2& point : cloud) point -= sum / cloudSize;

  // The slant is the slope of the line that fits the points best.
  float sumOfXY = 0, sumOfYY = 0;
  for (Vec2 point : cloud) {
    sumOfXY += point.x * point.y;
    sumOfYY += point.y * point.y;
  }
  const float slant = sumOfYY > 0 ? std::clamp(sumOfXY / sumOfYY, -maxSlant, maxSlant) : 0;
  for (Vec2& point : cloud) point.x -= slant * point.y;
}

// Scales the cloud to a size of 1. Narrow or flat shapes are stretched halfway to a square.
static void Scale(std::vector<Vec2>& cloud) {
  if (cloud.empty()) return;
  Vec2 low = cloud[0];
  Vec2 high = cloud[0];
  for (Vec2 point : cloud) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }

  const Vec2 box = high - low;
  const float size = std::max(box.x, box.y);
  const float narrowest = size / 4;  // limits how much a 1's wobbles are magnified
  const float width = std::sqrt(size * std::max(box.x, narrowest));
  const float height = std::sqrt(size * std::max(box.y, narrowest));
  for (Vec2& point : cloud) point = {point.x / width, point.y / height};
}

// Returns the direction of the line at each point, from the previous point to the next one. It's wrong for the two
// points between strokes, but that hardly matters.
static std::vector<Vec2> DirectionsAlong(const std::vector<Vec2>& cloud) {
  std::vector<Vec2> directions;
  for (size_t i = 0; i < cloud.size(); ++i) {
    const Vec2 previous = cloud[std::max<size_t>(i, 1) - 1];
    const Vec2 next = cloud[std::min(i + 1, cloud.size() - 1)];
    directions.push_back((next - previous).Normalised());
  }
  return directions;
}

Gesture::Gesture(const std::vector<GesturePoint>& points, std::string name)
    : name(std::move(name)), cloud(Resample(points)) {
  Deskew(cloud);
  Scale(cloud);
  directions = DirectionsAlong(cloud);
}

// --- Samples

// `name` must start with a space, such as " X", so that it isn't found inside a longer name.
static std::string_view AttributeOf(std::string_view element, std::string_view name) {
  const size_t quote = element.find('"', element.find(name));
  return quote == element.npos ? "" : element.substr(quote + 1, element.find('"', quote + 1) - quote - 1);
}

std::optional<Gesture> Gesture::Read(const std::string& xml) {
  std::string name;
  std::vector<GesturePoint> points;
  int strokeId = -1;
  for (size_t start = xml.find('<'); start != xml.npos; start = xml.find('<', start + 1)) {
    const std::string_view element = std::string_view(xml).substr(start, xml.find('>', start) - start);
    if (element.starts_with("<Gesture")) name = AttributeOf(element, " Name");
    if (element.starts_with("<Stroke")) ++strokeId;
    if (element.starts_with("<Point")) {
      const float x = ParseFloat(AttributeOf(element, " X"));
      const float y = ParseFloat(AttributeOf(element, " Y"));
      points.push_back({{x, y}, strokeId});
    }
  }

  Gesture gesture(points, name);
  const bool isValid = !name.empty() && !gesture.cloud.empty();
  if (!isValid) return {};
  return gesture;
}

// --- Comparing

namespace {
struct NearestPoint {
  float distance = std::numeric_limits<float>::max();  // squared
  Vec2 gap;                                            // from the nearest point to the other cloud's point
};
}  // namespace

// Finds the point of `cloud` that is nearest to the point `index` of `other`. The two lines should also be parallel
// there, but may have been drawn in opposite directions.
static NearestPoint FindNearestPoint(const Gesture& cloud, const Gesture& other, int index) {
  constexpr float turnWeight = 0.08f;  // a line at right angles to the other one counts like a gap of 0.28
  NearestPoint nearest;
  for (int i = 0; i < cloudSize; ++i) {
    const Vec2 gap = other.cloud[index] - cloud.cloud[i];
    const float turn = Cross(other.directions[index], cloud.directions[i]);
    const float distance = Dot(gap, gap) + turnWeight * turn * turn;
    if (distance < nearest.distance) nearest = {distance, gap};
  }
  return nearest;
}

// Adds up the squared distances from the points of one cloud to the nearest points of the other. A gap counts less if
// the previous point has the same one, because that part of the line is only displaced.
static float CloudDistance(const Gesture& from, const Gesture& to) {
  constexpr float sharedGapWeight = 0.8f;
  float sum = 0;
  Vec2 previousGap;
  for (int i = 0; i < cloudSize; ++i) {
    const NearestPoint nearest = FindNearestPoint(to, from, i);
    const float sharedGap = Dot(nearest.gap, previousGap);  // the whole squared gap if both gaps are the same
    sum += nearest.distance - sharedGapWeight * sharedGap;
    previousGap = nearest.gap;
  }
  return sum;
}

static constexpr float maxGestureDistance = 1;  // anything further away is a scribble

// Returns the smallest distance of all samples that show another symbol, but at most the limit.
static float DistanceToOtherSymbols(const std::string& symbol, const std::vector<Gesture>& samples,
                                    const std::vector<float>& distances) {
  float distance = maxGestureDistance;
  for (size_t i = 0; i < samples.size(); ++i) {
    if (samples[i].name != symbol) distance = std::min(distance, distances[i]);
  }
  return distance;
}

GestureMatch FindNearest(const Gesture& drawing, const std::vector<Gesture>& samples) {
  if (drawing.cloud.empty() || samples.empty()) return {};

  std::vector<float> distances;  // one for each sample
  for (const Gesture& sample : samples) {
    distances.push_back(CloudDistance(drawing, sample) + CloudDistance(sample, drawing));
  }
  const auto smallestDistance = std::ranges::min_element(distances);
  if (*smallestDistance >= maxGestureDistance) return {};
  const std::string& symbol = samples[smallestDistance - distances.begin()].name;

  // The score is 1 if this distance is at most three quarters of the limit and of the distance to any other symbol.
  constexpr float clearFraction = 0.75f;
  const float otherDistance = DistanceToOtherSymbols(symbol, samples, distances);
  const float score = std::min(1.f, clearFraction * otherDistance / *smallestDistance);
  return {symbol, score};
}
