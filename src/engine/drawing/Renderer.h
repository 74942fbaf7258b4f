// The painter of a window. SceneRenderer walks through the visible objects: it positions each of them, opens and closes
// masks and faded groups, and lets the components draw.
#pragma once

#include <future>
#include <memory>
#include <optional>
#include <vector>

#include "engine/drawing/Atlas.h"
#include "engine/drawing/DirtyRectFinder.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Window.h"
#include "engine/drawing/graphics/Masking.h"

class Renderer : public Painter {
 public:
  explicit Renderer(Window& window);
  ~Renderer() override;

  // If `sharp` is true, renders large vector pictures at their exact size straight away, even if that size is still
  // changing.
  void Begin(Color background, bool sharp = false);
  // Passes everything to the driver. `Window::Present` shows it.
  void End();
  void ForceFullRedraw() { ++pixelChanges; }                              // redraws all of the next frame
  const std::vector<Rect>& RedrawnAreas() const { return redrawnAreas; }  // of the last frame, in pixels, y down
  // Returns how many textures have been created since startup for pictures outside the atlas.
  int TexturesCreatedOutsideAtlas() const { return createdTextureCount; }
  // Returns true if the last frame showed a large vector picture scaled from another size, so it has to be drawn again.
  bool NeedsSharpRedraw() const { return !pendingSizes.empty(); }

  void SetTransform(const Transform& toPixels, bool inMotion = false);

  // Takes a convex outline in pixels, y up. Within nested masks, only what is inside all of them is visible.
  void PushMask(std::span<const Vec2> convexPixelOutline);
  void PopMask();
  // Everything up to `PopOpacity` is drawn into a texture at full opacity. The texture is then drawn once, faded.
  void PushOpacity(float opacity);
  // Draws that texture. If `convexPixelOutline` is given, only draws what's inside it. That's cheaper than a mask with
  // many sides.
  void PopOpacity(std::span<const Vec2> convexPixelOutline = {});
  // Until `PopHardShadow` or `SetTransform`, everything is drawn in one colour and shifted by `pixelOffset`.
  void PushHardShadow(Vec2 pixelOffset, Color color);
  void PopHardShadow() { hardShadow.reset(); }
  // Adds the colours of the mesh and its picture to what is already there, like light.
  void DrawAdditive(const Mesh& mesh, Color light, const Picture& picture = {});
  // Returns false if nothing within this rectangle, in local units, is visible.
  bool IsRectVisible(const Rect& local) const;

  const Transform& LocalToPixels() const override { return toPixels; }
  float PixelsPerUnit() const override { return pixelsPerUnit; }
  bool IsComponentInMotion() const override { return inMotion; }
  void Draw(const Mesh& mesh, Color tint = {}, const Picture& picture = {}) override;
  void DrawAtlasTriangles(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, int page) override;
  AtlasRegion Find(uint64_t key) override;
  AtlasRegion Store(uint64_t key, int width, int height, const Color32* pixels) override;

 private:
  // The triangles of one driver call.
  struct Run {
    SDL_Texture* texture;  // null for large plain shapes
    uint32_t firstVertex, firstTriangle;
    bool isOpaque = false;  // drawn without blending
  };
  // The triangles for the screen or for one faded group, in pixels, y down, as SDL expects them.
  struct Layer {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;  // indices relative to their run's first vertex
    std::vector<Run> runs;
    Rect bounds;
    float opacity = 1;
    bool used = false;
  };
  // A texture of the screen's size, shared by faded groups that don't overlap.
  struct OffscreenTexture {
    SDL_Texture* texture = nullptr;
    std::vector<size_t> layers;
    void FreeTexture();
  };
  // The part of a texture that holds a picture. (0, 0) is the texture's top left.
  struct Source {
    SDL_Texture* texture = nullptr;
    Rect uv;
    bool isOpaque = false;
  };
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
  // Where the triangles and vertices of a shape begin in the current layer.
  struct ShapeStart {
    uint32_t vertex;
    size_t triangle;
  };

