#include "engine/drawing/Renderer.h"

#include <SDL.h>

#include <array>
#include <utility>

#include "engine/drawing/MakeTexture.h"
#include "engine/drawing/graphics/Shapes.h"

namespace {

// Without a GPU, a textured pixel costs three times as much as a plain one, and nine times as much as an opaque one. So
// plain and opaque shapes with at least this many pixels get driver calls of their own.
constexpr float largeShape = 128 * 128;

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

Rect BoundsOf(std::span<const Vertex> vertices) {
  Vec2 low(1e9f, 1e9f);
  Vec2 high(-1e9f, -1e9f);
  for (const Vertex& vertex : vertices) {
    low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
    high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
  }
  return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// Returns a rectangle without a width or height if the two don't overlap.
Rect IntersectionOf(const Rect& a, const Rect& b) {
  const float left = std::max(a.x, b.x);
  const float bottom = std::max(a.y, b.y);
  const float right = std::max(left, std::min(a.Right(), b.Right()));
  const float top = std::max(bottom, std::min(a.Top(), b.Top()));
  return Rect::FromEdges(left, bottom, right, top);
}

// Returns true if nothing in the mesh is visible, as in a cover that only catches touches.
bool IsFullyTransparent(const Mesh& mesh) {
  return std::ranges::all_of(mesh.vertices, [](const Vertex& v) { return v.color.a == 0; });
}

// Returns true if the whole mesh has one opaque colour, so that its triangles can be drawn in any order.
bool IsFullyOpaque(const Mesh& mesh) {
  const Color32 first = mesh.vertices[0].color;
  return first.a == 255 && std::ranges::all_of(mesh.vertices, [&](const Vertex& v) { return v.color == first; });
}

// Returns how far a corner has to move so that both of its edges move outwards by half a pixel.
Vec2 HalfPixelOut(Vec2 before, Vec2 corner, Vec2 after) {
  Vec2 directionIn = (corner - before).Normalised();
  Vec2 directionOut = (after - corner).Normalised();
  // An edge without a length has no direction, so it takes that of the other edge.
  if (directionIn == Vec2()) directionIn = directionOut;
  if (directionOut == Vec2()) directionOut = directionIn;
  return CornerOffset(directionIn, directionOut, 0.5f);
}

// Returns how much the triangle's texture coordinates change over this distance.
Vec2 UvChange(const Vertex& a, const Vertex& b, const Vertex& c, Vec2 distance) {
  const Vec2 ab = b.position - a.position;
  const Vec2 ac = c.position - a.position;
  const float area = Cross(ab, ac);
  if (std::abs(area) < 0.01f) return {};
  // The distance is a sum of the triangle's edges: ab * alongB + ac * alongC.
  const float alongB = Cross(distance, ac) / area;
  const float alongC = Cross(ab, distance) / area;
  return (b.uv - a.uv) * alongB + (c.uv - a.uv) * alongC;
}

Rect RoundedOutwards(const Rect& rect) {
  return Rect::FromEdges(std::floor(rect.x), std::floor(rect.y), std::ceil(rect.Right()), std::ceil(rect.Top()));
}

Vec2 ClampTo(const Rect& rect, Vec2 point) {
  return {std::clamp(point.x, rect.x, rect.Right()), std::clamp(point.y, rect.y, rect.Top())};
}

}  // namespace

Renderer::Renderer(Window& window) : window(window), atlas(window.Driver()) {}

Renderer::~Renderer() {
  for (auto& [key, cached] : textures) SDL_DestroyTexture(cached.texture);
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
  frame++;
  atlas.NextFrame();

  const Vec2 newSize(float(window.PixelWidth()), float(window.PixelHeight()));
  const bool isResized = !(newSize == size);
  size = newSize;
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
  Layer& layer = layers[layerCount];
  layer.vertices.clear();
  layer.triangles.clear();
  layer.runs.clear();
  layer.bounds = {};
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
  Layer& group = layers[groupIndex];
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
  ContinueOrAddRun(texture);
  Layer& layer = CurrentLayer();
  const uint32_t firstVertex = uint32_t(layer.vertices.size());
  const Color32 premultiplied = Color(opacity, opacity, opacity, opacity);
  const std::array<Vec2, 4> corners = {Vec2(bounds.Left(), bounds.Bottom()), Vec2(bounds.Right(), bounds.Bottom()),
                                       Vec2(bounds.Right(), bounds.Top()), Vec2(bounds.Left(), bounds.Top())};
  for (Vec2 corner : corners) {
    const Vec2 uv = {std::min(corner.x / size.x, 1.f), std::min(corner.y / size.y, 1.f)};
    layer.vertices.push_back({corner, premultiplied, uv});
  }
  constexpr std::array<uint32_t, 6> triangles = {0, 1, 2, 0, 2, 3};
  AddTriangles(triangles, firstVertex);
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

void Renderer::AddRun(SDL_Texture* texture) {
  Layer& layer = CurrentLayer();
  layer.runs.push_back({texture, uint32_t(layer.vertices.size()), uint32_t(layer.triangles.size())});
}

// Makes sure that the next triangles are drawn with this texture.
void Renderer::ContinueOrAddRun(SDL_Texture* texture) {
  const std::vector<Run>& runs = CurrentLayer().runs;
  if (runs.empty() || runs.back().texture != texture) AddRun(texture);
}

// Returns the bounds of a rectangle in local units, with a pixel around it for the soft edges.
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
  const Source source = GetSource(mesh, picture);
  if (!source.texture) return;

  // To save time, draw large plain shapes without a texture, and the inside of large opaque shapes without blending.
  const bool isLarge = bounds.width * bounds.height >= largeShape;
  const bool needsTexture = picture || !isLarge;
  const bool isInkOpaque = tint.a >= 1 && !isAdditive && !hardShadow;
  const bool isPictureOpaque = !picture || source.isOpaque;
  const bool skipsBlending = isLarge && isInkOpaque && isPictureOpaque && IsFullyOpaque(mesh);
  SDL_Texture* texture = needsTexture ? source.texture : nullptr;
  if (skipsBlending) AddRun(texture);  // a run of its own, because earlier shapes may need blending
  else ContinueOrAddRun(texture);

  const ShapeStart start = BeginShape();
  AddVertices(mesh, source, tint, isAdditive);
  AddSoftEdges(mesh, start.vertex, source, bool(picture));
  AddTriangles(boundary.triangles, start.vertex);
  FinishShape(start, bounds);
  if (skipsBlending) MoveSoftEdgesToNewRun(source.texture);
}

void Renderer::AddVertices(const Mesh& mesh, const Source& source, Color tint, bool isAdditive) {
  std::vector<Vertex>& vertices = CurrentLayer().vertices;
  const size_t firstVertex = vertices.size();
  vertices.resize(firstVertex + mesh.vertices.size());
  Vertex* next = &vertices[firstVertex];
  VertexInk ink(tint, hardShadow ? &hardShadow->color : nullptr, isAdditive);
  const Vec2 shadowOffset = hardShadow ? hardShadow->offset : Vec2();
  for (const Vertex& v : mesh.vertices) {
    const Vec2 uv(source.uv.x + v.uv.x * source.uv.width, source.uv.y + (1 - v.uv.y) * source.uv.height);
    *next++ = {toScreen.Point(v.position) + shadowOffset, ink(v.color), uv};
  }
}

// Adds triangles to the last run. Their corners are relative to `firstVertex`.
void Renderer::AddTriangles(std::span<const uint32_t> corners, uint32_t firstVertex) {
  Layer& layer = CurrentLayer();
  const uint32_t firstInRun = firstVertex - layer.runs.back().firstVertex;
  const size_t firstCorner = layer.triangles.size();
  layer.triangles.resize(firstCorner + corners.size());
  for (size_t i = 0; i < corners.size(); i++) layer.triangles[firstCorner + i] = corners[i] + firstInRun;
}

// Moves the last shape's soft edges to a new run, so that the rest can be drawn without blending. The next shapes can
// join the new run.
void Renderer::MoveSoftEdgesToNewRun(SDL_Texture* newRunTexture) {
  Layer& layer = CurrentLayer();
  Run& run = layer.runs.back();
  // The shape has only opaque colours, so any others belong to its soft edges, or to those of a mask.
  auto isOpaque = [&](uint32_t corner) { return layer.vertices[run.firstVertex + corner].color.a == 255; };

  // Sort the triangles in place: first the opaque ones, then the soft ones.
  std::vector<uint32_t> softTriangles;
  size_t opaqueEnd = run.firstTriangle;
  for (size_t i = run.firstTriangle; i < layer.triangles.size(); i += 3) {
    const std::array<uint32_t, 3> corners = {layer.triangles[i], layer.triangles[i + 1], layer.triangles[i + 2]};
    if (std::ranges::all_of(corners, isOpaque)) {
      std::ranges::copy(corners, layer.triangles.begin() + long(opaqueEnd));
      opaqueEnd += corners.size();
    } else {
      softTriangles.insert(softTriangles.end(), corners.begin(), corners.end());
    }
  }
  std::ranges::copy(softTriangles, layer.triangles.begin() + long(opaqueEnd));

  run.isOpaque = true;
  layer.runs.push_back({newRunTexture, run.firstVertex, uint32_t(opaqueEnd)});  // uses the same vertices
}

// Smooths the edges of the mesh whose vertices have just been added: its rim moves in by half a pixel, and a fringe
// fades out to half a pixel outside the old edge. Adds the outer points of the fringe.
void Renderer::AddSoftEdges(const Mesh& mesh, uint32_t firstVertex, const Source& source, bool textured) {
  const std::vector<MeshBoundary::Corner>& corners = mesh.Boundary().corners;
  std::vector<Vertex>& layerVertices = CurrentLayer().vertices;
  layerVertices.resize(layerVertices.size() + corners.size());
  Vertex* vertices = &layerVertices[firstVertex];
  Vertex* outerPoints = vertices + mesh.vertices.size();  // one for each corner

  const float outwards = toScreen.Determinant() < 0 ? -1 : 1;  // mirroring a mesh swaps its inside and outside
  boundaryOffsets.resize(corners.size());
  for (size_t i = 0; i < corners.size(); i++) {
    const MeshBoundary::Corner& corner = corners[i];
    const Vec2 position = vertices[corner.vertex].position;
    const Vec2 offset = HalfPixelOut(vertices[corner.before].position, position, vertices[corner.after].position);
    boundaryOffsets[i] = offset * outwards;
    outerPoints[i] = {position + boundaryOffsets[i], {0, 0, 0, 0}, vertices[corner.vertex].uv};
  }

  if (textured) KeepPictureInPlace(mesh, vertices, outerPoints, source.uv);
  // Move the rim last, because everything above needs its old positions.
  for (size_t i = 0; i < corners.size(); i++) vertices[corners[i].vertex].position -= boundaryOffsets[i];
}

// Adjusts the texture coordinates along the rim before it moves. The picture would blur if it moved with the rim.
void Renderer::KeepPictureInPlace(const Mesh& mesh, Vertex* vertices, Vertex* outerPoints,
                                  const Rect& pictureUv) const {
  const std::vector<MeshBoundary::Corner>& corners = mesh.Boundary().corners;
  // First continue the picture outwards, which needs the old coordinates of the whole rim.
  for (size_t i = 0; i < corners.size(); i++) {
    const uint32_t* triangle = &mesh.triangles[corners[i].triangle];
    outerPoints[i].uv +=
        UvChange(vertices[triangle[0]], vertices[triangle[1]], vertices[triangle[2]], boundaryOffsets[i]);
  }

  for (size_t i = 0; i < corners.size(); i++) {
    Vec2& outerUv = outerPoints[i].uv;
    Vec2& innerUv = vertices[corners[i].vertex].uv;
    innerUv = innerUv * 2 - outerUv;  // the outer point, mirrored at the old edge
    innerUv = ClampTo(pictureUv, innerUv);
    outerUv = ClampTo(pictureUv, outerUv);
  }
}

void Renderer::DrawAtlasTriangles(std::span<const Vertex> vertices, std::span<const uint32_t> triangles, int page) {
  SDL_Texture* texture = atlas.Page(page);
  if (!texture || triangles.empty()) return;

  ContinueOrAddRun(texture);
  const ShapeStart start = BeginShape();
  Layer& layer = CurrentLayer();
  VertexInk ink({}, hardShadow ? &hardShadow->color : nullptr, /*isAdditive=*/false);
  const Vec2 shadowOffset = hardShadow ? hardShadow->offset : Vec2();
  for (const Vertex& v : vertices) {
    const Vec2 position(v.position.x, size.y - v.position.y);  // y points down on the screen
    const Vec2 uv(std::clamp(v.uv.x, 0.f, 1.f), std::clamp(1 - v.uv.y, 0.f, 1.f));
    layer.vertices.push_back({position + shadowOffset, ink(v.color), uv});
  }
  AddTriangles(triangles, start.vertex);
  FinishShape(start, BoundsOf(std::span(layer.vertices).subspan(start.vertex)));
}

Renderer::ShapeStart Renderer::BeginShape() {
  const Layer& layer = CurrentLayer();
  return {uint32_t(layer.vertices.size()), layer.triangles.size()};
}

// Removes the shape again if it is completely hidden. Otherwise, extends the layer's bounds, and clips the shape if a
// mask cuts through it.
void Renderer::FinishShape(const ShapeStart& start, const Rect& bounds) {
  Layer& layer = CurrentLayer();
  if (IsHidden(bounds)) {
    layer.vertices.resize(start.vertex);
    layer.triangles.resize(start.triangle);
    return;
  }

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

Renderer::Source Renderer::GetSource(const Mesh& mesh, const Picture& picture) {
  if (!picture) return WhitePatch();
  return GetPictureTexture(picture, PictureSizeOnScreen(mesh, picture));
}

// Returns the white patch of the page that is in use, to avoid another driver call. Every page has one.
Renderer::Source Renderer::WhitePatch() {
  const std::vector<Run>& runs = CurrentLayer().runs;
  SDL_Texture* lastTexture = runs.empty() ? nullptr : runs.back().texture;
  SDL_Texture* page = atlas.IsPage(lastTexture) ? lastTexture : atlas.Page(0);
  const Vec2 white = Atlas::WhiteTexel();
  return {page, {white.x, 1 - white.y, 0, 0}};
}
