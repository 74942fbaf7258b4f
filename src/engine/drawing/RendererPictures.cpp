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

// Rounds up to the next power of the square root of two.
float RoundUpToStep(float side) { return std::exp2(std::ceil(std::log2(std::max(side, 1.f)) * 2) / 2); }

}  // namespace

// Rounds the side of a texture, and limits it to what the driver supports.
int Renderer::ClampTextureSide(float pixels) const {
  return std::max(1, int(std::lround(std::min(pixels, float(window.MaxTextureSize())))));
}

// Returns how many pixels wide and high the whole picture would be on the screen, at the scale of the mesh's first
// triangle.
Vec2 Renderer::PictureSizeOnScreen(const Mesh& mesh, const Picture& picture) const {
  for (size_t t = 0; t + 2 < mesh.triangles.size(); t += 3) {
    const Vertex& a = mesh.vertices[mesh.triangles[t]];
    const Vertex& b = mesh.vertices[mesh.triangles[t + 1]];
    const Vertex& c = mesh.vertices[mesh.triangles[t + 2]];
    const Vec2 uvB = b.uv - a.uv;
    const Vec2 uvC = c.uv - a.uv;
    const float uvArea = Cross(uvB, uvC);
    if (std::abs(uvArea) < 1e-9f) continue;  // shows only a line or a point of the picture

    // Two edges, each as a vector on the screen and in the picture, are enough to compute the picture's sides.
    const Vec2 toB = toScreen.Direction(b.position - a.position);
    const Vec2 toC = toScreen.Direction(c.position - a.position);
    const Vec2 pictureWidth = (toB * uvC.y - toC * uvB.y) / uvArea;
    const Vec2 pictureHeight = (toC * uvB.x - toB * uvC.x) / uvArea;
    return {pictureWidth.Length(), pictureHeight.Length()};
  }
  return picture.Size() * pixelsPerUnit;
}

Renderer::Source Renderer::GetPictureTexture(const Picture& picture, Vec2 sizeOnScreen) {
  const Pixels& pixels = *picture.Shared();
  const bool isLargeDrawing = pixels.IsVector() && sizeOnScreen.x * sizeOnScreen.y > largeDrawing;
  if (isLargeDrawing) return GetLargeDrawing(picture, sizeOnScreen);

  const Vec2 naturalSize(float(pixels.Width()), float(pixels.Height()));
  const bool isShownSmall = sizeOnScreen.x < naturalSize.x * 0.5f && sizeOnScreen.y < naturalSize.y * 0.5f;
  // Scale small copies ourselves, because the driver skips pixels when it makes a picture much smaller.
  const bool isScaled = pixels.IsVector() || (isShownSmall && !pixels.neverDownscaled);
  Vec2 textureSize = isScaled ? sizeOnScreen : naturalSize;
  // While the picture is moving, use only a few sizes, rather than make a new copy for every frame.
  if (isScaled && inMotion) textureSize = {RoundUpToStep(sizeOnScreen.x), RoundUpToStep(sizeOnScreen.y)};
  return GetOrCreateTexture(picture, ClampTextureSide(textureSize.x), ClampTextureSide(textureSize.y));
}

// Renders the drawing at the size it's shown, within the limits for one texture.
Renderer::Source Renderer::GetLargeDrawing(const Picture& drawing, Vec2 sizeOnScreen) {
  const float areaOnScreen = sizeOnScreen.x * sizeOnScreen.y;
  const float scaleToMaxArea = std::sqrt(maxDrawingArea * ScreenArea(size) / areaOnScreen);
  const float scaleToMaxSide = window.MaxTextureSize() / std::max(sizeOnScreen.x, sizeOnScreen.y);
  const float scale = std::min({1.f, scaleToMaxArea, scaleToMaxSide});
  const int width = ClampTextureSide(sizeOnScreen.x * scale);
  const int height = ClampTextureSide(sizeOnScreen.y * scale);
  return GetLargeVectorTexture(drawing, width, height, /*isEnlarged=*/scale < 1);
}

