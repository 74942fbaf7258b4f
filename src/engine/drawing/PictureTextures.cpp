#include "engine/drawing/PictureTextures.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <span>
#include <utility>

#include "engine/drawing/MakeTexture.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/values/Clock.h"

namespace {

constexpr int maxAtlasPictureSide = 160;
constexpr uint64_t framesToKeepTextures = 300;
// Areas in pixels.
constexpr int maxAreaToDrawAtOnce = 512 * 512;  // rendering a larger drawing would delay the frame
constexpr int minStandInArea = 256 * 256;
constexpr int minUnsmoothedArea = 256 * 256;
// How many times the screen's area one zoomed-in drawing can take up, and all textures that aren't visible.
constexpr float maxScreensPerDrawing = 4, maxIdleScreens = 4;
constexpr double settleSeconds = 0.15;  // seconds without a change of size or position

float ScreenArea(Vec2 size) { return std::max(size.x * size.y, 1024.f * 768); }  // with a minimum for small windows

// Rounds up to the next power of the square root of two.
float RoundUpToStep(float side) { return std::exp2(std::ceil(std::log2(std::max(side, 1.f)) * 2) / 2); }

// Converts an area of the atlas, whose y goes up, to that of a texture, whose y goes down.
Rect AtlasToTexture(const Rect& uv) { return {uv.x, 1 - uv.Top(), uv.width, uv.height}; }

}  // namespace

PictureTextures::~PictureTextures() {
  for (auto& [key, cached] : textures) SDL_DestroyTexture(cached.texture);
}

void PictureTextures::BeginFrame(Vec2 newScreenSize, bool sharp) {
  screenSize = newScreenSize;
  forceSharp = sharp;
  frame++;
}

TextureRegion PictureTextures::Get(const Picture& picture, const PictureOnScreen& shown) {
  const Pixels& pixels = *picture.Shared();
  const bool isLargeDrawing = pixels.IsVector() && shown.size.x * shown.size.y > maxAreaToDrawAtOnce;
  if (isLargeDrawing) return GetLargeDrawing(picture, shown);
  return GetOrCreate(picture, ChooseSize(pixels, shown), shown);
}

// --- Sizes

PictureTextures::TextureSize PictureTextures::ChooseSize(const Pixels& pixels, const PictureOnScreen& shown) const {
  const Vec2 naturalSize(float(pixels.Width()), float(pixels.Height()));
  const bool isShownSmall = shown.size.x < naturalSize.x * 0.5f && shown.size.y < naturalSize.y * 0.5f;
  // Scale small copies ourselves, because the driver skips pixels when it makes a picture much smaller.
  const bool isScaled = pixels.IsVector() || (isShownSmall && !pixels.neverDownscaled);
  Vec2 size = isScaled ? shown.size : naturalSize;
  // While the picture is moving, use only a few sizes, rather than make a new copy for every frame.
  if (isScaled && shown.inMotion) size = {RoundUpToStep(shown.size.x), RoundUpToStep(shown.size.y)};
  return {ClampSide(size.x), ClampSide(size.y)};
}

// Returns the size at which the drawing is shown, within the limits for one texture.
PictureTextures::TextureSize PictureTextures::ChooseSizeOfLargeDrawing(Vec2 sizeOnScreen) const {
  const float areaOnScreen = sizeOnScreen.x * sizeOnScreen.y;
  const float scaleToMaxArea = std::sqrt(maxScreensPerDrawing * ScreenArea(screenSize) / areaOnScreen);
  const float scaleToMaxSide = window.MaxTextureSize() / std::max(sizeOnScreen.x, sizeOnScreen.y);
  const float scale = std::min({1.f, scaleToMaxArea, scaleToMaxSide});
  return {ClampSide(sizeOnScreen.x * scale), ClampSide(sizeOnScreen.y * scale), /*isEnlarged=*/scale < 1};
}

