#include "engine/drawing/Mesh.h"

#include <algorithm>
#include <array>

namespace {

struct MeshEdge {
  uint32_t from, to;  // the triangle's own vertices, with the inside of the mesh on the left
  // The same, as numbered by WeldVertices, to find edges that triangles share.
  uint32_t weldedFrom, weldedTo;
  bool outer = true;
};

// A number to sort by, and the index of the vertex or edge it belongs to.
struct SortedIndex {
  uint64_t key;
  uint32_t index;
  auto operator<=>(const SortedIndex&) const = default;
};

// Returns the number of the position's cell in a fine grid. Vertices in the same cell count as one.
uint64_t GridCell(Vec2 position) {
  constexpr float cellsPerUnit = 64;
  constexpr float maxCoordinate = 3e7f;  // so that the cell's column and row fit into 32 bits
  auto cellAlong = [=](float coordinate) {
    const float clamped = std::clamp(coordinate, -maxCoordinate, maxCoordinate);
    return uint32_t(int32_t(std::lround(clamped * cellsPerUnit)));
  };
  return uint64_t(cellAlong(position.x)) << 32 | cellAlong(position.y);
}

// Gives each vertex a number that it shares with all others at the same position.
std::vector<uint32_t> WeldVertices(const std::vector<Vertex>& vertices) {
  std::vector<SortedIndex> byCell(vertices.size());
  for (uint32_t i = 0; i < vertices.size(); i++) byCell[i] = {GridCell(vertices[i].position), i};
  std::sort(byCell.begin(), byCell.end());

  std::vector<uint32_t> weldedVertices(vertices.size());
  size_t firstInCell = 0;
  for (size_t i = 0; i < byCell.size(); i++) {
    if (byCell[i].key != byCell[firstInCell].key) firstInCell = i;
    weldedVertices[byCell[i].index] = byCell[firstInCell].index;
  }
  return weldedVertices;
}

// Returns the vertices of the triangle that begins at this index in `Mesh::triangles`.
std::array<uint32_t, 3> CornersCounterClockwise(const Mesh& mesh, uint32_t firstCorner) {
  const uint32_t a = mesh.triangles[firstCorner];
  const uint32_t b = mesh.triangles[firstCorner + 1];
  const uint32_t c = mesh.triangles[firstCorner + 2];
  const Vec2 ab = mesh.vertices[b].position - mesh.vertices[a].position;
  const Vec2 ac = mesh.vertices[c].position - mesh.vertices[a].position;
  const bool isClockwise = Cross(ab, ac) < 0;
  if (isClockwise) return {a, c, b};
  return {a, b, c};
}

// Returns three edges for each triangle, counter-clockwise: the first three belong to the first triangle, and so on.
std::vector<MeshEdge> MeshEdges(const Mesh& mesh, const std::vector<uint32_t>& weldedVertices) {
  std::vector<MeshEdge> edges;
  edges.reserve(mesh.triangles.size());
  for (uint32_t t = 0; t + 2 < mesh.triangles.size(); t += 3) {
    const std::array<uint32_t, 3> corners = CornersCounterClockwise(mesh, t);
    const uint32_t a = weldedVertices[corners[0]];
    const uint32_t b = weldedVertices[corners[1]];
    const uint32_t c = weldedVertices[corners[2]];
    // A triangle with two corners at the same position covers nothing, so it has no outer edges.
    const bool isFlat = a == b || b == c || c == a;
    edges.push_back({.from = corners[0], .to = corners[1], .weldedFrom = a, .weldedTo = b, .outer = !isFlat});
    edges.push_back({.from = corners[1], .to = corners[2], .weldedFrom = b, .weldedTo = c, .outer = !isFlat});
    edges.push_back({.from = corners[2], .to = corners[0], .weldedFrom = c, .weldedTo = a, .outer = !isFlat});
  }
  return edges;
}

// Clears `outer` for edges that several triangles share.
void MarkSharedEdges(std::vector<MeshEdge>& edges) {
  std::vector<SortedIndex> byEnds;
  byEnds.reserve(edges.size());
  for (uint32_t i = 0; i < edges.size(); i++) {
    if (!edges[i].outer) continue;
    const auto [low, high] = std::minmax(edges[i].weldedFrom, edges[i].weldedTo);
    byEnds.push_back({uint64_t(low) << 32 | high, i});
  }
  std::sort(byEnds.begin(), byEnds.end());

  for (size_t i = 1; i < byEnds.size(); i++) {
    const bool isShared = byEnds[i].key == byEnds[i - 1].key;
    if (!isShared) continue;
    edges[byEnds[i].index].outer = false;
    edges[byEnds[i - 1].index].outer = false;
  }
}

// The neighbours of a vertex along the rim, as numbered by WeldVertices. A vertex inside the mesh is its own neighbour.
// Where two rims meet at one vertex, it only has the neighbours from the last edges.
struct RimNeighbours {
  uint32_t before, after;
};

std::vector<RimNeighbours> FindRimNeighbours(const std::vector<MeshEdge>& edges, size_t vertexCount) {
  std::vector<RimNeighbours> neighbours(vertexCount);
  for (uint32_t i = 0; i < vertexCount; i++) neighbours[i] = {i, i};
  for (const MeshEdge& edge : edges) {
    if (!edge.outer) continue;
    neighbours[edge.weldedFrom].after = edge.weldedTo;
    neighbours[edge.weldedTo].before = edge.weldedFrom;
  }
  return neighbours;
}

// Returns a corner for each vertex on the rim.
std::vector<MeshBoundary::Corner> FindCorners(const Mesh& mesh, const std::vector<uint32_t>& weldedVertices,
                                              const std::vector<MeshEdge>& edges) {
  const std::vector<RimNeighbours> neighbours = FindRimNeighbours(edges, mesh.vertices.size());
  std::vector<MeshBoundary::Corner> corners;
  std::vector<bool> isCorner(mesh.vertices.size());
  auto addOnce = [&](uint32_t vertex, uint32_t triangle) {
    if (isCorner[vertex]) return;
    isCorner[vertex] = true;
    const auto [before, after] = neighbours[weldedVertices[vertex]];
    corners.push_back({vertex, before, after, triangle});
  };
  auto hasNextOnRim = [&](uint32_t vertex) {
    const uint32_t welded = weldedVertices[vertex];
    return neighbours[welded].after != welded;
  };

  for (uint32_t i = 0; i < edges.size(); i++) {
    const uint32_t triangle = i - i % 3;
    // A triangle may touch the rim with a single vertex, which then has to move with the rim, too.
    const uint32_t vertex = mesh.triangles[i];
    if (hasNextOnRim(vertex)) addOnce(vertex, triangle);

    if (!edges[i].outer) continue;
    // If two triangles share an edge, but are on the same side of it, the rim ends there, at a vertex without a next
    // one.
    addOnce(edges[i].from, triangle);
    addOnce(edges[i].to, triangle);
  }
  return corners;
}

// Returns the index of the outer point for each vertex on the rim. The values of all other vertices have no meaning.
std::vector<uint32_t> OuterPoints(const std::vector<MeshBoundary::Corner>& corners, size_t vertexCount) {
  std::vector<uint32_t> outerPoints(vertexCount);
  for (size_t i = 0; i < corners.size(); i++) outerPoints[corners[i].vertex] = uint32_t(vertexCount + i);
  return outerPoints;
}

// Fills in the corners of the rim, and the triangles with the fringe along each outer edge.
void AddCornersAndFringe(const Mesh& mesh, MeshBoundary& boundary) {
  const std::vector<uint32_t> weldedVertices = WeldVertices(mesh.vertices);
  std::vector<MeshEdge> edges = MeshEdges(mesh, weldedVertices);
  MarkSharedEdges(edges);
  boundary.corners = FindCorners(mesh, weldedVertices, edges);
  const std::vector<uint32_t> outerPoints = OuterPoints(boundary.corners, mesh.vertices.size());

  for (uint32_t t = 0; t + 2 < mesh.triangles.size(); t += 3) {
    const auto triangle = mesh.triangles.begin() + t;
    boundary.triangles.insert(boundary.triangles.end(), triangle, triangle + 3);
    for (const MeshEdge& edge : std::span(edges).subspan(t, 3)) {
      if (!edge.outer) continue;
      const uint32_t a = edge.from;
      const uint32_t b = edge.to;
      boundary.triangles.insert(boundary.triangles.end(), {a, b, outerPoints[b], a, outerPoints[b], outerPoints[a]});
    }
  }
}

}  // namespace

Rect BoundsOf(std::span<const Vertex> vertices) {
  if (vertices.empty()) return {};
  Vec2 low = vertices[0].position;
  Vec2 high = low;
  for (const Vertex& vertex : vertices) {
    low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
    high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
  }
  return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

const MeshBoundary& Mesh::Boundary() const {
  if (boundary.builtIndexCount == triangles.size()) return boundary;

  boundary = {};
  boundary.builtIndexCount = triangles.size();
  boundary.bounds = BoundsOf(vertices);
  if (smooth) AddCornersAndFringe(*this, boundary);
  else boundary.triangles = triangles;
  return boundary;
}