// While the drawing's size is changing, and until it has been rendered at the new size, returns an existing texture of
// another size, which is then scaled.
Renderer::Source Renderer::GetLargeVectorTexture(const Picture& picture, int width, int height, bool isEnlarged) {
  const Pixels& pixels = *picture.Shared();
  const Atlas::Key key = KeyOf(pixels, width, height);
  const bool hasThisSize = textures.contains(key);
  CachedTexture* standIn = hasThisSize ? nullptr : FindStandInTexture(pixels);
  if (!standIn) return GetOrCreateTexture(picture, width, height, isEnlarged);

  const auto [entry, isNew] = pendingSizes.try_emplace(key, Clock::Now());
  PendingSize& pending = entry->second;
  if (inMotion) pending.since = Clock::Now();  // rendering it now would make a drag stutter
  const bool canReplace = IsReadyToReplace(pixels, width, height, pending.since);
  if (canReplace) {
    standIn->replaced = true;
    return GetOrCreateTexture(picture, width, height, isEnlarged);
  }

  pending.lastFrame = frame;
  standIn->lastFrame = frame;
  standIn->lastSmoothedFrame = frame;  // because it's shown at another size
  return {standIn->texture, {0, 0, 1, 1}, standIn->isOpaque};
}

// Returns true if the drawing can be shown at this size now. Begins to render it once the size hasn't changed for a
// while.
bool Renderer::IsReadyToReplace(const Pixels& pixels, int width, int height, double pendingSince) {
  if (forceSharp) return true;  // GetOrCreateTexture renders it within this frame
  const bool hasSettled = Clock::Now() - pendingSince >= settleSeconds;
  return hasSettled && StartOrPollRasterising(KeyOf(pixels, width, height), pixels, width, height);
}

// Renders a large drawing in the background, because it takes too long for a frame. Returns true once the pixels are in
// `backgroundDrawing.rows`.
bool Renderer::StartOrPollRasterising(const Atlas::Key& key, const Pixels& pixels, int width, int height) {
  if (backgroundDrawing.IsReady(key)) return true;

  const bool isRendering = backgroundDrawing.making.valid();  // this drawing or another one
  if (!isRendering) {
    auto render = [drawing = pixels.CloneDrawing(), width, height] { return drawing->Copy(width, height); };
    backgroundDrawing = {key, std::async(backgroundLaunchPolicy, render), {}};
  }

  const std::future_status status = backgroundDrawing.making.wait_for(std::chrono::seconds(0));
  if (status == std::future_status::timeout) return false;
  backgroundDrawing.rows = backgroundDrawing.making.get();
  return backgroundDrawing.key == key;  // false if the size has changed in the meantime
}

// Returns the largest texture of this drawing that the last frame used, unless it is too small to be scaled up.
Renderer::CachedTexture* Renderer::FindStandInTexture(const Pixels& pixels) {
  CachedTexture* largest = nullptr;
  for (auto& [key, cached] : textures) {
    const bool wasJustUsed = cached.lastFrame + 1 >= frame;
    const bool isCandidate = key.owner == pixels.id && wasJustUsed && cached.area >= minStandInArea;
    if (isCandidate && (!largest || cached.area > largest->area)) largest = &cached;
  }
  return largest;
}

Renderer::Source Renderer::GetOrCreateTexture(const Picture& picture, int width, int height, bool isEnlarged) {
  const std::shared_ptr<Pixels>& pixels = picture.Shared();
  const bool isPainted = pixels->version > 0;  // code has written to it, so it gets its own texture
  if (width <= maxAtlasPictureSide && height <= maxAtlasPictureSide && !isPainted) {
    const Source source = GetOrStoreInAtlas(*pixels, width, height);
    if (source.texture) return source;
  }

  const Atlas::Key key = KeyOf(*pixels, width, height);
  auto found = textures.find(key);
  if (found == textures.end()) {
    SDL_Texture* texture = MakeTexture(window.Driver(), width, height);
    if (!texture) return {};
    const CachedTexture created = {.texture = texture, .pixels = pixels, .lastFrame = frame, .area = width * height};
    found = textures.emplace(key, created).first;
    createdTextureCount++;
  }
  CachedTexture& cached = found->second;
  cached.lastFrame = frame;
  if (NeedsSmoothing(*pixels, cached.area, isEnlarged)) cached.lastSmoothedFrame = frame;
  if (cached.version != pixels->version) UpdateTexture(cached, *pixels, width, height);
  return {cached.texture, {0, 0, 1, 1}, cached.isOpaque};
}

