#include "engine/drawing/TriangleLayer.h"

#include <algorithm>
#include <array>

void TriangleLayer::Clear() {
  vertices.clear();
  triangles.clear();
  runs.clear();
  bounds = {};
}

void TriangleLayer::AddRun(SDL_Texture* texture) {
  runs.push_back({texture, uint32_t(vertices.size()), uint32_t(triangles.size())});
}

void TriangleLayer::ContinueOrAddRun(SDL_Texture* texture) {
  if (runs.empty() || runs.back().texture != texture) AddRun(texture);
}

void TriangleLayer::AddTriangles(std::span<const uint32_t> corners, uint32_t firstVertex) {
  const uint32_t firstInRun = firstVertex - runs.back().firstVertex;
  const size_t firstCorner = triangles.size();
  triangles.resize(firstCorner + corners.size());
  for (size_t i = 0; i < corners.size(); i++) triangles[firstCorner + i] = corners[i] + firstInRun;
}

void TriangleLayer::MoveSoftEdgesToNewRun(SDL_Texture* newRunTexture) {
  Run& run = runs.back();
  // The shape has only opaque colours, so any others belong to its soft edges, or to those of a mask.
  auto isOpaque = [&](uint32_t corner) { return vertices[run.firstVertex + corner].color.a == 255; };

  // Sort the triangles in place: first the opaque ones, then the soft ones.
  std::vector<uint32_t> softTriangles;
  size_t opaqueEnd = run.firstTriangle;
  for (size_t i = run.firstTriangle; i < triangles.size(); i += 3) {
    const std::array<uint32_t, 3> corners = {triangles[i], triangles[i + 1], triangles[i + 2]};
    if (std::ranges::all_of(corners, isOpaque)) {
      std::ranges::copy(corners, triangles.begin() + long(opaqueEnd));
      opaqueEnd += corners.size();
    } else {
      softTriangles.insert(softTriangles.end(), corners.begin(), corners.end());
    }
  }
  std::ranges::copy(softTriangles, triangles.begin() + long(opaqueEnd));

  run.isOpaque = true;
  runs.push_back({newRunTexture, run.firstVertex, uint32_t(opaqueEnd)});  // uses the same vertices
}
