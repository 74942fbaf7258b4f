// Builds meshes of lines as one band without overlaps, so that translucent colours stay even.
#include <cmath>
#include <optional>

#include "engine/drawing/graphics/Shapes.h"

namespace {

constexpr float linesPi = std::numbers::pi_v<float>;
constexpr float slightTurn = 0.35f;  // in radians; below this, a pointed joint looks like a round one

struct LinePoint {
  Vec2 position;
  float along;  // length of the line up to here
};

std::vector<LinePoint> DistinctPoints(std::span<const Vec2> points) {
  std::vector<LinePoint> distinct;
  for (Vec2 point : points) {
    if (distinct.empty()) {
      distinct.push_back({point, 0});
      continue;
    }
    const LinePoint last = distinct.back();
    const float step = Distance(last.position, point);
    if (step > 0.01f) distinct.push_back({point, last.along + step});
  }
  return distinct;
}

// Returns the point between `first` and `last` that is farthest from the straight line between these two. Returns
// nothing if all of them are within the tolerance.
std::optional<size_t> FarthestPoint(const std::vector<LinePoint>& line, size_t first, size_t last, float tolerance) {
  const Vec2 start = line[first].position;
  const Vec2 direction = line[last].position - start;
  const float squaredLength = Dot(direction, direction);
  std::optional<size_t> farthest;
  float maxDistance = tolerance;

  for (size_t i = first + 1; i < last; i++) {
    const Vec2 position = line[i].position;
    const float projection = Dot(position - start, direction);
    const float fraction = squaredLength > 0 ? std::clamp(projection / squaredLength, 0.f, 1.f) : 0;
    const float distance = Distance(position, start + direction * fraction);
    if (distance <= maxDistance) continue;
    maxDistance = distance;
    farthest = i;
  }
  return farthest;
}

// Leaves out points that make no visible difference. A line drawn with a finger has several times as many as it needs.
std::vector<LinePoint> SimplifyLine(const std::vector<LinePoint>& line, float tolerance) {
  std::vector<bool> isNeeded(line.size(), false);
  isNeeded.front() = true;
  isNeeded.back() = true;
  std::vector<std::pair<size_t, size_t>> sections = {{0, line.size() - 1}};
  while (!sections.empty()) {
    const auto [first, last] = sections.back();
    sections.pop_back();
    const std::optional<size_t> corner = FarthestPoint(line, first, last, tolerance);
    if (!corner) continue;
    isNeeded[*corner] = true;
    sections.push_back({first, *corner});
    sections.push_back({*corner, last});
  }

  std::vector<LinePoint> kept;
  for (size_t i = 0; i < line.size(); i++) {
    if (isNeeded[i]) kept.push_back(line[i]);
  }
  return kept;
}

// Returns the point at this distance from the start of the line. It must be between the two given points.
LinePoint PointBetween(const LinePoint& start, const LinePoint& end, float along) {
  const float fraction = (along - start.along) / (end.along - start.along);
  return {Lerp(start.position, end.position, fraction), along};
}

// Returns the part of a line between two distances from its start.
std::vector<LinePoint> LinePart(const std::vector<LinePoint>& line, float from, float to) {
  std::vector<LinePoint> part;
  for (size_t i = 0; i + 1 < line.size(); i++) {
    const LinePoint& start = line[i];
    const LinePoint& end = line[i + 1];
    if (end.along <= from || start.along >= to) continue;
    if (part.empty()) part.push_back(PointBetween(start, end, std::max(from, start.along)));
    part.push_back(PointBetween(start, end, std::min(to, end.along)));
  }
  return part;
}

// Returns the point at this distance from the start of the line.
LinePoint PointOnLine(const std::vector<LinePoint>& line, float along) {
  if (along <= 0) return line.front();
  size_t end = 1;  // of the segment that contains the point
  while (end + 1 < line.size() && line[end].along < along) end++;
  return PointBetween(line[end - 1], line[end], std::min(along, line[end].along));
}

Vec2 LeftOf(Vec2 direction) { return {-direction.y, direction.x}; }
float AngleOf(Vec2 direction) { return std::atan2(direction.y, direction.x); }

class LineBand {
 public:
  LineBand(Mesh& mesh, const LineStyle& style, float length) : mesh(mesh), style(style), length(length) {}