// Returns false for large drawings at rest whose texture has exactly the size they're shown at. They look sharper
// without smoothing.
bool Renderer::NeedsSmoothing(const Pixels& pixels, int textureArea, bool isEnlarged) const {
  const bool isUpright = toScreen.b == 0 && toScreen.c == 0;
  const bool isLargeAndExact = pixels.IsVector() && textureArea >= minStandInArea && !isEnlarged;
  return !isUpright || !isLargeAndExact || inMotion;
}

// Returns a source without a texture if the atlas has no room.
Renderer::Source Renderer::GetOrStoreInAtlas(Pixels& pixels, int width, int height) {
  const Atlas::Key key = KeyOf(pixels, width, height);
  AtlasRegion region = atlas.Find(key);
  if (!region) {
    const std::vector<Color32> scaled = pixels.Copy(width, height);
    region = atlas.Store(key, width, height, scaled.data(), Atlas::Border::Repeated);
    pixelChanges++;
  }
  if (!region) return {};
  return {atlas.Page(region.page), {region.uv.x, 1 - region.uv.Top(), region.uv.width, region.uv.height}};
}

// Copies the current pixels to the texture. Takes them from `backgroundDrawing` if they have been rendered there.
void Renderer::UpdateTexture(CachedTexture& cached, Pixels& pixels, int width, int height) {
  cached.version = pixels.version;
  auto copyToTexture = [&](std::span<const Color32> rows) {
    cached.isOpaque = std::ranges::all_of(rows, [](Color32 color) { return color.a == 255; });
    SDL_UpdateTexture(cached.texture, nullptr, rows.data(), width * int(sizeof(Color32)));
  };
  if (backgroundDrawing.IsReady(KeyOf(pixels, width, height))) {
    const std::vector<Color32> rows = std::exchange(backgroundDrawing.rows, {});
    copyToTexture(rows);
  } else {
    pixels.LendScaledPixels(width, height, copyToTexture);
  }
  pixelChanges++;
}

// Turns off smoothing for large drawings that aren't moving, and have been rendered at exactly the size they're shown.
// They look sharper, and without a GPU, they're drawn several times as fast.
void Renderer::UpdateTextureFiltering() {
  for (auto& [key, cached] : textures) {
    const bool isVisible = cached.lastFrame == frame;
    const bool needsSmoothing = cached.lastSmoothedFrame == frame;
    if (!isVisible || cached.isSmoothed == needsSmoothing) continue;
    cached.isSmoothed = needsSmoothing;
    SDL_SetTextureScaleMode(cached.texture, needsSmoothing ? SDL_ScaleModeLinear : SDL_ScaleModeNearest);
    SDL_GL_UnbindTexture(cached.texture);  // otherwise, SDL assumes that another texture is still bound
    pixelChanges++;
  }
}

// Marks the oldest textures that aren't visible as replaced, if together they are too large.
void Renderer::EvictIdleTextures() {
  const float maxArea = maxIdleArea * ScreenArea(size);
  std::vector<CachedTexture*> idle;
  float idleArea = 0;
  for (auto& [key, cached] : textures) {
    const bool isVisible = cached.lastFrame == frame;
    if (isVisible || cached.replaced || cached.pixels.expired()) continue;  // the last two are freed anyway
    idle.push_back(&cached);
    idleArea += float(cached.area);
  }
  if (idleArea <= maxArea) return;

  std::ranges::sort(idle, {}, &CachedTexture::lastFrame);
  for (CachedTexture* oldest : idle) {
    if (idleArea <= maxArea) break;
    oldest->replaced = true;
    idleArea -= float(oldest->area);
  }
}

void Renderer::FreeOldTextures() {
  std::erase_if(pendingSizes, [&](const auto& entry) { return entry.second.lastFrame < frame; });
  const bool isAwaited = pendingSizes.contains(backgroundDrawing.key);
  if (!isAwaited) backgroundDrawing.rows = {};
  EvictIdleTextures();

  for (auto entry = textures.begin(); entry != textures.end();) {
    const CachedTexture& cached = entry->second;
    const bool isObsolete = cached.replaced || cached.pixels.expired();
    const uint64_t framesToKeep = isObsolete ? 0 : framesToKeepTextures;
    const bool isOld = cached.lastFrame + framesToKeep < frame;
    if (!isOld) {
      ++entry;
      continue;
    }
    SDL_DestroyTexture(cached.texture);
    entry = textures.erase(entry);
  }
}
