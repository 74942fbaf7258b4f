#include "engine/drawing/Mesh.h"

#include <algorithm>

namespace {

struct MeshEdge {
  uint32_t from, to;  // its ends, as numbered by WeldVertices; the inside of the mesh is on the left
  uint32_t fromVertex, toVertex;
  uint32_t triangle;
  bool outer = true;
};

// Gives each vertex a number that it shares with all others at the same position.
std::vector<uint32_t> WeldVertices(const std::vector<Vertex>& vertices) {
  std::vector<std::pair<uint64_t, uint32_t>> places(vertices.size());
  for (uint32_t i = 0; i < vertices.size(); i++) {
    auto cell = [](float v) { return uint32_t(int32_t(std::lround(std::clamp(v, -3e7f, 3e7f) * 64))); };
    places[i] = {uint64_t(cell(vertices[i].position.x)) << 32 | cell(vertices[i].position.y), i};
  }
  std::sort(places.begin(), places.end());
  std::vector<uint32_t> shared(vertices.size());
  for (size_t i = 0, first = 0; i < places.size(); i++) {
    if (places[i].first != places[first].first) first = i;
    shared[places[i].second] = places[first].second;
  }
  return shared;
}

std::vector<MeshEdge> MeshEdges(const Mesh& mesh, const std::vector<uint32_t>& shared) {
  std::vector<MeshEdge> edges;
  edges.reserve(mesh.triangles.size());
  for (uint32_t t = 0; t + 2 < mesh.triangles.size(); t += 3) {
    uint32_t v[3] = {mesh.triangles[t], mesh.triangles[t + 1], mesh.triangles[t + 2]};
    Vec2 a = mesh.vertices[v[0]].position, b = mesh.vertices[v[1]].position, c = mesh.vertices[v[2]].position;
    if (Cross(b - a, c - a) < 0) std::swap(v[1], v[2]);
    bool flat = shared[v[0]] == shared[v[1]] || shared[v[1]] == shared[v[2]] || shared[v[2]] == shared[v[0]];
    for (int i = 0; i < 3; i++) {
      uint32_t from = v[i], to = v[(i + 1) % 3];
      edges.push_back({shared[from], shared[to], from, to, t, !flat});
    }
  }
  return edges;
}

void KeepOuterEdges(std::vector<MeshEdge>& edges) {
  std::vector<std::pair<uint64_t, uint32_t>> sorted;
  sorted.reserve(edges.size());
  for (uint32_t i = 0; i < edges.size(); i++) {
    if (!edges[i].outer) continue;
    auto [low, high] = std::minmax(edges[i].from, edges[i].to);
    sorted.push_back({uint64_t(low) << 32 | high, i});
  }
  std::sort(sorted.begin(), sorted.end());
  for (size_t i = 1; i < sorted.size(); i++) {
    if (sorted[i].first == sorted[i - 1].first)
      edges[sorted[i].second].outer = edges[sorted[i - 1].second].outer = false;
  }
}

Rect MeshBounds(const std::vector<Vertex>& vertices) {
  if (vertices.empty()) return {};
  Vec2 low = vertices[0].position, high = low;
  for (auto& v : vertices) {
    low = {std::min(low.x, v.position.x), std::min(low.y, v.position.y)};
    high = {std::max(high.x, v.position.x), std::max(high.y, v.position.y)};
  }
  return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

}  // namespace

const MeshBoundary& Mesh::Boundary() const {
  if (boundary.builtIndexCount == triangles.size()) return boundary;
  boundary = {};
  boundary.builtIndexCount = triangles.size();
  boundary.bounds = MeshBounds(vertices);
  if (!smooth) {
    boundary.triangles = triangles;
    return boundary;
  }

  auto shared = WeldVertices(vertices);
  auto edges = MeshEdges(*this, shared);
  KeepOuterEdges(edges);

  constexpr uint32_t none = UINT32_MAX;
  std::vector<uint32_t> before(vertices.size(), none), after(vertices.size(), none), outer(vertices.size(), none);
  for (auto& edge : edges) {
    if (!edge.outer) continue;
    after[edge.from] = edge.to;
    before[edge.to] = edge.from;
  }
  auto corner = [&](uint32_t vertex, uint32_t triangle) {
    uint32_t place = shared[vertex];
    if (outer[vertex] == none) {
      outer[vertex] = uint32_t(vertices.size() + boundary.corners.size());
      boundary.corners.push_back({vertex, before[place] == none ? place : before[place],
                                  after[place] == none ? place : after[place], triangle});
    }
    return outer[vertex];
  };
  // A triangle may touch the rim with only one vertex. That vertex is added to `corners`, too, because it has to move
  // with the rim.
  for (uint32_t t = 0; t + 2 < triangles.size(); t += 3) {
    boundary.triangles.insert(boundary.triangles.end(), triangles.begin() + t, triangles.begin() + t + 3);
    for (uint32_t i = t; i < t + 3; i++) {
      if (after[shared[triangles[i]]] != none) corner(triangles[i], t);
      if (!edges[i].outer) continue;
      uint32_t a = edges[i].fromVertex, b = edges[i].toVertex;
      uint32_t outerA = corner(a, t), outerB = corner(b, t);
      boundary.triangles.insert(boundary.triangles.end(), {a, b, outerB, a, outerB, outerA});
    }
  }
  return boundary;
}
