// The painter of a window. SceneRenderer walks through the visible objects: it positions each of them, opens and closes
// masks and faded groups, and lets the components draw.
#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/Atlas.h"
#include "engine/drawing/DirtyRectFinder.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/PictureTextures.h"
#include "engine/drawing/SoftEdges.h"
#include "engine/drawing/TriangleLayer.h"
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
  int TexturesCreatedOutsideAtlas() const { return pictureTextures.CreatedCount(); }
  // Returns true if the last frame showed a large vector picture scaled from another size, so it has to be drawn again.
  bool NeedsSharpRedraw() const { return pictureTextures.HasPendingSizes(); }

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
  // A texture of the screen's size, shared by faded groups that don't overlap.
  struct OffscreenTexture {
    SDL_Texture* texture = nullptr;
    std::vector<size_t> layers;
    void FreeTexture();
  };
  // Where the triangles and vertices of a shape begin in the current layer.
  struct ShapeStart {
    uint32_t vertex;
    size_t triangle;
  };

  // Collecting triangles
  void DrawMesh(const Mesh& mesh, Color tint, const Picture& picture, bool isAdditive);
  void AddVertices(const Mesh& mesh, const TextureRegion& source, Color tint, bool isAdditive);
  TextureRegion GetSource(const Mesh& mesh, const Picture& picture);
  TextureRegion WhitePatch();
  Vec2 PictureSizeOnScreen(const Mesh& mesh, const Picture& picture) const;
  ShapeStart BeginShape();
  void FinishShape(const ShapeStart& start, const Rect& bounds);
  void Clip(const ShapeStart& start, const Rect& bounds);
  Rect ScreenBounds(const Rect& local) const;
  bool IsHidden(const Rect& bounds) const;

  // Layers and the textures of faded groups
  TriangleLayer& CurrentLayer() { return layers[openLayers.back()]; }
  size_t AddLayer();
  OffscreenTexture& AssignOffscreenTexture(size_t groupLayer);
  void AddOffscreenPart(SDL_Texture* texture, const Rect& bounds, float opacity);
  void FreeUnusedOffscreenTextures();

  // Passing them to the driver
  std::vector<Rect> FindAreasToRedraw();
  std::vector<Rect> FindChangedAreas();
  void DrawIntoOffscreenTextures();
  void DrawLayers(SDL_Texture* target, const std::vector<size_t>& layerIndices, Color32 clearColor);
  std::span<const uint32_t> TrianglesOverlapping(const Rect& area, std::span<const Vertex> vertices,
                                                 std::span<const uint32_t> corners);
  void SubmitRun(const TriangleLayer::Run& run, std::span<const Vertex> vertices, std::span<const uint32_t> triangles);

  Window& window;
  Atlas atlas;
  PictureTextures pictureTextures;
  std::vector<TriangleLayer> layers;  // the first is the screen; reused to save allocations
  size_t layerCount = 0;
  std::vector<size_t> openLayers;  // the layers being drawn to, innermost last
  // By nesting depth of the groups, because a group is drawn into its texture before the group around it.
  std::vector<std::vector<OffscreenTexture>> offscreenTextures;
  MaskStack masks;
  struct HardShadow {
    Vec2 offset;
    Color color;
  };
  std::optional<HardShadow> hardShadow;  // if set, everything is drawn as a shadow

  DirtyRectFinder changes;
  uint64_t pixelChanges = 0;  // counts new glyphs and forced redraws, as PictureTextures counts changes to pictures
  std::vector<Rect> redrawnAreas;

  Transform toPixels, toScreen;  // y points up in pixels, and down on the screen
  float pixelsPerUnit = 1;
  bool inMotion = false, forceSharp = false;
  Vec2 size;
  Color background;
  SoftEdges softEdges;
  std::vector<uint32_t> overlappingCorners;    // reused to save allocations
  std::vector<MaskStack::Side> clippingSides;  // reused to save allocations
};
