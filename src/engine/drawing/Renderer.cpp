#include "engine/drawing/Renderer.h"

#include <SDL.h>

#include <array>

#include "engine/drawing/MakeTexture.h"

namespace {

// Without a GPU, a textured pixel costs three times as much as a plain one, and nine times as much as an opaque one. So
// plain and opaque shapes with at least this many pixels get driver calls of their own.
constexpr float minLargeShapeArea = 128 * 128;

// Converts a mesh's colours for the driver. Caches the last result, as most meshes have only one colour.
class VertexInk {
 public:
  VertexInk(Color tint, const Color* shadowColor, bool isAdditive)
      : tint(tint), shadowColor(shadowColor), isAdditive(isAdditive) {
    lastResult = Convert(lastInput);
  }
  Color32 operator()(Color32 input) {
    if (!(input == lastInput)) {
      lastInput = input;
      lastResult = Convert(input);
    }
    return lastResult;
  }

 private:
  Color32 Convert(Color32 input) const {
    Color color = Color(input) * tint;
    if (shadowColor) color = shadowColor->WithAlpha(shadowColor->a * color.a);
    const float alpha = isAdditive ? 0 : color.a;  // at 0, the premultiplied colours are added to those below
    return Color(color.r * color.a, color.g * color.a, color.b * color.a, alpha);
  }

  Color tint;
  const Color* shadowColor;  // replaces the mesh's colours; null if it isn't drawn as a shadow
  bool isAdditive;
  Color32 lastInput, lastResult;
};

// Returns true if nothing in the mesh is visible, as in a cover that only catches touches.
bool IsFullyTransparent(const Mesh& mesh) {
  return std::ranges::all_of(mesh.vertices, [](const Vertex& v) { return v.color.a == 0; });
}

// Returns true if the whole mesh has one opaque colour, so that its triangles can be drawn in any order.
bool IsFullyOpaque(const Mesh& mesh) {
  const Color32 first = mesh.vertices[0].color;
  return first.a == 255 && std::ranges::all_of(mesh.vertices, [&](const Vertex& v) { return v.color == first; });
}

Rect RoundedOutwards(const Rect& rect) {
  return Rect::FromEdges(std::floor(rect.x), std::floor(rect.y), std::ceil(rect.Right()), std::ceil(rect.Top()));
}

}  // namespace

Renderer::Renderer(Window& window) : window(window), atlas(window.Driver()), pictureTextures(window, atlas) {}

Renderer::~Renderer() {
  for (auto& depth : offscreenTextures) {
    for (OffscreenTexture& offscreen : depth) SDL_DestroyTexture(offscreen.texture);
  }
}

void Renderer::OffscreenTexture::FreeTexture() {
  SDL_DestroyTexture(texture);
  texture = nullptr;
}

void Renderer::Begin(Color newBackground, bool sharp) {
  forceSharp = sharp;
  background = newBackground;
  atlas.NextFrame();

  const Vec2 newSize(float(window.PixelWidth()), float(window.PixelHeight()));
  const bool isResized = !(newSize == size);
  size = newSize;
  pictureTextures.BeginFrame(size, sharp);
  for (auto& depth : offscreenTextures) {
    for (OffscreenTexture& offscreen : depth) {
      offscreen.layers.clear();
      if (isResized) offscreen.FreeTexture();
    }
  }

  layerCount = 0;
  const size_t screenLayer = AddLayer();
  openLayers.assign(1, screenLayer);
  masks = {};
  SetTransform({});
}

// Returns the index of the new layer.
size_t Renderer::AddLayer() {
  if (layerCount == layers.size()) layers.emplace_back();
  layers[layerCount].Clear();
  return layerCount++;
}

void Renderer::SetTransform(const Transform& newToPixels, bool isInMotion) {
  const Transform pixelsToScreen = {1, 0, 0, -1, 0, size.y};
  toPixels = newToPixels;
  toScreen = pixelsToScreen * toPixels;
  pixelsPerUnit = std::sqrt(std::abs(toPixels.Determinant()));
  inMotion = isInMotion;
  hardShadow.reset();  // in case an exception in the last component has skipped PopHardShadow
}

