// The renderer's last step: the triangles go to the driver. Where little has changed, as when only a button pulses,
// the picture before is kept and only that part of it is drawn again.
#include <SDL.h>

#include <bit>

#include "engine/drawing/Renderer.h"

namespace {
constexpr float largestShareToMend =
    0.5f;  // of the screen: beyond it, copying the kept picture costs more than it saves
}

void Renderer::End() {
  drawCalls = 0;
  const Rect screen(0, 0, size.x, size.y), changed = FindChangedArea();
  const bool mends =
      !allSharp && changed.width * changed.height <= largestShareToMend * size.x * size.y && KeptPicture();
  drawnArea = mends && keptIsCurrent ? changed : screen;
  keptIsCurrent = mends;
  if (drawnArea.width > 0) {
    DrawSheets();
    DrawLayers(mends ? kept : nullptr, {0}, background.WithAlpha(1));
  }
  SDL_SetRenderTarget(window.Driver(), nullptr);
  if (mends) SDL_RenderCopy(window.Driver(), kept, nullptr, nullptr);
  ForgetOldTextures();
}

void Renderer::ForEachRun(const Layer& layer, auto visit) {
  for (size_t i = 0; i < layer.runs.size(); i++) {
    const Run& run = layer.runs[i];
    const bool last = i + 1 == layer.runs.size();
    const size_t endVertex = last ? layer.vertices.size() : layer.runs[i + 1].firstVertex;
    const size_t endTriangle = last ? layer.triangles.size() : layer.runs[i + 1].firstTriangle;
    visit(run.texture, std::span(layer.vertices).subspan(run.firstVertex, endVertex - run.firstVertex),
          std::span(layer.triangles).subspan(run.firstTriangle, endTriangle - run.firstTriangle));
  }
}

Rect Renderer::FindChangedArea() {
  changes.Begin(size, pixelChanges << 32 | std::bit_cast<uint32_t>(Color32(background)));
  for (const Layer& layer : std::span(layers).first(layerCount)) {
    ForEachRun(layer, [&](SDL_Texture* texture, std::span<const Vertex> vertices, std::span<const uint32_t> corners) {
      for (size_t i = 0; i + 2 < corners.size(); i += 3)
        changes.Add(vertices[corners[i]], vertices[corners[i + 1]], vertices[corners[i + 2]], texture);
    });
  }
  return changes.End();
}

SDL_Texture* Renderer::KeptPicture() {
  if (kept) return kept;
  keptIsCurrent = false;
  kept = SDL_CreateTexture(window.Driver(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, int(size.x), int(size.y));
  if (kept) SDL_SetTextureScaleMode(kept, SDL_ScaleModeNearest);
  return kept;
}

void Renderer::DrawSheets() {
  for (size_t depth = sheets.size(); depth-- > 0;)  // the innermost groups first
    for (const Sheet& sheet : sheets[depth])
      if (!sheet.layers.empty() && sheet.texture) DrawLayers(sheet.texture, sheet.layers, Color(0, 0, 0, 0));
}

void Renderer::DrawLayers(SDL_Texture* target, const std::vector<size_t>& drawn, Color32 ground) {
  SDL_Renderer* driver = window.Driver();
  const bool isPart = drawnArea.width < size.x || drawnArea.height < size.y;
  const SDL_Rect part = {int(drawnArea.x), int(drawnArea.y), int(drawnArea.width), int(drawnArea.height)};
  SDL_SetRenderTarget(driver, target);
  SDL_SetRenderDrawColor(driver, ground.r, ground.g, ground.b, ground.a);
  SDL_RenderSetClipRect(driver, isPart ? &part : nullptr);
  isPart ? SDL_RenderFillRect(driver, &part) : SDL_RenderClear(driver);
  for (size_t layer : drawn) {
    ForEachRun(layers[layer],
               [&](SDL_Texture* texture, std::span<const Vertex> vertices, std::span<const uint32_t> all) {
                 HandOver(texture, vertices, isPart ? WithinDrawnArea(vertices, all) : all);
               });
  }
}

std::span<const uint32_t> Renderer::WithinDrawnArea(std::span<const Vertex> vertices,
                                                    std::span<const uint32_t> corners) {
  cornersWithin.clear();
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    const Rect box = BoxOfTriangle(vertices[corners[i]], vertices[corners[i + 1]], vertices[corners[i + 2]]);
    if (box.x < drawnArea.Right() && box.Right() > drawnArea.x && box.y < drawnArea.Top() && box.Top() > drawnArea.y)
      cornersWithin.insert(cornersWithin.end(), {corners[i], corners[i + 1], corners[i + 2]});
  }
  return cornersWithin;
}

void Renderer::HandOver(SDL_Texture* texture, std::span<const Vertex> vertices, std::span<const uint32_t> corners) {
  if (corners.empty()) return;
  static_assert(sizeof(Color32) == sizeof(SDL_Color) && sizeof(Vec2) == 2 * sizeof(float));
  SDL_RenderGeometryRaw(window.Driver(), texture, &vertices[0].position.x, sizeof(Vertex),
                        reinterpret_cast<const SDL_Color*>(&vertices[0].color), sizeof(Vertex), &vertices[0].uv.x,
                        sizeof(Vertex), int(vertices.size()), corners.data(), int(corners.size()), sizeof(uint32_t));
  drawCalls++;
}
