// Builds meshes of lines as one band without overlaps, so that translucent colours stay even.
#include <cmath>
#include <tuple>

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
  for (Vec2 p : points) {
    float step = distinct.empty() ? 0 : Distance(distinct.back().position, p);
    if (distinct.empty() || step > 0.01f) distinct.push_back({p, distinct.empty() ? 0 : distinct.back().along + step});
  }
  return distinct;
}

// Leaves out points that make no visible difference. A line drawn with a finger has several times as many as it needs.
std::vector<LinePoint> SimplifyLine(const std::vector<LinePoint>& line, float tolerance) {
  std::vector<bool> needed(line.size(), false);
  needed.front() = needed.back() = true;
  std::vector<std::pair<size_t, size_t>> parts = {{0, line.size() - 1}};
  while (!parts.empty()) {
    auto [first, last] = parts.back();
    parts.pop_back();
    Vec2 start = line[first].position, way = line[last].position - start;
    float length = Dot(way, way), farthest = tolerance;
    size_t corner = 0;
    for (size_t i = first + 1; i < last; i++) {
      float t = length > 0 ? std::clamp(Dot(line[i].position - start, way) / length, 0.f, 1.f) : 0;
      float distance = Distance(line[i].position, start + way * t);
      if (distance <= farthest) continue;
      farthest = distance;
      corner = i;
    }
    if (!corner) continue;
    needed[corner] = true;
    parts.push_back({first, corner});
    parts.push_back({corner, last});
  }
  std::vector<LinePoint> kept;
  for (size_t i = 0; i < line.size(); i++)
    if (needed[i]) kept.push_back(line[i]);
  return kept;
}

// Returns the part of a line between two distances from its start.
std::vector<LinePoint> LinePart(const std::vector<LinePoint>& line, float from, float to) {
  std::vector<LinePoint> part;
  auto at = [&](size_t i, float along) {
    float t = (along - line[i].along) / (line[i + 1].along - line[i].along);
    return LinePoint{Lerp(line[i].position, line[i + 1].position, t), along};
  };
  for (size_t i = 0; i + 1 < line.size(); i++) {
    if (line[i + 1].along <= from || line[i].along >= to) continue;
    if (part.empty()) part.push_back(at(i, std::max(from, line[i].along)));
    part.push_back(at(i, std::min(to, line[i + 1].along)));
  }
  return part;
}

class LineBand {
 public:
  LineBand(Mesh& mesh, const LineStyle& style, float total) : mesh(mesh), style(style), total(total) {}

  void Add(const std::vector<LinePoint>& line) {
    if (line.size() < 2) return;
    Vec2 ahead = (line[1].position - line[0].position).Normalised();
    auto [left, right] = Square(line[0], ahead);
    if (style.roundEnds) Arc(line[0], left, left, right, std::atan2(ahead.x, -ahead.y), linesPi, 0.5f);
    for (size_t i = 1; i + 1 < line.size(); i++)
      std::tie(left, right) = Joint(line[i - 1], line[i], line[i + 1], left, right);

    ahead = (line.back().position - line[line.size() - 2].position).Normalised();
    auto [endLeft, endRight] = Square(line.back(), ahead);
    Quad(left, right, endLeft, endRight);
    if (style.roundEnds) Arc(line.back(), endRight, endRight, endLeft, std::atan2(-ahead.x, ahead.y), linesPi, 0.5f);
  }

  void AddDot(const LinePoint& at) { AddCircle(mesh, at.position, HalfWidth(at), style.segments * 2, ColorAt(at)); }

 private:
  using Sides = std::pair<uint32_t, uint32_t>;

  float Part(const LinePoint& p) const { return total > 0 ? p.along / total : 0; }
  float HalfWidth(const LinePoint& p) const { return Lerp(style.startWidth, style.endWidth, Part(p)) / 2; }
  Color32 ColorAt(const LinePoint& p) const { return Lerp(style.startColor, style.endColor, Part(p)); }
  uint32_t Vertex(const LinePoint& p, Vec2 offset, float across) {
    float along = style.repeat > 0 ? p.along / style.repeat : Part(p);
    return mesh.AddVertex(p.position + offset, ColorAt(p), {across, along});
  }
  void Quad(uint32_t left, uint32_t right, uint32_t nextLeft, uint32_t nextRight) {
    mesh.AddTriangle(left, right, nextRight);
    mesh.AddTriangle(left, nextRight, nextLeft);
  }
  Sides Square(const LinePoint& p, Vec2 ahead) {
    Vec2 side = Vec2(-ahead.y, ahead.x) * HalfWidth(p);
    return {Vertex(p, side, 0), Vertex(p, -side, 1)};
  }