  void Add(const std::vector<LinePoint>& line) {
    if (line.size() < 2) return;
    const LinePoint& first = line.front();
    const Vec2 startToLeft = LeftOf((line[1].position - first.position).Normalised());
    Sides sides = AddSides(first, startToLeft * HalfWidth(first));
    if (style.roundEnds) AddHalfCircle(first, sides.left, sides.right, AngleOf(startToLeft));

    for (size_t i = 1; i + 1 < line.size(); i++) {
      const Turn turn = TurnAt(line[i - 1], line[i], line[i + 1]);
      sides = AddJoint(line[i], turn, sides);
    }

    const LinePoint& last = line.back();
    const Vec2 endToLeft = LeftOf((last.position - line[line.size() - 2].position).Normalised());
    const Sides end = AddSides(last, endToLeft * HalfWidth(last));
    AddQuad(sides, end);
    if (style.roundEnds) AddHalfCircle(last, end.right, end.left, AngleOf(-endToLeft));
  }

  void AddDot(const LinePoint& point) {
    AddCircle(mesh, point.position, HalfWidth(point), style.segments * 2, ColorAt(point));
  }

 private:
  // The vertices on both sides of a point of the line.
  struct Sides {
    uint32_t left, right;
  };

  float FractionAlong(const LinePoint& point) const { return length > 0 ? point.along / length : 0; }
  float HalfWidth(const LinePoint& point) const {
    return Lerp(style.startWidth, style.endWidth, FractionAlong(point)) / 2;
  }
  Color32 ColorAt(const LinePoint& point) const { return Lerp(style.startColor, style.endColor, FractionAlong(point)); }

  // `across` is the position in the picture, from 0 on the left of the line to 1 on its right.
  uint32_t AddVertex(const LinePoint& point, Vec2 offset, float across) {
    const float along = style.repeat > 0 ? point.along / style.repeat : FractionAlong(point);
    return mesh.AddVertex(point.position + offset, ColorAt(point), {across, along});
  }
  Sides AddSides(const LinePoint& point, Vec2 toLeft) {
    const uint32_t left = AddVertex(point, toLeft, 0);
    const uint32_t right = AddVertex(point, -toLeft, 1);
    return {left, right};
  }
  void AddQuad(Sides from, Sides to) {
    mesh.AddTriangle(from.left, from.right, to.right);
    mesh.AddTriangle(from.left, to.right, to.left);
  }

  // A curve from one vertex to another. Its centre is a point of the line, and its radius half the line's width there.
  struct Arc {
    uint32_t from, to;
    float startAngle, sweep;  // in radians; a positive sweep is counter-clockwise
  };

  // Rounds off an end of the line, counter-clockwise from one of its sides to the other.
  void AddHalfCircle(const LinePoint& point, uint32_t from, uint32_t to, float startAngle) {
    constexpr float middleOfPicture = 0.5f;
    AddFan(point, from, {from, to, startAngle, linesPi}, middleOfPicture);
  }

  // Fills an arc around `point` with triangles that all have the corner `centre`, which may be the arc's first vertex.
  void AddFan(const LinePoint& point, uint32_t centre, const Arc& arc, float across) {
    const int steps = std::max(1, int(std::ceil(style.segments * std::abs(arc.sweep) / linesPi)));
    uint32_t last = arc.from;
    for (int i = 1; i < steps; i++) {
      const float nextAngle = arc.startAngle + arc.sweep * i / steps;
      const Vec2 offset = Vec2(std::cos(nextAngle), std::sin(nextAngle)) * HalfWidth(point);
      const uint32_t next = AddVertex(point, offset, across);
      if (last != centre) mesh.AddTriangle(centre, last, next);
      last = next;
    }
    if (last != centre) mesh.AddTriangle(centre, last, arc.to);
  }

  struct Turn {
    Vec2 in, out;  // directions of the segments before and after it
    float angle;   // positive to the left
    // How far the inside of the turn cuts into both segments. For a full U-turn, it would be infinitely far.
    float cutLength;
    float maxCutLength;  // the length of the shorter segment
  };