// Rounds the side of a texture, and limits it to what the driver supports.
int PictureTextures::ClampSide(float pixels) const {
  return std::max(1, int(std::lround(std::min(pixels, float(window.MaxTextureSize())))));
}

// --- Large vector pictures

// While the drawing's size is changing, and until it has been rendered at the new size, returns an existing texture of
// another size, which is then scaled.
TextureRegion PictureTextures::GetLargeDrawing(const Picture& drawing, const PictureOnScreen& shown) {
  const Pixels& pixels = *drawing.Shared();
  const TextureSize size = ChooseSizeOfLargeDrawing(shown.size);
  const Atlas::Key key = KeyOf(pixels, size);
  const bool hasThisSize = textures.contains(key);
  CachedTexture* standIn = hasThisSize ? nullptr : FindStandIn(pixels);
  if (!standIn) return GetOrCreate(drawing, size, shown);

  const auto [entry, isNew] = pendingSizes.try_emplace(key, Clock::Now());
  PendingSize& pending = entry->second;
  if (shown.inMotion) pending.since = Clock::Now();  // rendering it now would make a drag stutter
  const bool canReplace = IsReadyToReplace(pixels, size, pending.since);
  if (canReplace) {
    standIn->replaced = true;
    return GetOrCreate(drawing, size, shown);
  }

  pending.lastFrame = frame;
  standIn->lastFrame = frame;
  standIn->lastSmoothedFrame = frame;  // because it's shown at another size
  return {standIn->texture, {0, 0, 1, 1}, standIn->isOpaque};
}

// Returns the largest texture of this drawing that the last frame used, unless it is too small to be scaled up.
PictureTextures::CachedTexture* PictureTextures::FindStandIn(const Pixels& pixels) {
  CachedTexture* largest = nullptr;
  for (auto& [key, cached] : textures) {
    const bool wasJustUsed = cached.lastFrame + 1 >= frame;
    const bool isCandidate = key.owner == pixels.id && wasJustUsed && cached.area >= minStandInArea;
    if (isCandidate && (!largest || cached.area > largest->area)) largest = &cached;
  }
  return largest;
}

// Returns true if the drawing can be shown at this size now. Begins to render it once the size hasn't changed for a
// while.
bool PictureTextures::IsReadyToReplace(const Pixels& pixels, const TextureSize& size, double pendingSince) {
  if (forceSharp) return true;  // GetOrCreate renders it within this frame
  const bool hasSettled = Clock::Now() - pendingSince >= settleSeconds;
  return hasSettled && StartOrPollRasterising(pixels, size);
}

// Renders a large drawing in the background, because it takes too long for a frame. Returns true once the pixels are in
// `backgroundDrawing.rows`.
bool PictureTextures::StartOrPollRasterising(const Pixels& pixels, const TextureSize& size) {
  const Atlas::Key key = KeyOf(pixels, size);
  if (backgroundDrawing.IsReady(key)) return true;

  const bool isRendering = backgroundDrawing.making.valid();  // this drawing or another one
  if (!isRendering) {
    auto render = [drawing = pixels.CloneDrawing(), size] { return drawing->Copy(size.width, size.height); };
    backgroundDrawing = {key, std::async(backgroundLaunchPolicy, render), {}};
  }

  const std::future_status status = backgroundDrawing.making.wait_for(std::chrono::seconds(0));
  if (status == std::future_status::timeout) return false;
  backgroundDrawing.rows = backgroundDrawing.making.get();
  return backgroundDrawing.key == key;  // false if the size has changed in the meantime
}

// --- Textures

Atlas::Key PictureTextures::KeyOf(const Pixels& pixels, const TextureSize& size) {
  return {pixels.id, uint64_t(size.width) << 16 | uint64_t(size.height)};
}