  // Adds a fan of triangles around `centre`, from one vertex to another, to round off a joint or an end.
  void Arc(const LinePoint& p, uint32_t centre, uint32_t from, uint32_t to, float startAngle, float angle,
           float across) {
    int steps = std::max(1, int(std::ceil(style.segments * std::abs(angle) / linesPi)));
    uint32_t last = from;
    for (int i = 1; i < steps; i++) {
      float a = startAngle + angle * i / steps;
      uint32_t next = Vertex(p, Vec2(std::cos(a), std::sin(a)) * HalfWidth(p), across);
      if (last != centre) mesh.AddTriangle(centre, last, next);
      last = next;
    }
    if (last != centre) mesh.AddTriangle(centre, last, to);
  }

  // Connects two segments. The joint is rounded on the outside of the turn, and has a single shared point on the
  // inside.
  Sides Joint(const LinePoint& before, const LinePoint& p, const LinePoint& after, uint32_t left, uint32_t right) {
    Vec2 in = (p.position - before.position).Normalised(), out = (after.position - p.position).Normalised();
    float turn = std::atan2(Cross(in, out), Dot(in, out)), half = HalfWidth(p);
    float back = half * std::tan(std::min(std::abs(turn), 3.1f) / 2);  // how far the inside cuts into both segments
    float room = std::min(p.along - before.along, after.along - p.along);
    if (std::abs(turn) < slightTurn && back <= room) {
      Vec2 across = Vec2(-in.y, in.x) * half - in * (half * std::tan(turn / 2));
      Sides sides = {Vertex(p, across, 0), Vertex(p, -across, 1)};
      Quad(left, right, sides.first, sides.second);
      return sides;
    }
    bool toLeft = turn > 0;
    Vec2 inner = (toLeft ? Vec2(-in.y, in.x) : Vec2(in.y, -in.x)) * half - in * back;
    if (back > room) inner *= room / back;

    float side = toLeft ? -1 : 1;  // the outside
    Vec2 first = Vec2(-in.y, in.x) * half * side, second = Vec2(-out.y, out.x) * half * side;
    uint32_t shared = Vertex(p, inner, toLeft ? 0 : 1);
    uint32_t outerFirst = Vertex(p, first, toLeft ? 1 : 0), outerSecond = Vertex(p, second, toLeft ? 1 : 0);
    if (toLeft) Quad(left, right, shared, outerFirst);
    else Quad(left, right, outerFirst, shared);
    Arc(p, shared, outerFirst, outerSecond, std::atan2(first.y, first.x), turn, toLeft ? 1 : 0);
    return toLeft ? Sides(shared, outerSecond) : Sides(outerSecond, shared);
  }

  Mesh& mesh;
  const LineStyle& style;
  float total;
};

}  // namespace

void AddLine(Mesh& mesh, std::span<const Vec2> points, const LineStyle& style) {
  auto line = DistinctPoints(points);
  if (line.size() < 2) return;
  line = SimplifyLine(line, style.tolerance);
  float total = line.back().along, width = std::max({style.startWidth, style.endWidth, 0.1f});
  LineBand band(mesh, style, total);
  if (style.kind == LineKind::Solid) return band.Add(line);

  bool dotted = style.kind == LineKind::Dotted;
  float dash = dotted ? 0 : style.dash > 0 ? style.dash : 2 * width;
  float gap = style.gap > 0 ? style.gap : dotted ? 2 * width : width;
  float step = std::max(dash + gap, total / 10000);
  for (float along = 0; along <= total; along += step) {
    if (!dotted) band.Add(LinePart(line, along, std::min(along + dash, total)));
    else if (along == 0) band.AddDot(line[0]);
    else if (auto part = LinePart(line, 0, along); !part.empty()) band.AddDot(part.back());
  }
}
