// The painter of a window. Who walks the visible objects sets the place of each, opens and closes
// masks and faded groups, and lets the components draw.
#pragma once

#include <future>
#include <memory>
#include <optional>
#include <vector>

#include "engine/drawing/Atlas.h"
#include "engine/drawing/ChangedArea.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Window.h"
#include "engine/drawing/graphics/Masking.h"

class Renderer : public Painter {
 public:
  explicit Renderer(Window& window);
  ~Renderer() override;

  // `sharp`: large vector pictures do not wait until their size rests.
  void Begin(Color background, bool sharp = false);
  // Hands everything to the driver; `Window::Present` shows it.
  void End();
  void ForgetLastPicture() { ++pixelChanges; }                        // the next one is drawn whole
  const std::vector<Rect>& DrawnAreas() const { return drawnAreas; }  // of the last picture, in pixels with y down
  int TexturesMade() const { return texturesMade; }                   // for pictures outside the atlas, since the start
  // The last picture showed a large vector picture with the pixels of another size: it has to be drawn again.
  bool AwaitsRest() const { return !awaitedSizes.empty(); }

  void SetPlace(const Transform& toPixels, bool inMotion = false);

  // A convex outline in pixels, y up. Masks within masks cut together.
  void PushMask(std::span<const Vec2> outline);
  void PopMask();
  // Everything up to `PopOpacity` is drawn opaque to the side, then laid over once.
  void PushOpacity(float opacity);
  // With `glass`, a convex outline in pixels, only that part is laid over: cheaper than a mask of many sides.
  void PopOpacity(std::span<const Vec2> glass = {});
  // Until `PopCopy` everything is drawn in one colour and moved: hard shadows.
  void PushCopy(Vec2 pixels, Color color);
  void PopCopy() { copy.reset(); }
  // Adds light to what was drawn before, in the colours of the mesh and its picture.
  void DrawLight(const Mesh& mesh, Color light, const Picture& picture = {});
  // False if nothing within this rectangle, in local units, can be seen.
  bool CanSee(const Rect& local) const;

  const Transform& ToPixels() const override { return toPixels; }
  float PixelsPerUnit() const override { return pixelsPerUnit; }
  bool InMotion() const override { return inMotion; }
  void Draw(const Mesh& mesh, Color tint = {}, const Picture& picture = {}) override;
  void DrawAtlas(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, int page) override;
  AtlasSpot Find(uint64_t key) override;
  AtlasSpot Store(uint64_t key, int width, int height, const Color32* pixels) override;

 private:
  // What one driver call draws.
  struct Run {
    SDL_Texture* texture;  // none: plain colours
    uint32_t firstVertex, firstTriangle;
    bool isOpaque = false;  // nothing is mixed with what lies below
  };
  // The triangles for the screen or for one faded group, in pixels with y down, as SDL wants them.
  struct Layer {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;  // counted from their run's first vertex
    std::vector<Run> runs;
    Rect bounds;
    float opacity = 1;
    bool used = false;
  };
  // A texture of the screen's size, shared by faded groups that do not overlap.
  struct Sheet {
    SDL_Texture* texture = nullptr;
    std::vector<size_t> layers;
  };
  // Where a picture lies: its place in a texture, (0, 0) at the texture's top left.
  struct Source {
    SDL_Texture* texture = nullptr;
    Rect uv;
    bool isOpaque = false;
  };
  struct OwnTexture {
    SDL_Texture* texture;
    std::weak_ptr<Pixels> pixels;
    uint64_t lastFrame;
    int area;               // in pixels
    int64_t version = -1;   // of the pixels that it shows
    bool replaced = false;  // by another size or by newer ones: it goes as soon as it is not drawn
    bool isOpaque = false, isSmoothed = true;
    uint64_t lastSmoothedFrame = 0;  // in which it was shown in motion, turned or in another size
  };
  // A size in which a large vector picture is shown, but not made yet.
  struct AwaitedSize {
    double since;  // game time
    uint64_t lastFrame = 0;
  };
  // The one large drawing that is made while the frames go on, or within one where there are no threads.
  static const std::launch besideFrames;
  struct DrawingBeside {
    Atlas::Key key;
    std::future<std::vector<Color32>> making;
    std::vector<Color32> rows;  // once it is made
  };

  void DrawMesh(const Mesh& mesh, Color tint, const Picture& picture, bool light);
  void AddRim(const Mesh& mesh, const MeshRim& rim, Vertex* vertices, const Source& source, bool textured);
  void SplitOffOpaque(SDL_Texture* forTheRest);
  Run& RunWith(SDL_Texture* texture);
  void Finish(uint32_t firstVertex, size_t firstTriangle, const Rect& box);
  bool Hidden(const Rect& box) const;
  Rect ScreenBox(const Rect& local) const;
  Source White();
  Source SourceOf(const Picture& picture, Vec2 pixelSize);
  Source LargeDrawing(const Picture& picture, int width, int height, bool isEnlarged);
  bool MadeBeside(const Atlas::Key& key, const Pixels& pixels, int width, int height);
  OwnTexture* PresentTexture(const Pixels& pixels);
  Source TextureOf(const Picture& picture, int width, int height, bool isEnlarged = false);
  Vec2 DrawnSize(const Mesh& mesh, const Picture& picture) const;
  int SideOf(float pixels) const;
  size_t NewLayer();
  Sheet& SheetFor(size_t layer, size_t depth);
  static void ForEachRun(const Layer& layer, auto visit);
  std::vector<Rect> FindChangedAreas();
  void DrawSheets();
  void DrawLayers(SDL_Texture* target, const std::vector<size_t>& drawn, Color32 ground);
  std::span<const uint32_t> Within(const Rect& area, std::span<const Vertex> vertices,
                                   std::span<const uint32_t> corners);
  void HandOver(const Run& run, std::span<const Vertex> vertices, std::span<const uint32_t> corners);
  void ChooseSmoothing();
  void ForgetOldTextures();
  void ForgetUnusedSheets();

  Window& window;
  Atlas atlas;
  std::vector<Layer> layers;  // the first is the screen; kept for their memory
  size_t layerCount = 0;
  std::vector<size_t> open;                // layers being drawn to, the innermost last
  std::vector<std::vector<Sheet>> sheets;  // by how deep the groups lie within each other
  std::unordered_map<Atlas::Key, OwnTexture, Atlas::KeyHash> textures;
  std::unordered_map<Atlas::Key, AwaitedSize, Atlas::KeyHash> awaitedSizes;
  DrawingBeside beside;
  MaskStack masks;
  struct Copy {
    Vec2 offset;
    Color color;
  };
  std::optional<Copy> copy;

  ChangedArea changes;
  uint64_t pixelChanges = 0;  // in any texture, since the start: the same triangles may look different then
  std::vector<Rect> drawnAreas;
  std::vector<uint32_t> cornersWithin;  // reused

  Transform toPixels, toScreen;  // y up, y down
  float pixelsPerUnit = 1;
  bool inMotion = false, allSharp = false;
  Vec2 size;
  Color background;
  uint64_t frame = 0;
  int texturesMade = 0;
  std::vector<Vec2> rimOffsets;                      // reused
  mutable std::vector<MaskStack::Side> sidesAcross;  // of the box that was looked at last
};
