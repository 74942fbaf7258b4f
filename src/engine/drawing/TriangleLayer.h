// The triangles for the screen or for one faded group, in pixels, y down, as SDL expects them.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/Mesh.h"

struct SDL_Texture;

struct TriangleLayer {
  // The triangles of one driver call.
  struct Run {
    SDL_Texture* texture;  // null for large plain shapes
    uint32_t firstVertex, firstTriangle;
    bool isOpaque = false;  // drawn without blending
  };

  std::vector<Vertex> vertices;
  std::vector<uint32_t> triangles;  // indices relative to their run's first vertex
  std::vector<Run> runs;
  Rect bounds;
  float opacity = 1;

  void Clear();
  SDL_Texture* LastTexture() const { return runs.empty() ? nullptr : runs.back().texture; }

  void AddRun(SDL_Texture* texture);
  void ContinueOrAddRun(SDL_Texture* texture);  // makes sure that the next triangles are drawn with this texture
  // Adds triangles to the last run. Their corners are relative to `firstVertex`.
  void AddTriangles(std::span<const uint32_t> corners, uint32_t firstVertex);
  // Moves the soft edges of an opaque shape, the only one in the last run, to a new run, so that the rest can be drawn
  // without blending. The next shapes can join the new run.
  void MoveSoftEdgesToNewRun(SDL_Texture* newRunTexture);

  // Calls `visit` with each run, its triangles, and a range of vertices that contains theirs.
  void ForEachRun(auto visit) const {
    for (size_t i = 0; i < runs.size(); i++) {
      const Run& run = runs[i];
      const bool isLast = i + 1 == runs.size();
      // An opaque run shares its vertices with the run of its soft edges, which comes next.
      const size_t endVertex = isLast || run.isOpaque ? vertices.size() : runs[i + 1].firstVertex;
      const size_t endTriangle = isLast ? triangles.size() : runs[i + 1].firstTriangle;
      visit(run, std::span(vertices).subspan(run.firstVertex, endVertex - run.firstVertex),
            std::span(triangles).subspan(run.firstTriangle, endTriangle - run.firstTriangle));
    }
  }
};