void Renderer::PushMask(std::span<const Vec2> convexPixelOutline) {
  std::vector<Vec2> outlineOnScreen(convexPixelOutline.begin(), convexPixelOutline.end());
  for (Vec2& point : outlineOnScreen) point.y = size.y - point.y;
  masks.Push(outlineOnScreen);
}

void Renderer::PopMask() { masks.Pop(); }

void Renderer::PushHardShadow(Vec2 pixelOffset, Color color) {
  hardShadow = HardShadow{{pixelOffset.x, -pixelOffset.y}, color};
}

void Renderer::PushOpacity(float opacity) {
  const size_t layer = AddLayer();
  layers[layer].opacity = opacity;
  openLayers.push_back(layer);
}

void Renderer::PopOpacity(std::span<const Vec2> convexPixelOutline) {
  const size_t groupIndex = openLayers.back();
  openLayers.pop_back();
  TriangleLayer& group = layers[groupIndex];
  const Rect visible = IntersectionOf(group.bounds, {0, 0, size.x, size.y});
  if (group.triangles.empty() || visible.width <= 0 || visible.height <= 0) return;

  group.bounds = RoundedOutwards(visible);  // AssignOffscreenTexture looks for a texture with room for them
  const OffscreenTexture& offscreen = AssignOffscreenTexture(groupIndex);
  if (!offscreen.texture) return;

  const ShapeStart start = BeginShape();
  AddOffscreenPart(offscreen.texture, group.bounds, std::clamp(group.opacity, 0.f, 1.f));
  if (convexPixelOutline.empty()) return;
  // This mask only has to clip the two triangles that show the texture, rather than everything in the group.
  PushMask(convexPixelOutline);
  FinishShape(start, group.bounds);
  PopMask();
}

// Draws a part of a texture that has the screen's size. It appears at the same position on the screen.
void Renderer::AddOffscreenPart(SDL_Texture* texture, const Rect& bounds, float opacity) {
  TriangleLayer& layer = CurrentLayer();
  layer.ContinueOrAddRun(texture);
  const uint32_t firstVertex = uint32_t(layer.vertices.size());
  const Color32 premultiplied = Color(opacity, opacity, opacity, opacity);
  const std::array<Vec2, 4> corners = {Vec2(bounds.Left(), bounds.Bottom()), Vec2(bounds.Right(), bounds.Bottom()),
                                       Vec2(bounds.Right(), bounds.Top()), Vec2(bounds.Left(), bounds.Top())};
  for (Vec2 corner : corners) {
    // The bounds have been rounded outwards, possibly beyond the texture. SDL would then draw nothing.
    const Vec2 uv = {std::min(corner.x / size.x, 1.f), std::min(corner.y / size.y, 1.f)};
    layer.vertices.push_back({corner, premultiplied, uv});
  }
  constexpr std::array<uint32_t, 6> triangles = {0, 1, 2, 0, 2, 3};
  layer.AddTriangles(triangles, firstVertex);
  layer.bounds = UnionOf(layer.bounds, bounds);
}

// Finds a texture that has room for the faded group that has just been closed, or makes one. Its `texture` is null if
// there's no memory left.
Renderer::OffscreenTexture& Renderer::AssignOffscreenTexture(size_t groupLayer) {
  const size_t depth = openLayers.size() - 1;  // 0 if the group isn't inside another one
  if (offscreenTextures.size() <= depth) offscreenTextures.resize(depth + 1);
  std::vector<OffscreenTexture>& candidates = offscreenTextures[depth];
  auto overlapsGroup = [&](size_t otherLayer) {
    const Rect common = IntersectionOf(layers[otherLayer].bounds, layers[groupLayer].bounds);
    return common.width > 0 && common.height > 0;
  };
  auto hasRoom = [&](const OffscreenTexture& candidate) {
    return std::ranges::none_of(candidate.layers, overlapsGroup);
  };
  auto chosen = std::ranges::find_if(candidates, hasRoom);
  if (chosen == candidates.end()) chosen = candidates.emplace(candidates.end());

  if (!chosen->texture) {
    chosen->texture = MakeTexture(window.Driver(), int(size.x), int(size.y), SDL_TEXTUREACCESS_TARGET);
  }
  chosen->layers.push_back(groupLayer);
  return *chosen;
}

