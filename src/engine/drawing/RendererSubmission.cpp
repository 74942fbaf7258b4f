// The renderer's last step: passes the triangles to the driver. Without a GPU, only redraws the parts of the screen
// that have changed since the last frame, for example when a button pulses.
#include <SDL.h>

#include <bit>
#include <ranges>
#include <utility>

#include "engine/drawing/Blending.h"
#include "engine/drawing/Renderer.h"

// Redraw only the changed parts up to this share of the screen. Above it, selecting the triangles for each part costs
// more than it saves.
static constexpr float maxPartialRedrawShare = 0.8f;

void Renderer::End() {
  UpdateTextureFiltering();
  if (window.PreservesBackBuffer()) redrawnAreas = FindChangedAreas();
  float changed = 0;
  for (const Rect& area : redrawnAreas) changed += area.width * area.height;
  if (!window.PreservesBackBuffer() || forceSharp || changed > maxPartialRedrawShare * size.x * size.y)
    redrawnAreas = {{0, 0, size.x, size.y}};
  DrawIntoOffscreenTextures();
  DrawLayers(nullptr, {0}, background.WithAlpha(1));
  SDL_RenderSetClipRect(window.Driver(), nullptr);
  FreeOldTextures();
  FreeUnusedOffscreenTextures();
}

void Renderer::ForEachRun(const Layer& layer, auto visit) {
  for (size_t i = 0; i < layer.runs.size(); i++) {
    const Run& run = layer.runs[i];
    const bool last = i + 1 == layer.runs.size();
    const size_t endVertex = last || run.isOpaque ? layer.vertices.size() : layer.runs[i + 1].firstVertex;
    const size_t endTriangle = last ? layer.triangles.size() : layer.runs[i + 1].firstTriangle;
    visit(run, std::span(layer.vertices).subspan(run.firstVertex, endVertex - run.firstVertex),
          std::span(layer.triangles).subspan(run.firstTriangle, endTriangle - run.firstTriangle));
  }
}

std::vector<Rect> Renderer::FindChangedAreas() {
  changes.Begin(size, pixelChanges << 32 | std::bit_cast<uint32_t>(Color32(background)));
  for (const Layer& layer : std::span(layers).first(layerCount)) {
    ForEachRun(layer, [&](const Run& run, std::span<const Vertex> vertices, std::span<const uint32_t> corners) {
      for (size_t i = 0; i + 2 < corners.size(); i += 3)
        changes.Add(vertices[corners[i]], vertices[corners[i + 1]], vertices[corners[i + 2]], run.texture);
    });
  }
  return changes.End();
}

// Keeps the first sheet of each depth, because the next fade will need it soon, and without a GPU, making a new one
// takes as long as a frame.
void Renderer::FreeUnusedOffscreenTextures() {
  for (auto& depth : offscreenTextures)
    for (OffscreenTexture& sheet : depth | std::views::drop(1))
      if (sheet.layers.empty() && sheet.texture) SDL_DestroyTexture(std::exchange(sheet.texture, nullptr));
}

void Renderer::DrawIntoOffscreenTextures() {
  for (size_t depth = offscreenTextures.size(); depth-- > 0;)  // the innermost groups first
    for (const OffscreenTexture& sheet : offscreenTextures[depth])
      if (!sheet.layers.empty() && sheet.texture) DrawLayers(sheet.texture, sheet.layers, Color(0, 0, 0, 0));
}

void Renderer::DrawLayers(SDL_Texture* target, const std::vector<size_t>& layerIndices, Color32 clearColor) {
  SDL_Renderer* driver = window.Driver();
  SDL_SetRenderTarget(driver, target);
  SDL_SetRenderDrawColor(driver, clearColor.r, clearColor.g, clearColor.b, clearColor.a);
  for (const Rect& area : redrawnAreas) {
    const bool isPart = area.width < size.x || area.height < size.y;
    const SDL_Rect part = {int(area.x), int(area.y), int(area.width), int(area.height)};
    SDL_RenderSetClipRect(driver, isPart ? &part : nullptr);
    SDL_SetRenderDrawBlendMode(driver, SDL_BLENDMODE_NONE);
    isPart ? SDL_RenderFillRect(driver, &part) : SDL_RenderClear(driver);
    for (size_t layer : layerIndices) {
      ForEachRun(layers[layer], [&](const Run& run, std::span<const Vertex> vertices, std::span<const uint32_t> all) {
        SubmitRun(run, vertices, isPart ? Within(area, vertices, all) : all);
      });
    }
  }
}

std::span<const uint32_t> Renderer::Within(const Rect& area, std::span<const Vertex> vertices,
                                           std::span<const uint32_t> corners) {
  cornersWithin.clear();
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    const Rect box = TriangleBounds(vertices[corners[i]], vertices[corners[i + 1]], vertices[corners[i + 2]]);
    if (box.x < area.Right() && box.Right() > area.x && box.y < area.Top() && box.Top() > area.y)
      cornersWithin.insert(cornersWithin.end(), {corners[i], corners[i + 1], corners[i + 2]});
  }
  return cornersWithin;
}

void Renderer::SubmitRun(const Run& run, std::span<const Vertex> vertices, std::span<const uint32_t> triangles) {
  if (triangles.empty()) return;
  static_assert(sizeof(Color32) == sizeof(SDL_Color) && sizeof(Vec2) == 2 * sizeof(float));
  const SDL_BlendMode blending = run.isOpaque ? SDL_BLENDMODE_NONE : PremultipliedBlending();
  run.texture ? SDL_SetTextureBlendMode(run.texture, blending) : SDL_SetRenderDrawBlendMode(window.Driver(), blending);
  SDL_RenderGeometryRaw(window.Driver(), run.texture, &vertices[0].position.x, sizeof(Vertex),
                        reinterpret_cast<const SDL_Color*>(&vertices[0].color), sizeof(Vertex), &vertices[0].uv.x,
                        sizeof(Vertex), int(vertices.size()), triangles.data(), int(triangles.size()),
                        sizeof(uint32_t));
}