TextureRegion PictureTextures::GetOrCreate(const Picture& picture, const TextureSize& size,
                                           const PictureOnScreen& shown) {
  const std::shared_ptr<Pixels>& pixels = picture.Shared();
  const bool isSmall = size.width <= maxAtlasPictureSide && size.height <= maxAtlasPictureSide;
  const bool isPainted = pixels->version > 0;  // code has written to it, so it gets its own texture
  if (isSmall && !isPainted) {
    const TextureRegion region = GetOrStoreInAtlas(*pixels, size);
    if (region.texture) return region;
  }

  const Atlas::Key key = KeyOf(*pixels, size);
  auto found = textures.find(key);
  if (found == textures.end()) {
    SDL_Texture* texture = MakeTexture(window.Driver(), size.width, size.height);
    if (!texture) return {};
    const CachedTexture created = {
        .texture = texture, .pixels = pixels, .lastFrame = frame, .area = size.width * size.height};
    found = textures.emplace(key, created).first;
    createdCount++;
  }
  CachedTexture& cached = found->second;
  cached.lastFrame = frame;
  if (NeedsSmoothing(*pixels, size, shown)) cached.lastSmoothedFrame = frame;
  if (cached.version != pixels->version) UpdatePixels(cached, *pixels, size);
  return {cached.texture, {0, 0, 1, 1}, cached.isOpaque};
}

// Returns a region without a texture if the atlas has no room.
TextureRegion PictureTextures::GetOrStoreInAtlas(Pixels& pixels, const TextureSize& size) {
  const Atlas::Key key = KeyOf(pixels, size);
  AtlasRegion region = atlas.Find(key);
  if (!region) {
    const std::vector<Color32> scaled = pixels.Copy(size.width, size.height);
    region = atlas.Store(key, size.width, size.height, scaled.data(), Atlas::Border::Repeated);
    changeCount++;
  }
  if (!region) return {};
  return {atlas.Page(region.page), AtlasToTexture(region.uv)};
}

// Copies the current pixels to the texture. Takes them from `backgroundDrawing` if they have been rendered there.
void PictureTextures::UpdatePixels(CachedTexture& cached, Pixels& pixels, const TextureSize& size) {
  cached.version = pixels.version;
  auto copyToTexture = [&](std::span<const Color32> rows) {
    cached.isOpaque = std::ranges::all_of(rows, [](Color32 color) { return color.a == 255; });
    SDL_UpdateTexture(cached.texture, nullptr, rows.data(), size.width * int(sizeof(Color32)));
  };
  if (backgroundDrawing.IsReady(KeyOf(pixels, size))) {
    const std::vector<Color32> rows = std::exchange(backgroundDrawing.rows, {});
    copyToTexture(rows);
  } else {
    pixels.LendScaledPixels(size.width, size.height, copyToTexture);
  }
  changeCount++;
}

// Returns false for large drawings at rest whose texture has exactly the size they're shown at. They look sharper
// without smoothing, and without a GPU, they're drawn several times as fast.
bool PictureTextures::NeedsSmoothing(const Pixels& pixels, const TextureSize& size, const PictureOnScreen& shown) {
  const bool isLarge = size.width * size.height >= minUnsmoothedArea;
  const bool isLargeAndExact = pixels.IsVector() && isLarge && !size.isEnlarged;
  return !shown.isUpright || !isLargeAndExact || shown.inMotion;
}

void PictureTextures::UpdateFiltering() {
  for (auto& [key, cached] : textures) {
    const bool isVisible = cached.lastFrame == frame;
    const bool needsSmoothing = cached.lastSmoothedFrame == frame;
    if (!isVisible || cached.isSmoothed == needsSmoothing) continue;
    cached.isSmoothed = needsSmoothing;
    SDL_SetTextureScaleMode(cached.texture, needsSmoothing ? SDL_ScaleModeLinear : SDL_ScaleModeNearest);
    SDL_GL_UnbindTexture(cached.texture);  // otherwise, SDL assumes that another texture is still bound
    changeCount++;
  }
}

// Marks the oldest textures that aren't visible as replaced, if together they are too large.
void PictureTextures::EvictIdleTextures() {
  const float maxArea = maxIdleScreens * ScreenArea(screenSize);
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

void PictureTextures::FreeOldTextures() {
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
