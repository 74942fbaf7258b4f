// Decides how large the renderer makes the textures of pictures, and how long it keeps them.
#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <utility>

#include "engine/drawing/MakeTexture.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/values/Clock.h"

namespace {
constexpr int maxAtlasPictureSide = 160;
constexpr uint64_t framesToKeepTextures = 300;
constexpr int largeDrawing = 512 * 512;  // in pixels; rendering a larger one would delay the frame
constexpr int minStandInArea = 256 * 256;
// Multiples of the screen's area: the limits for one zoomed-in drawing, and for all textures that aren't visible.
constexpr float maxDrawingArea = 4, maxIdleArea = 4;
constexpr double settleSeconds = 0.15;  // seconds without a change of size or position

Atlas::Key KeyOf(const Pixels& pixels, int width, int height) {
  return {pixels.id, uint64_t(width) << 16 | uint64_t(height)};
}
float ScreenArea(Vec2 size) { return std::max(size.x * size.y, 1024.f * 768); }  // with a minimum for small windows
}  // namespace

// Rounds the side of a texture, and limits it to what the driver supports.
int Renderer::ClampTextureSide(float pixels) const {
  return std::max(1, int(std::lround(std::min(pixels, float(window.MaxTextureSize())))));
}

// Returns how many pixels wide and high the whole picture would be on the screen, at the scale this mesh shows it.
Vec2 Renderer::PictureSizeOnScreen(const Mesh& mesh, const Picture& picture) const {
  for (size_t t = 0; t + 2 < mesh.triangles.size(); t += 3) {
    const Vertex &a = mesh.vertices[mesh.triangles[t]], &b = mesh.vertices[mesh.triangles[t + 1]],
                 &c = mesh.vertices[mesh.triangles[t + 2]];
    Vec2 uvB = b.uv - a.uv, uvC = c.uv - a.uv;
    float area = Cross(uvB, uvC);
    if (std::abs(area) < 1e-9f) continue;
    Vec2 toB = toScreen.Direction(b.position - a.position), toC = toScreen.Direction(c.position - a.position);
    return {((toB * uvC.y - toC * uvB.y) / area).Length(), ((toC * uvB.x - toB * uvC.x) / area).Length()};
  }
  return picture.Size() * pixelsPerUnit;
}

Renderer::Source Renderer::GetPictureTexture(const Picture& picture, Vec2 wanted) {
  Pixels& pixels = *picture.Shared();
  if (pixels.IsVector() && wanted.x * wanted.y > largeDrawing) {
    const float share = std::min({1.f, std::sqrt(maxDrawingArea * ScreenArea(size) / (wanted.x * wanted.y)),
                                  window.MaxTextureSize() / std::max(wanted.x, wanted.y)});
    const int width = ClampTextureSide(wanted.x * share), height = ClampTextureSide(wanted.y * share);
    return GetLargeVectorTexture(picture, width, height, share < 1);
  }
  float width = float(pixels.Width()), height = float(pixels.Height());
  bool smaller = !pixels.neverDownscaled && wanted.x < width * 0.5f && wanted.y < height * 0.5f;
  if (smaller || pixels.IsVector()) {
    // While the picture is moving, use only a few sizes, rather than make a new copy for every frame.
    auto step = [&](float side) {
      return inMotion ? std::exp2(std::ceil(std::log2(std::max(side, 1.f)) * 2) / 2) : side;
    };
    width = step(wanted.x);
    height = step(wanted.y);
  }
  return GetOrCreateTexture(picture, ClampTextureSide(width), ClampTextureSide(height));
}

// While the drawing's size is changing, and until it has been rendered at the new size, returns an existing texture of
// another size, which is then scaled.
Renderer::Source Renderer::GetLargeVectorTexture(const Picture& picture, int width, int height, bool isEnlarged) {
  Atlas::Key key = KeyOf(*picture.Shared(), width, height);
  CachedTexture* present = textures.contains(key) ? nullptr : FindStandInTexture(*picture.Shared());
  if (!present) return GetOrCreateTexture(picture, width, height, isEnlarged);

  PendingSize& awaited = pendingSizes.try_emplace(key, Clock::Now()).first->second;
  if (inMotion) awaited.since = Clock::Now();  // rendering it now would make a drag stutter
  const bool rests = Clock::Now() - awaited.since >= settleSeconds;
  if (forceSharp || (rests && StartOrPollRasterising(key, *picture.Shared(), width, height))) {
    present->replaced = true;
    return GetOrCreateTexture(picture, width, height, isEnlarged);
  }
  awaited.lastFrame = present->lastFrame = frame;
  present->lastSmoothedFrame = frame;
  return {present->texture, {0, 0, 1, 1}, present->isOpaque};
}