  Turn TurnAt(const LinePoint& before, const LinePoint& point, const LinePoint& after) const {
    const Vec2 in = (point.position - before.position).Normalised();
    const Vec2 out = (after.position - point.position).Normalised();
    const float angle = std::atan2(Cross(in, out), Dot(in, out));
    const float cutLength = HalfWidth(point) * std::tan(std::min(std::abs(angle), 3.1f) / 2);
    const float maxCutLength = std::min(point.along - before.along, after.along - point.along);
    return {in, out, angle, cutLength, maxCutLength};
  }

  // Connects the segment that ends at `sides` to the next one. Returns the sides at which that one starts.
  Sides AddJoint(const LinePoint& point, const Turn& turn, Sides sides) {
    const bool canBePointed = std::abs(turn.angle) < slightTurn && turn.cutLength <= turn.maxCutLength;
    return canBePointed ? AddPointedJoint(point, turn, sides) : AddRoundJoint(point, turn, sides);
  }

  // Extends both sides of the segments until they meet.
  Sides AddPointedJoint(const LinePoint& point, const Turn& turn, Sides sides) {
    const float halfWidth = HalfWidth(point);
    const Vec2 toLeft = LeftOf(turn.in) * halfWidth - turn.in * (halfWidth * std::tan(turn.angle / 2));
    const Sides joint = AddSides(point, toLeft);
    AddQuad(sides, joint);
    return joint;
  }

  // Rounds the outside of the turn. The inside has a single vertex.
  Sides AddRoundJoint(const LinePoint& point, const Turn& turn, Sides sides) {
    const bool turnsLeft = turn.angle > 0;
    const float insideOffset = turnsLeft ? HalfWidth(point) : -HalfWidth(point);  // to the left
    Vec2 toInside = LeftOf(turn.in) * insideOffset - turn.in * turn.cutLength;
    const bool cutsTooFar = turn.cutLength > turn.maxCutLength;
    if (cutsTooFar) toInside *= turn.maxCutLength / turn.cutLength;  // stay within the shorter segment
    const Vec2 toOutsideBefore = LeftOf(turn.in) * -insideOffset;
    const Vec2 toOutsideAfter = LeftOf(turn.out) * -insideOffset;

    // Positions in the picture, which has 0 on the left of the line and 1 on its right.
    const float innerAcross = turnsLeft ? 0 : 1;
    const float outerAcross = turnsLeft ? 1 : 0;
    const uint32_t inner = AddVertex(point, toInside, innerAcross);
    const uint32_t outerBefore = AddVertex(point, toOutsideBefore, outerAcross);
    const uint32_t outerAfter = AddVertex(point, toOutsideAfter, outerAcross);
    auto sidesOf = [&](uint32_t outer) { return turnsLeft ? Sides(inner, outer) : Sides(outer, inner); };
    AddQuad(sides, sidesOf(outerBefore));
    AddFan(point, inner, {outerBefore, outerAfter, AngleOf(toOutsideBefore), turn.angle}, outerAcross);
    return sidesOf(outerAfter);
  }

  Mesh& mesh;
  const LineStyle& style;
  float length;  // of the whole line, even if only its dashes are added
};

struct DashPattern {
  float dash, gap;  // their lengths; a dot has the length 0
};

DashPattern PatternOf(const LineStyle& style) {
  const float width = std::max({style.startWidth, style.endWidth, 0.1f});
  const bool isDotted = style.kind == LineKind::Dotted;
  const float defaultGap = isDotted ? 2 * width : width;
  const float gap = style.gap > 0 ? style.gap : defaultGap;
  if (isDotted) return {0, gap};
  return {style.dash > 0 ? style.dash : 2 * width, gap};
}

}  // namespace

void AddLine(Mesh& mesh, std::span<const Vec2> points, const LineStyle& style) {
  std::vector<LinePoint> line = DistinctPoints(points);
  if (line.size() < 2) return;
  line = SimplifyLine(line, style.tolerance);
  const float length = line.back().along;
  LineBand band(mesh, style, length);
  if (style.kind == LineKind::Solid) return band.Add(line);

  const auto [dash, gap] = PatternOf(style);
  constexpr float maxDashes = 10000;  // more would take too long
  const float step = std::max(dash + gap, length / maxDashes);
  for (float along = 0; along <= length; along += step) {
    if (style.kind == LineKind::Dotted) band.AddDot(PointOnLine(line, along));
    else band.Add(LinePart(line, along, std::min(along + dash, length)));
  }
}