  void DrawMesh(const Mesh& mesh, Color tint, const Picture& picture, bool isAdditive);
  void AddSoftEdges(const Mesh& mesh, uint32_t firstVertex, const Source& source, bool textured);
  void KeepPictureInPlace(const Mesh& mesh, Vertex* vertices, Vertex* outerPoints, const Rect& pictureUv) const;
  void MoveSoftEdgesToNewRun(SDL_Texture* newRunTexture);
  Layer& CurrentLayer() { return layers[openLayers.back()]; }
  ShapeStart BeginShape();
  void FinishShape(const ShapeStart& start, const Rect& bounds);
  void AddRun(SDL_Texture* texture);
  void ContinueOrAddRun(SDL_Texture* texture);
  void AddVertices(const Mesh& mesh, const Source& source, Color tint, bool isAdditive);
  void AddTriangles(std::span<const uint32_t> corners, uint32_t firstVertex);
  void AddOffscreenPart(SDL_Texture* texture, const Rect& bounds, float opacity);
  bool IsHidden(const Rect& bounds) const;
  Rect ScreenBounds(const Rect& local) const;
  Source GetSource(const Mesh& mesh, const Picture& picture);
  Source WhitePatch();
  Source GetPictureTexture(const Picture& picture, Vec2 sizeOnScreen);
  Source GetLargeDrawing(const Picture& drawing, Vec2 sizeOnScreen);
  Source GetLargeVectorTexture(const Picture& picture, int width, int height, bool isEnlarged);
  bool IsReadyToReplace(const Pixels& pixels, int width, int height, double pendingSince);
  bool StartOrPollRasterising(const Atlas::Key& key, const Pixels& pixels, int width, int height);
  CachedTexture* FindStandInTexture(const Pixels& pixels);
  Source GetOrCreateTexture(const Picture& picture, int width, int height, bool isEnlarged = false);
  Source GetOrStoreInAtlas(Pixels& pixels, int width, int height);
  bool NeedsSmoothing(const Pixels& pixels, int textureArea, bool isEnlarged) const;
  void UpdateTexture(CachedTexture& cached, Pixels& pixels, int width, int height);
  Vec2 PictureSizeOnScreen(const Mesh& mesh, const Picture& picture) const;
  int ClampTextureSide(float pixels) const;
  size_t AddLayer();
  OffscreenTexture& AssignOffscreenTexture(size_t groupLayer);
  static void ForEachRun(const Layer& layer, auto visit);
  std::vector<Rect> FindAreasToRedraw();
  std::vector<Rect> FindChangedAreas();
  void DrawIntoOffscreenTextures();
  void DrawLayers(SDL_Texture* target, const std::vector<size_t>& layerIndices, Color32 clearColor);
  std::span<const uint32_t> TrianglesOverlapping(const Rect& area, std::span<const Vertex> vertices,
                                                 std::span<const uint32_t> corners);
  void SubmitRun(const Run& run, std::span<const Vertex> vertices, std::span<const uint32_t> triangles);
  void UpdateTextureFiltering();
  void FreeOldTextures();
  void EvictIdleTextures();
  void FreeUnusedOffscreenTextures();

  Window& window;
  Atlas atlas;
  std::vector<Layer> layers;  // the first is the screen; reused to save allocations
  size_t layerCount = 0;
  std::vector<size_t> openLayers;  // the layers being drawn to, innermost last
  // By nesting depth of the groups, because a group is drawn into its texture before the group around it.
  std::vector<std::vector<OffscreenTexture>> offscreenTextures;
  std::unordered_map<Atlas::Key, CachedTexture, Atlas::KeyHash> textures;
  std::unordered_map<Atlas::Key, PendingSize, Atlas::KeyHash> pendingSizes;
  BackgroundDrawing backgroundDrawing;
  MaskStack masks;
  struct HardShadow {
    Vec2 offset;
    Color color;
  };
  std::optional<HardShadow> hardShadow;  // if set, everything is drawn as a shadow

  DirtyRectFinder changes;
  uint64_t pixelChanges = 0;  // counts changes to textures, after which the same triangles may look different
  std::vector<Rect> redrawnAreas;
  std::vector<uint32_t> overlappingCorners;  // reused to save allocations

  Transform toPixels, toScreen;  // y points up in pixels, and down on the screen
  float pixelsPerUnit = 1;
  bool inMotion = false, forceSharp = false;
  Vec2 size;
  Color background;
  uint64_t frame = 0;
  int createdTextureCount = 0;
  std::vector<Vec2> boundaryOffsets;           // reused to save allocations
  std::vector<MaskStack::Side> clippingSides;  // reused to save allocations
};