// Renders a large drawing in the background, because it takes too long for a frame. Returns true once the pixels are in
// `backgroundDrawing.rows`.
bool Renderer::StartOrPollRasterising(const Atlas::Key& key, const Pixels& pixels, int width, int height) {
  if (backgroundDrawing.key == key && !backgroundDrawing.rows.empty()) return true;
  if (!backgroundDrawing.making.valid()) {
    auto make = [drawing = pixels.CloneDrawing(), width, height] { return drawing->Copy(width, height); };
    backgroundDrawing = {key, std::async(backgroundLaunchPolicy, make), {}};
  }
  if (backgroundDrawing.making.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) return false;
  backgroundDrawing.rows = backgroundDrawing.making.get();
  return backgroundDrawing.key == key;  // false if the size has changed in the meantime
}

// Returns the largest texture of this drawing that the last frame used, unless it is too small to be scaled up.
Renderer::CachedTexture* Renderer::FindStandInTexture(const Pixels& pixels) {
  CachedTexture* present = nullptr;
  for (auto& [key, own] : textures) {
    bool fits = key.owner == pixels.id && own.lastFrame + 1 >= frame && own.area >= minStandInArea;
    if (fits && (!present || own.area > present->area)) present = &own;
  }
  return present;
}

Renderer::Source Renderer::GetOrCreateTexture(const Picture& picture, int width, int height, bool isEnlarged) {
  auto& pixels = picture.Shared();
  Atlas::Key key = KeyOf(*pixels, width, height);
  bool isPainted = pixels->version > 0;  // code has written to it, so it gets its own texture
  if (width <= maxAtlasPictureSide && height <= maxAtlasPictureSide && !isPainted) {
    AtlasRegion region = atlas.Find(key);
    if (!region) {
      region = atlas.Store(key, width, height, pixels->Copy(width, height).data(), Atlas::Border::Repeated);
      pixelChanges++;
    }
    if (region) return {atlas.Page(region.page), {region.uv.x, 1 - region.uv.Top(), region.uv.width, region.uv.height}};
  }
  auto found = textures.find(key);
  if (found == textures.end()) {
    SDL_Texture* texture = MakeTexture(window.Driver(), width, height);
    if (!texture) return {};
    found = textures.insert({key, {texture, pixels, frame, width * height}}).first;
    createdTextureCount++;
  }
  CachedTexture& own = found->second;
  own.lastFrame = frame;
  const bool isUpright = toScreen.b == 0 && toScreen.c == 0;
  const bool fits = pixels->IsVector() && own.area >= minStandInArea && !isEnlarged;
  if (inMotion || !isUpright || !fits) own.lastSmoothedFrame = frame;
  if (std::exchange(own.version, pixels->version) != pixels->version) {
    auto take = [&](std::span<const Color32> rows) {
      own.isOpaque = std::ranges::all_of(rows, [](Color32 color) { return color.a == 255; });
      SDL_UpdateTexture(own.texture, nullptr, rows.data(), width * 4);
    };
    if (backgroundDrawing.key == key && !backgroundDrawing.rows.empty())
      take(std::exchange(backgroundDrawing.rows, {}));
    else pixels->LendScaledPixels(width, height, take);
    pixelChanges++;
  }
  return {own.texture, {0, 0, 1, 1}, own.isOpaque};
}

// Turns off smoothing for large drawings that aren't moving, and have been rendered at exactly the size they're shown.
// They look sharper, and without a GPU, they're drawn several times as fast.
void Renderer::UpdateTextureFiltering() {
  for (auto& [key, own] : textures) {
    const bool isSmoothed = own.lastSmoothedFrame == frame;
    if (own.lastFrame < frame || std::exchange(own.isSmoothed, isSmoothed) == isSmoothed) continue;
    SDL_SetTextureScaleMode(own.texture, isSmoothed ? SDL_ScaleModeLinear : SDL_ScaleModeNearest);
    SDL_GL_UnbindTexture(own.texture);  // otherwise, SDL assumes that another texture is still bound
    pixelChanges++;
  }
}

void Renderer::FreeOldTextures() {
  std::erase_if(pendingSizes, [&](auto& entry) { return entry.second.lastFrame < frame; });
  if (!pendingSizes.contains(backgroundDrawing.key)) backgroundDrawing.rows = {};
  std::vector<CachedTexture*> idle;
  float idleArea = 0;
  for (auto& [key, own] : textures) {
    if (own.lastFrame == frame || own.replaced || own.pixels.expired()) continue;
    idle.push_back(&own);
    idleArea += float(own.area);
  }
  if (const float most = maxIdleArea * ScreenArea(size); idleArea > most) {
    std::ranges::sort(idle, {}, &CachedTexture::lastFrame);
    for (size_t i = 0; idleArea > most; idleArea -= float(idle[i++]->area)) idle[i]->replaced = true;
  }

  std::erase_if(textures, [&](auto& entry) {
    const CachedTexture& own = entry.second;
    bool old = own.lastFrame + (own.replaced || own.pixels.expired() ? 0 : framesToKeepTextures) < frame;
    if (old) SDL_DestroyTexture(own.texture);
    return old;
  });
}
