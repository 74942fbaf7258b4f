// The textures of pictures. Decides how large they are, and how long they are kept. Small pictures share the atlas.
#pragma once

#include <future>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Atlas.h"
#include "engine/drawing/Window.h"

// The part of a texture that holds a picture. (0, 0) is the texture's top left.
struct TextureRegion {
  SDL_Texture* texture = nullptr;
  Rect uv;
  bool isOpaque = false;
};

// How a picture appears in this frame.
struct PictureOnScreen {
  Vec2 size;  // of the whole picture, in pixels
  bool isUpright = true, inMotion = false;
};

class PictureTextures {
 public:
  PictureTextures(const Window& window, Atlas& atlas) : window(window), atlas(atlas) {}
  ~PictureTextures();
  PictureTextures(const PictureTextures&) = delete;

  // If `sharp` is true, renders large vector pictures at their exact size straight away, even if that size is still
  // changing.
  void BeginFrame(Vec2 screenSize, bool sharp);
  // Returns a region without a texture if there's no memory left.
  TextureRegion Get(const Picture& picture, const PictureOnScreen& shown);
  void UpdateFiltering();  // call after the frame's last picture, and before the driver draws it
  void FreeOldTextures();  // call at the end of each frame

  // Returns how many textures have been created since startup for pictures outside the atlas.
  int CreatedCount() const { return createdCount; }
  // Counts changes to textures, after which the same triangles may look different.
  uint64_t ChangeCount() const { return changeCount; }
  // Returns true if the last frame showed a large vector picture scaled from another size, so it has to be drawn again.
  bool HasPendingSizes() const { return !pendingSizes.empty(); }

 private:
  struct CachedTexture {
    SDL_Texture* texture;
    std::weak_ptr<Pixels> pixels;
    uint64_t lastFrame;
    int area;               // in pixels
    int64_t version = -1;   // the version of `pixels` that it shows
    bool replaced = false;  // another size has replaced it, or it was evicted; deleted once a frame doesn't use it
    bool isOpaque = false, isSmoothed = true;
    uint64_t lastSmoothedFrame = 0;  // the last frame that needed smoothing, for example because it was scaled
  };
  // A new size of a large vector picture, which hasn't been rendered yet. Until then, an existing texture is scaled.
  struct PendingSize {
    double since;  // game time
    uint64_t lastFrame = 0;
  };
  static const std::launch backgroundLaunchPolicy;  // deferred on platforms without threads
  // The one large drawing that is being rendered in the background.
  struct BackgroundDrawing {
    Atlas::Key key;
    std::future<std::vector<Color32>> making;
    std::vector<Color32> rows;  // filled once `making` has finished
    bool IsReady(const Atlas::Key& wanted) const { return key == wanted && !rows.empty(); }
  };
  // The size of a texture in pixels. A picture that is too large on the screen gets a smaller one, which is enlarged.
  struct TextureSize {
    int width, height;
    bool isEnlarged = false;
  };

  TextureSize ChooseSize(const Pixels& pixels, const PictureOnScreen& shown) const;
  TextureSize ChooseSizeOfLargeDrawing(Vec2 sizeOnScreen) const;
  int ClampSide(float pixels) const;

  TextureRegion GetLargeDrawing(const Picture& drawing, const PictureOnScreen& shown);
  CachedTexture* FindStandIn(const Pixels& pixels);
  bool IsReadyToReplace(const Pixels& pixels, const TextureSize& size, double pendingSince);
  bool StartOrPollRasterising(const Pixels& pixels, const TextureSize& size);

  TextureRegion GetOrCreate(const Picture& picture, const TextureSize& size, const PictureOnScreen& shown);
  TextureRegion GetOrStoreInAtlas(Pixels& pixels, const TextureSize& size);
  void UpdatePixels(CachedTexture& cached, Pixels& pixels, const TextureSize& size);
  void EvictIdleTextures();

  static Atlas::Key KeyOf(const Pixels& pixels, const TextureSize& size);
  static bool NeedsSmoothing(const Pixels& pixels, const TextureSize& size, const PictureOnScreen& shown);

  const Window& window;
  Atlas& atlas;
  std::unordered_map<Atlas::Key, CachedTexture, Atlas::KeyHash> textures;
  std::unordered_map<Atlas::Key, PendingSize, Atlas::KeyHash> pendingSizes;
  BackgroundDrawing backgroundDrawing;
  Vec2 screenSize;
  bool forceSharp = false;
  uint64_t frame = 0, changeCount = 0;
  int createdCount = 0;
};
