#include "ui/keys/PointCloud.h"

#include <limits>

#include "core/helpers/StringExtensions.h"

static constexpr int cloudSize = 32;

// --- A drawing as a cloud

float LengthOfStrokes(const std::vector<GesturePoint>& points) {
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i)
    if (points[i].strokeId == points[i - 1].strokeId) length += Distance(points[i].place, points[i - 1].place);
  return length;
}

// Returns points at equal distances along the strokes.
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
  while (cloud.size() < cloudSize) cloud.push_back(points.back().place);  // rounding may have skipped the last one
  return cloud;
}

// Centres the cloud and removes its slant, because everyone's handwriting slants differently.
static void Deskew(std::vector<Vec2>& cloud) {
  Vec2 sum;
  for (Vec2 point : cloud) sum += point;
  float across = 0, along = 0;
  for (Vec2& point : cloud) {
    point -= sum / cloudSize;
    across += point.x * point.y;
    along += point.y * point.y;
  }
  constexpr float maxLean = 0.8f;  // a horizontal line mustn't turn into a 1
  const float lean = along > 0 ? std::clamp(across / along, -maxLean, maxLean) : 0;
  for (Vec2& point : cloud) point.x -= lean * point.y;
}

// Scales the cloud to a size of 1. Narrow or flat shapes are stretched halfway to a square.
static void Scale(std::vector<Vec2>& cloud) {
  if (cloud.empty()) return;
  Vec2 low = cloud[0], high = cloud[0];
  for (Vec2 point : cloud) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  const Vec2 box = high - low;
  const float size = std::max(box.x, box.y), narrowest = size / 4;  // limits how much a 1's wobbles are magnified
  const float width = std::sqrt(size * std::max(box.x, narrowest)),
              height = std::sqrt(size * std::max(box.y, narrowest));
  for (Vec2& point : cloud) point = {point.x / width, point.y / height};
}

// Returns the direction of the line at each point, from the previous point to the next one. It's wrong for the two
// points between strokes, but that hardly matters.
static std::vector<Vec2> DirectionsAlong(const std::vector<Vec2>& cloud) {
  std::vector<Vec2> ways;
  for (size_t i = 0; i < cloud.size(); ++i)
    ways.push_back((cloud[std::min(i + 1, cloud.size() - 1)] - cloud[std::max<size_t>(i, 1) - 1]).Normalised());
  return ways;
}

Gesture::Gesture(const std::vector<GesturePoint>& points, std::string name)
    : name(std::move(name)), cloud(Resample(points)) {
  Deskew(cloud);
  Scale(cloud);
  ways = DirectionsAlong(cloud);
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

// Adds up the squared distances from the points of one cloud to the nearest points of the other.
static float CloudDistance(const Gesture& from, const Gesture& to) {
  constexpr float ofTurn = 0.08f;  // a line at right angles to the other one counts like a gap of 0.28
  // A gap counts less if the previous point has the same one, because that part of the line is only displaced.
  constexpr float ofShared = 0.8f;
  float sum = 0;
  Vec2 gapBefore;
  for (int i = 0; i < cloudSize; ++i) {
    float smallest = std::numeric_limits<float>::max();
    Vec2 smallestGap;
    for (int j = 0; j < cloudSize; ++j) {
      const Vec2 gap = from.cloud[i] - to.cloud[j];
      const float turn = Cross(from.ways[i], to.ways[j]);
      const float distance = Dot(gap, gap) + ofTurn * turn * turn;
      if (distance >= smallest) continue;
      smallest = distance;
      smallestGap = gap;
    }
    sum += smallest - ofShared * Dot(smallestGap, gapBefore);
    gapBefore = smallestGap;
  }
  return sum;
}

GestureMatch FindNearest(const Gesture& drawing, const std::vector<Gesture>& samples) {
  if (drawing.cloud.empty()) return {};
  constexpr float farthest = 1;  // anything further away is a scribble
  const Gesture* nearest = nullptr;
  float smallest = farthest, next = farthest;  // `next` is the distance of the nearest other symbol
  for (const Gesture& sample : samples) {
    const float distance = CloudDistance(drawing, sample) + CloudDistance(sample, drawing);
    const bool isSame = nearest && sample.name == nearest->name;
    if (distance < smallest) {
      if (!isSame) next = smallest;
      smallest = distance;
      nearest = &sample;
    } else if (!isSame) {
      next = std::min(next, distance);
    }
  }
  return nearest ? GestureMatch{nearest->name, std::min(1.f, 0.75f * next / smallest)} : GestureMatch{};
}