// Returns the part of the screen that a rectangle in local units takes up, with a pixel around it for the soft edges.
Rect Renderer::ScreenBounds(const Rect& local) const {
  constexpr float margin = 1;
  const Vec2 middle = toScreen.Point(local.Centre());
  const float width = std::abs(toScreen.a) * local.width + std::abs(toScreen.c) * local.height;
  const float height = std::abs(toScreen.b) * local.width + std::abs(toScreen.d) * local.height;
  Rect bounds(middle.x - width / 2 - margin, middle.y - height / 2 - margin, width + 2 * margin, height + 2 * margin);
  if (hardShadow) {
    bounds.x += hardShadow->offset.x;
    bounds.y += hardShadow->offset.y;
  }
  return bounds;
}

bool Renderer::IsHidden(const Rect& bounds) const {
  const bool isOnScreen = bounds.x < size.x && bounds.Right() > 0 && bounds.y < size.y && bounds.Top() > 0;
  return !isOnScreen || masks.Hides(bounds);
}

bool Renderer::IsRectVisible(const Rect& local) const { return !IsHidden(ScreenBounds(local)); }

void Renderer::Draw(const Mesh& mesh, Color tint, const Picture& picture) {
  DrawMesh(mesh, tint, picture, /*isAdditive=*/false);
}

void Renderer::DrawAdditive(const Mesh& mesh, Color light, const Picture& picture) {
  DrawMesh(mesh, light, picture, /*isAdditive=*/true);
}

void Renderer::DrawMesh(const Mesh& mesh, Color tint, const Picture& picture, bool isAdditive) {
  if (mesh.triangles.empty() || tint.a <= 0 || IsFullyTransparent(mesh)) return;
  const MeshBoundary& boundary = mesh.Boundary();
  const Rect bounds = ScreenBounds(boundary.bounds);
  if (IsHidden(bounds)) return;
  const TextureRegion source = GetSource(mesh, picture);
  if (!source.texture) return;

  // To save time, draw large plain shapes without a texture, and the inside of large opaque shapes without blending.
  const bool isLarge = bounds.width * bounds.height >= minLargeShapeArea;
  const bool skipsTexture = isLarge && !picture;
  const bool isInkOpaque = tint.a >= 1 && !isAdditive && !hardShadow;
  const bool skipsBlending = isLarge && isInkOpaque && source.isOpaque && IsFullyOpaque(mesh);

  SDL_Texture* texture = skipsTexture ? nullptr : source.texture;
  TriangleLayer& layer = CurrentLayer();
  if (skipsBlending) layer.AddRun(texture);  // a run of its own, because earlier shapes may need blending
  else layer.ContinueOrAddRun(texture);

  const ShapeStart start = BeginShape();
  AddVertices(mesh, source, tint, isAdditive);
  const std::optional<Rect> pictureUv = picture ? std::optional(source.uv) : std::nullopt;
  softEdges.Add(mesh, layer.vertices, /*isMirrored=*/toScreen.Determinant() < 0, pictureUv);
  layer.AddTriangles(boundary.triangles, start.vertex);
  Clip(start, bounds);
  if (skipsBlending) layer.MoveSoftEdgesToNewRun(source.texture);
}

