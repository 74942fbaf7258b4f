// The renderer's last step: passes the triangles to the driver. Without a GPU, only redraws the parts of the screen
// that have changed since the last frame, for example when a button pulses.
#include <SDL.h>

#include <bit>
#include <ranges>

#include "engine/drawing/Blending.h"
#include "engine/drawing/Renderer.h"

// Redraw only the changed parts up to this share of the screen. Above it, selecting the triangles for each part costs
// more than it saves.
static constexpr float maxPartialRedrawShare = 0.8f;

void Renderer::End() {
  pictureTextures.UpdateFiltering();
  redrawnAreas = FindAreasToRedraw();
  DrawIntoOffscreenTextures();
  constexpr size_t screenLayer = 0;  // the first that Begin has added
  DrawLayers(/*target=*/nullptr, {screenLayer}, background.WithAlpha(1));
  SDL_RenderSetClipRect(window.Driver(), nullptr);
  pictureTextures.FreeOldTextures();
  FreeUnusedOffscreenTextures();
}

// Returns the parts that have changed, or the whole screen if redrawing only some parts is impossible or not worth it.
std::vector<Rect> Renderer::FindAreasToRedraw() {
  const Rect wholeScreen(0, 0, size.x, size.y);
  if (!window.PreservesBackBuffer()) return {wholeScreen};

  std::vector<Rect> changedAreas = FindChangedAreas();  // always needed, even to redraw the whole screen
  float changedPixels = 0;
  for (const Rect& area : changedAreas) changedPixels += area.width * area.height;
  const bool haveMostChanged = changedPixels > maxPartialRedrawShare * size.x * size.y;
  if (forceSharp || haveMostChanged) return {wholeScreen};
  return changedAreas;
}

// Compares this frame with the last one, and remembers it for the next. So call this exactly once per frame.
std::vector<Rect> Renderer::FindChangedAreas() {
  // A new background or changed textures can affect the whole screen.
  const uint64_t textureChanges = pixelChanges + pictureTextures.ChangeCount();
  const uint64_t seed = textureChanges << 32 | std::bit_cast<uint32_t>(Color32(background));
  changes.Begin(size, seed);
  for (const TriangleLayer& layer : std::span(layers).first(layerCount)) {
    layer.ForEachRun([&](const auto& run, std::span<const Vertex> vertices, std::span<const uint32_t> corners) {
      for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        changes.Add(vertices[corners[i]], vertices[corners[i + 1]], vertices[corners[i + 2]], run.texture);
      }
    });
  }
  return changes.End();
}

// Keeps the first texture of each depth, because the next fade will need it soon, and without a GPU, making a new one
// takes as long as a frame.
void Renderer::FreeUnusedOffscreenTextures() {
  for (auto& depth : offscreenTextures) {
    for (OffscreenTexture& offscreen : depth | std::views::drop(1)) {
      if (offscreen.layers.empty() && offscreen.texture) offscreen.FreeTexture();
    }
  }
}

void Renderer::DrawIntoOffscreenTextures() {
  const Color transparent(0, 0, 0, 0);
  for (const auto& depth : offscreenTextures | std::views::reverse) {  // the innermost groups first
    for (const OffscreenTexture& offscreen : depth) {
      if (!offscreen.layers.empty() && offscreen.texture) DrawLayers(offscreen.texture, offscreen.layers, transparent);
    }
  }
}

// Redraws the changed areas of the screen, or of an offscreen texture. `target` is null for the screen.
void Renderer::DrawLayers(SDL_Texture* target, const std::vector<size_t>& layerIndices, Color32 clearColor) {
  SDL_Renderer* driver = window.Driver();
  SDL_SetRenderTarget(driver, target);
  SDL_SetRenderDrawColor(driver, clearColor.r, clearColor.g, clearColor.b, clearColor.a);
  for (const Rect& area : redrawnAreas) {
    const bool isPart = area.width < size.x || area.height < size.y;
    const SDL_Rect part = {int(area.x), int(area.y), int(area.width), int(area.height)};
    SDL_RenderSetClipRect(driver, isPart ? &part : nullptr);
    SDL_SetRenderDrawBlendMode(driver, SDL_BLENDMODE_NONE);
    if (isPart) SDL_RenderFillRect(driver, &part);
    else SDL_RenderClear(driver);

    for (size_t layer : layerIndices) {
      layers[layer].ForEachRun(
          [&](const auto& run, std::span<const Vertex> vertices, std::span<const uint32_t> triangles) {
            SubmitRun(run, vertices, isPart ? TrianglesOverlapping(area, vertices, triangles) : triangles);
          });
    }
  }
}

// Returns the corners of the triangles that overlap the area. They are only valid until the next call.
std::span<const uint32_t> Renderer::TrianglesOverlapping(const Rect& area, std::span<const Vertex> vertices,
                                                         std::span<const uint32_t> corners) {
  overlappingCorners.clear();
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    const uint32_t a = corners[i];
    const uint32_t b = corners[i + 1];
    const uint32_t c = corners[i + 2];
    const Rect bounds = TriangleBounds(vertices[a], vertices[b], vertices[c]);
    // Rect::Overlaps would also select triangles that only touch the area.
    const bool isOverlapping = bounds.Left() < area.Right() && bounds.Right() > area.Left() &&
                               bounds.Bottom() < area.Top() && bounds.Top() > area.Bottom();
    if (isOverlapping) overlappingCorners.insert(overlappingCorners.end(), {a, b, c});
  }
  return overlappingCorners;
}

void Renderer::SubmitRun(const TriangleLayer::Run& run, std::span<const Vertex> vertices,
                         std::span<const uint32_t> triangles) {
  if (triangles.empty()) return;
  const SDL_BlendMode blending = run.isOpaque ? SDL_BLENDMODE_NONE : PremultipliedBlending();
  if (run.texture) SDL_SetTextureBlendMode(run.texture, blending);
  else SDL_SetRenderDrawBlendMode(window.Driver(), blending);

  static_assert(sizeof(Color32) == sizeof(SDL_Color) && sizeof(Vec2) == 2 * sizeof(float));
  const Vertex& first = vertices[0];
  SDL_RenderGeometryRaw(window.Driver(), run.texture, &first.position.x, sizeof(Vertex),
                        reinterpret_cast<const SDL_Color*>(&first.color), sizeof(Vertex), &first.uv.x, sizeof(Vertex),
                        int(vertices.size()), triangles.data(), int(triangles.size()), sizeof(uint32_t));
}