void Renderer::AddVertices(const Mesh& mesh, const TextureRegion& source, Color tint, bool isAdditive) {
  std::vector<Vertex>& vertices = CurrentLayer().vertices;
  const size_t firstVertex = vertices.size();
  vertices.resize(firstVertex + mesh.vertices.size());
  Vertex* next = &vertices[firstVertex];  // push_back would check for room at every vertex of every frame
  VertexInk ink(tint, hardShadow ? &hardShadow->color : nullptr, isAdditive);
  const Vec2 shadowOffset = hardShadow ? hardShadow->offset : Vec2();
  for (const Vertex& v : mesh.vertices) {
    const Vec2 uv(source.uv.x + v.uv.x * source.uv.width, source.uv.y + (1 - v.uv.y) * source.uv.height);
    *next++ = {toScreen.Point(v.position) + shadowOffset, ink(v.color), uv};
  }
}

void Renderer::DrawAtlasTriangles(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, int page) {
  SDL_Texture* texture = atlas.Page(page);
  if (!texture || triangles.empty()) return;

  TriangleLayer& layer = CurrentLayer();
  layer.ContinueOrAddRun(texture);
  const ShapeStart start = BeginShape();
  VertexInk ink({}, hardShadow ? &hardShadow->color : nullptr, /*isAdditive=*/false);
  const Vec2 shadowOffset = hardShadow ? hardShadow->offset : Vec2();
  for (const Vertex& v : vertices) {
    const Vec2 position(v.position.x, size.y - v.position.y);  // y points down on the screen
    // If a coordinate were outside the texture, even by a rounding error, SDL would draw nothing.
    const Vec2 uv(std::clamp(v.uv.x, 0.f, 1.f), std::clamp(1 - v.uv.y, 0.f, 1.f));
    layer.vertices.push_back({position + shadowOffset, ink(v.color), uv});
  }
  layer.AddTriangles(triangles, start.vertex);
  FinishShape(start, BoundsOf(std::span(layer.vertices).subspan(start.vertex)));
}

Renderer::ShapeStart Renderer::BeginShape() {
  const TriangleLayer& layer = CurrentLayer();
  return {uint32_t(layer.vertices.size()), layer.triangles.size()};
}

// Removes the last shape again if it is completely hidden. Otherwise, clips it.
void Renderer::FinishShape(const ShapeStart& start, const Rect& bounds) {
  if (!IsHidden(bounds)) return Clip(start, bounds);
  TriangleLayer& layer = CurrentLayer();
  layer.vertices.resize(start.vertex);
  layer.triangles.resize(start.triangle);
}

// Clips the last shape if a mask cuts through it, and extends the layer's bounds.
void Renderer::Clip(const ShapeStart& start, const Rect& bounds) {
  TriangleLayer& layer = CurrentLayer();
  layer.bounds = UnionOf(layer.bounds, bounds);
  masks.FindClippingSides(bounds, clippingSides);
  if (clippingSides.empty()) return;
  ClipToMask(layer.vertices, layer.runs.back().firstVertex, layer.triangles, start.triangle, clippingSides);
}

AtlasRegion Renderer::Find(uint64_t key) { return atlas.Find({0, key}); }

AtlasRegion Renderer::Store(uint64_t key, int width, int height, const Color32* pixels) {
  pixelChanges++;
  return atlas.Store({0, key}, width, height, pixels, Atlas::Border::Clear);
}

TextureRegion Renderer::GetSource(const Mesh& mesh, const Picture& picture) {
  if (!picture) return WhitePatch();
  const bool isUpright = toScreen.b == 0 && toScreen.c == 0;
  return pictureTextures.Get(
      picture, {.size = PictureSizeOnScreen(mesh, picture), .isUpright = isUpright, .inMotion = inMotion});
}

// Returns the white patch of the page that is in use, to avoid another driver call. Every page has one.
TextureRegion Renderer::WhitePatch() {
  SDL_Texture* lastTexture = CurrentLayer().LastTexture();
  SDL_Texture* page = atlas.IsPage(lastTexture) ? lastTexture : atlas.Page(0);
  const Vec2 white = Atlas::WhiteTexel();
  return {page, {white.x, 1 - white.y, 0, 0}, /*isOpaque=*/true};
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
